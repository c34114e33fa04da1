#pragma once

#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_router.h"

namespace velkor {
class EventManager;
class Logger;
}  // namespace velkor
namespace velkor::config {
class YendraManifestLoader;
}

namespace velkor::ui {

class IMainController;

/// Until all systems have somebody who carries out their actions: starts those that lead to another screen.
class SubViewRouter final : public sequencer::IActionRouter {
 public:
  INJECT(SubViewRouter(Services& services, IMainController& mainController, config::YendraManifestLoader& manifest,
                       EventManager& events, Named<Logger, "ACTIONROUTER"> log))
      : services_(services), mainController_(mainController), manifest_(manifest), events_(events), log_(log) {}
  TaskHandle StartAction(const sequencer::EventAction& action) override;

 private:
  Services& services_;
  IMainController& mainController_;
  config::YendraManifestLoader& manifest_;
  EventManager& events_;
  Logger& log_;
};

}  // namespace velkor::ui
