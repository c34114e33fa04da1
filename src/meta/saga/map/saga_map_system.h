#pragma once

#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_responder.h"

namespace velkor::meta {

/// Opens the map screen, for actions of the type "OpenSagaMap".
class SagaMapSystem final : public sequencer::ISubViewResponder {
 public:
  INJECT(SagaMapSystem(Services& services)) : services_(services) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override;
  Task<GameObject*> CoInitSubView(sequencer::EventAction action) override;

 private:
  Services& services_;
};

}  // namespace velkor::meta
