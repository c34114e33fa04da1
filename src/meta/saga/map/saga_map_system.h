#pragma once

#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_responder.h"

namespace velkor {
class ConfigManager;
class EventManager;
class Scene;
}  // namespace velkor
namespace velkor::ui {
class ITransitions;
}

namespace velkor::meta {

class SagaBILogger;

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
