/*
 * Plays a widget's opening and closing sequences and tracks which of the two it has reached.
 * Buttons, opening dialogs and the closing signal of Interruptions all lead to Expand or Collapse,
 * which share CoChange. Changes may overlap, so a running number decides which of them sets the
 * final state. Sequence actions create the buttons, and the binding module provides the expander
 * that they act on.
 */
#include "ui/hud/widget_expander.h"

#include "framework/feature_registry.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/dialogs/interruptions.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {
namespace {

// The method is a template argument, so each kind of button gets a plain function that can be
// registered as an action.
template <TaskHandle (WidgetExpander::*kOnPressed)()>
void CreateButtons(const sequencer::TargetsParams& p, WidgetExpander& expander) {
  for (const sequencer::TargetGameObject& target : p.targets) expander.AddButton(target.Get(), kOnPressed);
}

void AddActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("CreateExpandToggle", &CreateButtons<&WidgetExpander::ToggleExpandOrCollapse>);
  actions.AddInstant("CreateCollapseButton", &CreateButtons<&WidgetExpander::Collapse>);
}

class WidgetExpanderBindingModule final : public ContextBindingModule {
  void OnBind() override { Bind<WidgetExpander>().ToSelf(); }
  void OnPostBind() override { AddActions(GetInstance<sequencer::EventSequencerActionMap>()); }
  // Requests the instance for its constructor, which starts listening for dialogs and
  // interruptions.
  void OnInit() override { GetInstance<WidgetExpander>(); }
};

}  // namespace

WidgetExpander::WidgetExpander(CoroutineRunner& runner, sequencer::IEventExecutor& events, DialogSignals& dialogs,
                               Interruptions& interruptions)
    : runner_(runner), events_(events), interruptions_(interruptions) {
  listening_ += dialogs.dialogOpened.AddListener([this](IActiveDialog&) { Collapse(); });
  listening_ += interruptions.ClosingSignal().AddListener([this] {
    // CanExpand is also false while a change plays, so an expansion under way is turned into a
    // collapse.
    if (!CanExpand()) Collapse();
  });
}

TaskHandle WidgetExpander::ToggleExpandOrCollapse() {
  // While a change plays neither check holds, and the caller gets an empty handle.
  if (!CanExpand()) return CanCollapse() ? Collapse() : TaskHandle();
  interruptions_.ClosePanels();
  return Expand();
}

TaskHandle WidgetExpander::Expand() { return runner_.Start(CoChange("Expand", expanded_, State::Expanded)); }

TaskHandle WidgetExpander::Collapse() { return runner_.Start(CoChange("Collapse", collapsed_, State::Collapsed)); }

Task<> WidgetExpander::CoChange(std::string_view event, Signal<>& signal, State result) {
  if (!events_.HasEvent(event)) co_return;
  signal.Dispatch();
  // Before the event, which may open a dialog and so collapse the widget again.
  const bool holdsPlay = result == State::Expanded && events_.HasEvent("Collapse");
  // Collapsing replaces the hold with an empty one and so releases it. Without a "Collapse" event
  // CoChange would return before this line and never release it, so none is taken then.
  whileOpen_ = holdsPlay ? interruptions_.Open() : Subscriptions();
  state_ = State::Changing;
  const int change = ++changes_;
  co_await events_.DoEvent(event);
  // If Expand is change 1 and a dialog starts Collapse as change 2, the end of 1 leaves the state
  // alone and the end of 2 sets Collapsed.
  if (change == changes_) state_ = result;
}

void WidgetExpander::AddButton(GameObject& object, TaskHandle (WidgetExpander::*onPressed)()) {
  auto& button = object.GetOrAddComponent<BaseButton>();
  buttons_.emplace_back(button);
  listening_ += button.ButtonPressedEvent().AddListener([this, onPressed] { (this->*onPressed)(); });
}

void AddWidgetExpander(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add({"Expand", "Collapse"});
  features.AddModule<WidgetExpanderBindingModule>("widgetexpander");
  features.Table<sequencer::LocalActions>().Add(&AddActions, {"widgetexpander"});
}

}  // namespace velkor::ui
