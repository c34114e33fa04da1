#pragma once

#include <cstddef>

namespace velkor {

/// The tasks that have been started and haven't ended, in all task loops. For finding leaks.
size_t CountRunningTasks();

}  // namespace velkor
