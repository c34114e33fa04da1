#pragma once

#include "base/log/log.h"

namespace velkor {

/// From now on the console gets only lines of this level and above. Everything else still gets them all.
void SetConsoleLevel(LogLevel least);

}  // namespace velkor
