/*
 * Runs queued work in the Update step of each frame. Immediate actions may come from other threads
 * and are guarded by the mutex; delayed ones have no lock and belong to the main thread. `RunDue`
 * moves what is due out of both lists before running it, immediate actions first.
 */
#include "platform/thread_manager.h"

#include "base/async/workers.h"
#include "base/log/log.h"
#include "engine/scene/frame_loop.h"

#include <algorithm>
#include <exception>
#include <iterator>
#include <utility>

namespace velkor::platform {

ThreadManager::ThreadManager(FrameLoop& frames, Workers& workers, Named<Logger, "DEFAULT"> log)
    : frames_(frames),
      workers_(workers),
      log_(log),
      steps_(frames.At(FrameStep::Update).AddListener([this] { RunDue(); })) {}

void ThreadManager::QueueOnMainThread(std::function<void()> action) {
  const std::scoped_lock lock(mutex_);
  actions_.push_back(std::move(action));
}

void ThreadManager::QueueOnMainThread(std::function<void()> action, double seconds, std::string_view name) {
  const double time = frames_.Clock().Time() + seconds;
  // A waiting name gets only the new time; its first action stays and the new one is dropped.
  // Queued at 10 for 5 seconds and again at 12 for 5, it runs at 17. Unnamed actions are always
  // added.
  const auto same = std::ranges::find(delayed_, name, &Delayed::name);
  if (name.empty() || same == delayed_.end()) {
    delayed_.push_back({time, std::string(name), std::move(action)});
  } else {
    same->time = time;
  }
}

void ThreadManager::RunAsync(std::function<void()> action) { workers_.Run(std::move(action)); }

void ThreadManager::RunDue() {
  std::vector<std::function<void()>> due;
  {
    // The lock ends before the actions run, so they can queue more without a deadlock; those wait
    // for the next frame. Of 5000 queued actions, 4000 run now and 1000 stay in order.
    const std::scoped_lock lock(mutex_);
    const auto end = actions_.begin() + static_cast<ptrdiff_t>(std::min(actions_.size(), kMostActionsPerFrame));
    due.assign(std::move_iterator(actions_.begin()), std::move_iterator(end));
    actions_.erase(actions_.begin(), end);
  }
  for (const auto& action : due) Run(action);

  due.clear();
  // Going backwards, an erased entry shifts only those already looked at. The actions run after
  // the loop, since they may add to `delayed_` themselves.
  for (size_t i = delayed_.size(); i-- > 0;) {  // the latest call first
    if (delayed_[i].time > frames_.Clock().Time()) continue;
    due.push_back(std::move(delayed_[i].action));
    delayed_.erase(delayed_.begin() + static_cast<ptrdiff_t>(i));
  }
  for (const auto& action : due) Run(action);
}

void ThreadManager::Run(const std::function<void()>& action) const {
  // One failing action must not keep the rest of the frame's actions from running.
  try {
    action();
  } catch (const std::exception& error) {
    log_.Error(error, "An action for the main thread has failed:");
  }
}

}  // namespace velkor::platform
