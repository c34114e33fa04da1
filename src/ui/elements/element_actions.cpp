/*
 * Lets a sequence turn its target objects into buttons. The action's parameters are copied into
 * one ButtonActionConfig, which ButtonActionsInitializer then receives once for each target.
 */
#include "ui/elements/element_actions.h"

#include "sequencer/ombr_config.h"
#include "sequencer/playback/action_map.h"
#include "ui/elements/button_actions_initializer.h"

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
  // Without an event action the list keeps its default, and the button relies on the event name
  // alone.
  if (p.eventAction) config.actions = {*p.eventAction};
  config.eventSequenceIdToPlay = p.eventName;
  config.eventSequenceArgs = p.args;
  config.once = p.once;
  config.respondsToLock = p.respondsToLock;
  for (const sequencer::TargetGameObject& target : p.targets) {
    // Only the path differs between targets; three targets give three buttons with the same
    // actions and arguments.
    config.gameObjectPath = target.Path();
    buttons.InitButton(config);
  }
}

}  // namespace

void AddElementActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("CreateButton", &CreateButton);
}

}  // namespace velkor::ui
