/*
 * Holds at most one task per id and stops a task when it is replaced, removed or cleared.
 */
#include "sequencer/coroutine_with_id_tracker.h"

#include <utility>

namespace velkor::sequencer {

void CoroutineWithIdTracker::Add(std::string_view id, TaskHandle task) {
  // The new task is in the map before the old one is stopped.
  std::exchange(tasks_[id], std::move(task)).Stop();
}

void CoroutineWithIdTracker::Remove(std::string_view id) {
  const TaskHandle* task = tasks_.Find(id);
  if (!task) return;
  // A copy, because removing the entry leaves the pointer without its target.
  const TaskHandle stopped = *task;
  tasks_.Remove(id);
  stopped.Stop();
}

void CoroutineWithIdTracker::Clear() {
  for (const auto& [id, task] : std::exchange(tasks_, {})) task.Stop();
}

TaskHandle CoroutineWithIdTracker::WaitFor(const std::vector<std::string>& ids) {
  std::vector<TaskHandle> running;
  for (const std::string& id : ids) {
    const TaskHandle* task = tasks_.Find(id);
    // Ids that are unknown or whose task has ended don't hold up the wait.
    if (task && task->IsRunning()) running.push_back(*task);
  }
  return runner_.RunInParallel(std::move(running));
}

}  // namespace velkor::sequencer
