/*
 * Runs jobs on a fixed set of threads that share one queue under one mutex. `Run` appends and
 * wakes a thread; `Work` takes from the front, so jobs start in the order they came. The
 * destructor waits for running jobs but drops queued ones.
 */
#include "base/workers.h"

namespace velkor {

// Leaves one core to the caller: 8 cores give 4 threads, 2 give 1. An unknown count is reported as
// 0 and also gives 1.
Workers::Workers() : Workers(std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 4)) {}

Workers::Workers(int threads) {
  for (int i = 0; i < threads; ++i) threads_.emplace_back(&Workers::Work, this);
}

Workers::~Workers() {
  {
    std::lock_guard lock(mutex_);
    isEnding_ = true;
  }
  change_.notify_all();
  for (std::thread& thread : threads_) thread.join();
}

void Workers::Run(std::function<void()> job) {
  {
    std::lock_guard lock(mutex_);
    jobs_.push_back(std::move(job));
  }
  change_.notify_one();
}

void Workers::Work() {
  for (std::unique_lock lock(mutex_);;) {
    change_.wait(lock, [this] { return isEnding_ || !jobs_.empty(); });
    if (isEnding_) return;
    std::function<void()> job = std::move(jobs_.front());
    jobs_.pop_front();
    lock.unlock();
    job();
    job = nullptr;  // what it holds ends outside the lock
    lock.lock();
  }
}

}  // namespace velkor
