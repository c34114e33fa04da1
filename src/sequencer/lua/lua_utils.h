#pragma once

#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"

#include <string_view>

struct lua_State;

namespace velkor::sequencer {

/// The log of everything that runs scripts.
class LuaUtils {
 public:
  struct Origin {
    std::string_view contextName, eventName, actionName = {};
    const lua_State* coroutine = nullptr;
  };

  INJECT(LuaUtils(const DeviceClock& clock, Named<Logger, "ZINTH"> log)) : clock_(clock), log_(log) {}

  Logger& Log() const { return log_; }
  bool IsLogEnabled() const { return log_.Debug.IsEnabled(); }
  /// One line of the debug trace.
  void ColorizedLog(const Origin& origin, std::string_view text, bool isError = false) const;

 private:
  const DeviceClock& clock_;
  Logger& log_;
};

}  // namespace velkor::sequencer
