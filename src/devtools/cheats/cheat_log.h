/*
 * Looks up the logger named "CHEAT" for code that has none injected.
 */
#pragma once

#include "base/log/log.h"

namespace velkor::devtools {

inline Logger& CheatLog() { return Logger::Get("CHEAT"); }

}  // namespace velkor::devtools
