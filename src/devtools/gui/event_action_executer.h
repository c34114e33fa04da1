#pragma once

#include "devtools/forward.h"
#include "engine/scene/component.h"
#include "sequencer/routing/preset_event_action_loader.h"

#include <string>

namespace velkor::devtools {

/// Lets a template's button start a preset, or else the action that the other fields describe, with the message
/// "StartAction".
class EventActionExecuter final : public Component {
 public:
  void Inject(sequencer::IActionRouter& router) { router_ = &router; }
  void StartAction();

 private:
  friend void Describe(Fields& f, EventActionExecuter& e);

  sequencer::IActionRouter* router_ = nullptr;
  sequencer::EventActionPreset preset_ = sequencer::EventActionPreset::None;
  sequencer::EventActionSystem system_ = sequencer::EventActionSystem::None;
  std::string systemType_, actionId_;
};

}  // namespace velkor::devtools
