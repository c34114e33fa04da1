/*
 * Passes a template's message on to the action router, which has to be injected before the first
 * message arrives.
 */
#include "devtools/gui/event_action_executer.h"

#include "engine/templates/fields.h"
#include "sequencer/routing/i_action_router.h"

namespace velkor::devtools {

void EventActionExecuter::StartAction() {
  // A preset wins: the other three fields count only without one.
  if (preset_ != sequencer::EventActionPreset::None) {
    router_->StartAction(preset_);
  } else {
    router_->StartAction(sequencer::EventAction(system_, systemType_, actionId_));
  }
}

void Describe(Fields& f, EventActionExecuter& e) {
  f("EventActionPreset", e.preset_)("System", e.system_)("SystemType", e.systemType_)("ActionId", e.actionId_);
  f.Message("StartAction", &EventActionExecuter::StartAction);
  // Templates can use either message name; both run the same method.
  f.Message("StartActionAndClose", &EventActionExecuter::StartAction);
}

}  // namespace velkor::devtools
