#pragma once

#include "base/async/task_loop.h"

namespace velkor {

/// Ends with the task, or after so many seconds of real time. The task goes on either way.
Task<> CoWaitAtMost(CoroutineRunner& runner, TaskHandle task, double seconds);

}  // namespace velkor
