#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// Started tasks that others find by an id, to wait for them or to stop them. One id has one task.
class CoroutineWithIdTracker {
 public:
  INJECT(CoroutineWithIdTracker(CoroutineRunner& runner)) : runner_(runner) {}

  /// Stops the task that had this id.
  void Add(std::string_view id, TaskHandle task);
  void Remove(std::string_view id);
  void Clear();
  /// An empty handle when none of them is running.
  TaskHandle WaitFor(const std::vector<std::string>& ids);

 private:
  CoroutineRunner& runner_;
  std::map<std::string, TaskHandle, std::less<>> tasks_;
};

}  // namespace velkor::sequencer
