/*
 * Connects the buttons named in a context's documents to what a press does. Init walks the
 * documents and hands each button entry to InitButton, which finds the object, keeps a LiveButton
 * for it and subscribes to its press signal. A press runs OnButtonPressed: sequences first, then
 * event actions, then analytics. Two flags, one from SetEnabled and one from the view locker,
 * together decide whether a button reacts, and Refresh applies them. The documents must be set and
 * the views built before Init, because it reads both.
 */
#include "ui/elements/button_actions_initializer.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "engine/gui/button.h"
#include "engine/input/box_collider.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "sequencer/views/view_lookup.h"
#include "ui/elements/context_configs.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {
namespace {

using sequencer::ButtonActionConfig;

// Checks characters only, not structure: "shop/main?id=3" passes, while "shop main" fails on its
// space and an empty text fails outright. The unsigned char parameter keeps std::isalnum defined
// for bytes above 127.
bool IsUriReference(std::string_view text) {
  constexpr std::string_view kPunctuation = "-._~:/?#[]@!$&'()*+,;=%";
  return !text.empty() && std::ranges::all_of(text, [&](unsigned char c) {
    return std::isalnum(c) || kPunctuation.find(static_cast<char>(c)) != kPunctuation.npos;
  });
}

}  // namespace

/// One of the two kinds of button.
struct ButtonActionsInitializer::LiveButton {
  ButtonActionConfig config;
  Ref<GameObject> object;
  Ref<BaseButton> widget = {};
  // InitButton sets just one of widget and canvasButton, so SetEnabled has to test both.
  Ref<Button> canvasButton = {};
  Subscription pressed = {};

  void SetEnabled(bool enabled) const {
    if (widget) widget->SetButtonEnabled(enabled);
    if (canvasButton) canvasButton->SetInteractable(enabled);
  }
};

ButtonActionsInitializer::ButtonActionsInitializer(Dependencies services, const ContextConfigs& configs,
                                                   const sequencer::ViewLookup& views, ViewLockerManager& locker,
                                                   Named<Logger, "LUNET"> log)
    : services_(services), configs_(configs), views_(views), log_(log) {
  lock_ += locker.LockViewSignal().AddListener([this] { SetLocked(true); });
  lock_ += locker.UnlockViewSignal().AddListener([this] { SetLocked(false); });
}

// Defaulted here and not in the header, where LiveButton is incomplete and the unique_ptrs in
// buttons_ couldn't delete it.
ButtonActionsInitializer::~ButtonActionsInitializer() = default;

void ButtonActionsInitializer::Init() {
  if (std::exchange(isInitialized_, true)) return;
  for (const ContextConfigs::Config& config : configs_.GetAll()) {
    for (const ButtonActionConfig& button : config->buttonsActions) InitButton(button);
  }
}

void ButtonActionsInitializer::InitButton(const ButtonActionConfig& config) {
  GameObject* object = views_.GetView(config.gameObjectPath);
  if (!object) return log_.Error("Could not find GameObject to create button: {}", config.gameObjectPath);

  // Drops entries whose object is gone, so that repeated calls don't pile up dead buttons.
  std::erase_if(buttons_, [](const auto& button) { return !button->object; });
  // The press listener keeps a reference to this LiveButton. It is allocated on its own, so the
  // reference holds when the vector grows and moves its pointers.
  LiveButton& button = *buttons_.emplace_back(new LiveButton{config, object});
  button.canvasButton = object->GetComponent<Button>();
  if (!button.canvasButton) button.widget = object->GetOrAddComponent<BaseButton>();
  ReadOnlySignal<>& pressed = button.widget ? button.widget->ButtonPressedEvent() : button.canvasButton->Clicked();
  button.pressed = pressed.AddListener([this, &button] { OnButtonPressed(button); });
  // A button made while the flags forbid presses starts disabled; otherwise its own state is left
  // alone.
  if (!IsEnabled(button)) button.SetEnabled(false);
}

void ButtonActionsInitializer::OnButtonPressed(LiveButton& button) {
  const ButtonActionConfig config = button.config;  // a sequence may remove the button
  if (config.once) {
    if (auto* collider = button.object->GetComponent<BoxCollider>()) collider->SetEnabled(false);
    button.pressed.End();
  }
  // Looked up first: a sequence may close this context.
  auto& events = services_.Get<sequencer::IEventExecutor>();
  // From here on only the local copy of the config is used, not `button`, which may be gone once a
  // sequence has run.
  auto& router = services_.Get<sequencer::IActionRouter>();

  // TriggerSequence skips an empty id, so a config may fill in only the list.
  TriggerSequence(events, config.eventSequenceIdToPlay, config.eventSequenceArgs);
  for (const std::string& name : config.eventSequenceIdsToPlay) TriggerSequence(events, name, config.eventSequenceArgs);
  for (const sequencer::EventActionConfig& action : config.actions) TriggerAction(router, action);
  LogPress(config);
}

void ButtonActionsInitializer::TriggerSequence(sequencer::IEventExecutor& events, const std::string& name,
                                               const std::vector<std::string>& args) {
  if (name.empty()) return;
  if (!events.HasEvent(name)) return log_.Error("Trying to play non-existent sequence: {}", name);
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  if (!args.empty()) params->args = std::make_shared<sequencer::ListParam>(args);
  events.DoEvent(name, params);
}

void ButtonActionsInitializer::TriggerAction(sequencer::IActionRouter& router,
                                             const sequencer::EventActionConfig& config) {
  const sequencer::EventAction action = services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(config);
  analytics::AWSBIEventDetails details;
  if (IsUriReference(action.actionId)) {
    details.url = action.actionId;
  } else {
    services_.Get<analytics::BIEventFacts>().AddConfigDetails(details, action.actionId);
  }
  router.StartAction(action.WithTriggeringContext(std::make_shared<analytics::EventActionContext>(std::move(details))));
}

void ButtonActionsInitializer::LogPress(const ButtonActionConfig& config) {
  auto& tracker = services_.Get<analytics::IEventTracker>();
  if (config.buttonBiEvent) {
    analytics::AWSBIEventDetails details;
    details.buttonName = config.buttonBiEvent->buttonName;
    // Identifies this context's own action, not one that the button started.
    details.configInAppId = services_.Get<ISource<sequencer::EventAction>>().Get().actionId;
    tracker.LogEvent(analytics::BIEventsList::Button, details);
  }
  if (config.questionBiEvent) {
    analytics::AWSBIEventDetails details;
    details.questionValue = config.questionBiEvent->questionValue;
    details.questionAnswer = config.questionBiEvent->questionAnswer;
    tracker.LogEvent(analytics::BIEventsList::Question, details);
  }
}

void ButtonActionsInitializer::SetEnabled(bool enabled) {
  enabled_ = enabled;
  Refresh();
}

void ButtonActionsInitializer::SetLocked(bool locked) {
  locked_ = locked;
  Refresh();
}

// With enabled_ and locked_ both true, a button whose respondsToLock is false stays on and one
// where it is true goes off. With enabled_ false both are off, so releasing the lock can't bring
// back buttons that SetEnabled(false) turned off.
bool ButtonActionsInitializer::IsEnabled(const LiveButton& button) const {
  return enabled_ && !(locked_ && button.config.respondsToLock);
}

void ButtonActionsInitializer::Refresh() {
  for (const auto& button : buttons_) button->SetEnabled(IsEnabled(*button));
}

}  // namespace velkor::ui
