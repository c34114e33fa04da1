#pragma once

#include "network/i_startup_controller.h"
#include "network/i_startup_locale.h"
#include "network/i_startup_response_processor.h"

#include <string>

namespace velkor::network {

/// Null object for contexts without the `startup` module: there is no player state to fetch.
class NoStartup final : public IStartupController, public IStartupResponseProcessor, public IStartupLocale {
 public:
  Task<> CoLoopStartupUntilSuccess() override { co_return; }
  TaskHandle ProcessStartupInfo(std::string, DateTime) override { return {}; }
  Locale GetStartupLocale() const override { return {"en", ""}; }
};

}  // namespace velkor::network
