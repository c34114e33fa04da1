#pragma once

#include "base/inject.h"
#include "sequencer/i_action_router.h"

namespace velkor {
class Logger;
}

namespace velkor::ui {

class IMainController;

/// Until all systems have somebody who carries out their actions: starts those that lead to another screen.
class SubViewRouter final : public sequencer::IActionRouter {
 public:
  INJECT(SubViewRouter(Services& services, IMainController& mainController, Named<Logger, "ACTIONROUTER"> log))
      : services_(services), mainController_(mainController), log_(log) {}
  TaskHandle StartAction(const sequencer::EventAction& action) override;

 private:
  Services& services_;
  IMainController& mainController_;
  Logger& log_;
};

}  // namespace velkor::ui
