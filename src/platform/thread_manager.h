#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"

#include <cstddef>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::platform {

/// Lets other threads hand work to the main thread, where scene objects and services may be touched:
///
///   threads.RunAsync([&] { auto image = Decode(file); threads.QueueOnMainThread([image] { Show(image); }); });
class ThreadManager {
 public:
  INJECT(ThreadManager(FrameLoop& frames, Workers& workers, Named<Logger, "DEFAULT"> log));

  /// Runs in the next frame, in the order of the calls. From any thread.
  void QueueOnMainThread(std::function<void()> action);
  /// After so many seconds of game time. While one of that name waits, another only postpones it. From the main thread.
  void QueueOnMainThread(std::function<void()> action, double seconds, std::string_view name = {});
  void RunAsync(std::function<void()> action);

  static constexpr size_t kMostActionsPerFrame = 4000;

 private:
  struct Delayed {
    double time;
    std::string name;
    std::function<void()> action;
  };
  void RunDue();
  void Run(const std::function<void()>& action) const;

  FrameLoop& frames_;
  Workers& workers_;
  Logger& log_;
  std::mutex mutex_;
  std::vector<std::function<void()>> actions_;  // guarded by the mutex
  std::vector<Delayed> delayed_;
  Subscription steps_;
};

}  // namespace velkor::platform
