#pragma once

#include "base/log/log_capture.h"

namespace velkor {

/// From now on the function hears each line of all loggers, one at a time, on the thread that writes it. It mustn't
/// log.
void ListenToLog(void (*listener)(const LogCapture::Line& line));

}  // namespace velkor
