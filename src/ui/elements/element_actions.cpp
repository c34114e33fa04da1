#include "ui/elements/element_actions.h"

#include "framework/context_view.h"
#include "sequencer/ombr_config.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/elements/button_actions_initializer.h"
#include "ui/elements/element_event_executor.h"

namespace velkor::ui {
namespace {

struct CreateButtonParams : sequencer::TargetsParams {
  std::optional<sequencer::EventActionConfig> eventAction;
  std::string eventName;
  std::vector<std::string> args;
  bool once = false, respondsToLock = false;
};
void Describe(Fields& f, CreateButtonParams& p) {
  Describe(f, static_cast<sequencer::TargetsParams&>(p));
  f("EventAction", p.eventAction)("EventName", p.eventName)("Args", p.args);
  f("Once", p.once)("RespondsToLock", p.respondsToLock);
}

void CreateButton(const CreateButtonParams& p, ButtonActionsInitializer& buttons) {
  sequencer::ButtonActionConfig config;
  if (p.eventAction) config.actions = {*p.eventAction};
  config.eventSequenceIdToPlay = p.eventName;
  config.eventSequenceArgs = p.args;
  config.once = p.once;
  config.respondsToLock = p.respondsToLock;
  for (const sequencer::TargetGameObject& target : p.targets) {
    config.gameObjectPath = target.Path();
    buttons.InitButton(config);
  }
}

/// A dialog closes through its queue, which plays its outro. Any other element plays its own, and is destroyed.
class CloseCurrentElementAction final : public sequencer::SequenceAction {
 public:
  INJECT(CloseCurrentElementAction(ContextView& root, IDialogQueueManager* dialogs,
                                   const ISource<sequencer::EventAction>& action, sequencer::IEventExecutor& events))
      : root_(root), dialogs_(dialogs), action_(action), events_(events) {}

  bool IsInstant() const override {
    const bool isInOutro = events_.WaitForFinish(ContextEventEnums::Outro).IsRunning();
    return IsDialog() || isInOutro || !events_.HasEvent(ContextEventEnums::Outro);
  }
  void ExecuteInstant() override {
    if (IsDialog()) {
      dialogs_->CloseCurrentDialog(false);
    } else {
      root_.Object().Destroy();
    }
  }
  Task<> CoExecute() override {
    co_await events_.DoEvent(ContextEventEnums::Outro);
    ExecuteInstant();
  }

  bool CanFastForwardInstant() const override { return true; }
  Task<> CoInterrupt(TaskHandle) override {
    events_.FastForwardEvent(ContextEventEnums::Outro);
    ExecuteInstant();
    co_return;
  }

 private:
  bool IsDialog() const { return dialogs_ && dialogs_->CurrentDialog() && dialogs_->IsCurrentDialog(action_.Get()); }

  ContextView& root_;
  IDialogQueueManager* dialogs_;
  const ISource<sequencer::EventAction>& action_;
  sequencer::IEventExecutor& events_;
};

}  // namespace

void AddElementActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("CreateButton", &CreateButton);
  actions.Add<CloseCurrentElementAction>("CloseCurrentElement");
}

}  // namespace velkor::ui
