#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "sequencer/routing/i_action_responder.h"

namespace velkor::meta {

/// Opens the map screen, for actions of the type "OpenSagaMap".
class SagaMapSystem final : public sequencer::ISubViewResponder {
 public:
  using Dependencies = Uses<ConfigManager, EventManager, ui::ITransitions, SagaBILogger, Scene>;

  INJECT(SagaMapSystem(Dependencies services)) : services_(services) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override;
  Task<GameObject*> CoInitSubView(sequencer::EventAction action) override;

 private:
  Dependencies services_;
};

}  // namespace velkor::meta
