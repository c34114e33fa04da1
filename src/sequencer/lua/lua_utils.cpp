/*
 * Writes the script trace as lines with colour tags: local time, event, action if there is one,
 * context and coroutine, then the text.
 */
#include "sequencer/lua/lua_utils.h"

#include "base/time/device_clock.h"

#include <fmt/format.h>

namespace velkor::sequencer {

void LuaUtils::ColorizedLog(const Origin& origin, std::string_view text, bool isError) const {
  // Checked first, so that a disabled trace costs no formatting.
  if (!IsLogEnabled()) return;
  log_.Debug(
      "[<color=lime>{}</color>][<color=yellow>{}</color>{}:<color=cyan>{}</color>:<color=magenta>{}</color>]: {}",
      clock_.UtcNow().ToLocal().ToText("hh:mm:ss.fff"), origin.eventName,
      origin.actionName.empty() ? "" : fmt::format(":<color=orange>Ombr.{}</color>", origin.actionName),
      origin.contextName, origin.coroutine ? fmt::format("Coroutine {}", fmt::ptr(origin.coroutine)) : "Main",
      isError ? fmt::format("<color=red>{}</color>", text) : std::string(text));
}

}  // namespace velkor::sequencer
