/*
 * Keeps one task handle for each id, and drops finished ones whenever a new one is added.
 */
#include "sequencer/playback/coroutine_with_id_tracker.h"

#include <utility>

namespace velkor::sequencer {

void CoroutineWithIdTracker::Add(std::string_view id, TaskHandle task) {
  // Has to come first: emplace would keep an old entry and ignore the new task.
  Remove(id);
  std::erase_if(tasks_, [](const auto& entry) { return !entry.second.IsRunning(); });
  tasks_.emplace(id, std::move(task));
}

void CoroutineWithIdTracker::Remove(std::string_view id) {
  const auto found = tasks_.find(id);
  if (found == tasks_.end()) return;
  const TaskHandle task = found->second;
  // Erased before the stop, so that code run by stopping no longer finds this id.
  tasks_.erase(found);
  task.Stop();
}

void CoroutineWithIdTracker::Clear() {
  // The map is emptied before the first task stops, so changes to it can't disturb the loop.
  for (const auto& [id, task] : std::exchange(tasks_, {})) task.Stop();
}

TaskHandle CoroutineWithIdTracker::WaitFor(const std::vector<std::string>& ids) {
  std::vector<TaskHandle> running;
  for (const std::string& id : ids) {
    const auto found = tasks_.find(id);
    if (found != tasks_.end() && found->second.IsRunning()) running.push_back(found->second);
  }
  return runner_.RunInParallel(std::move(running));
}

}  // namespace velkor::sequencer
