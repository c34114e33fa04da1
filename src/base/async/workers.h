#pragma once

#include "base/async/task.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace velkor {

/// Threads for work that no frame should wait for, such as decoding images. Jobs start in the order they came.
class Workers {
 public:
  /// As many threads as there are cores to spare, at most four.
  Workers();
  /// Without threads, each job runs at once: for tests, whose frames take no time.
  explicit Workers(int threads);
  /// Waits for the jobs that have started and drops the others.
  ~Workers();
  Workers(const Workers&) = delete;
  Workers& operator=(const Workers&) = delete;

  int Threads() const { return static_cast<int>(threads_.size()); }

  /// The job must not throw, and shares nothing with the main thread that isn't made for it.
  void Run(std::function<void()> job);
  /// Runs the job, which may throw, and goes on in the frame after its end.
  Task<> CoRun(std::function<void()> job);

 private:
  void Work();

  std::mutex mutex_;
  std::condition_variable change_;
  std::deque<std::function<void()>> jobs_;
  bool isEnding_ = false;
  std::vector<std::thread> threads_;
};

}  // namespace velkor
