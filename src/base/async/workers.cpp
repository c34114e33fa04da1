/*
 * Runs jobs on background threads that take them from one queue, guarded by a mutex and announced
 * through a condition variable. CoRun builds on Run: it wraps a job so that its end and its
 * exception reach the waiting coroutine.
 */
#include "base/async/workers.h"

#include "base/async/task_loop.h"
#include "base/log/log.h"

#include <atomic>

namespace velkor {

// hardware_concurrency may return 0, which gives -1 here and is clamped to one thread.
Workers::Workers() : Workers(std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 4)) {}

Workers::Workers(int threads) {
  for (int i = 0; i < threads; ++i) threads_.emplace_back(&Workers::Work, this);
}

Workers::~Workers() {
  {
    // Without the lock, a thread between its check and its sleep could miss the wake-up, and join
    // would hang.
    std::lock_guard lock(mutex_);
    isEnding_ = true;
  }
  change_.notify_all();
  for (std::thread& thread : threads_) thread.join();
}

namespace {

/// A job that breaks its promise not to throw must not end the program.
void RunGuarded(const std::function<void()>& job) {
  try {
    job();
  } catch (...) {
    Logger::Get("DEFAULT").Error(std::current_exception(), "A background job has failed:");
  }
}

}  // namespace

void Workers::Run(std::function<void()> job) {
  if (threads_.empty()) return RunGuarded(job);
  {
    std::lock_guard lock(mutex_);
    jobs_.push_back(std::move(job));
  }
  change_.notify_one();
}

Task<> Workers::CoRun(std::function<void()> job) {
  struct State {
    std::exception_ptr error;
    std::atomic<bool> isDone = false;
  };
  const auto state = std::make_shared<State>();
  // The job shares ownership of the state, so it can still write there if the coroutine is
  // destroyed first.
  Run([state, job = std::move(job)] {
    try {
      job();
    } catch (...) {
      state->error = std::current_exception();
    }
    // Pairs with the acquire load below, which makes the error visible before it is read.
    state->isDone.store(true, std::memory_order_release);
  });
  co_await Until([&] { return state->isDone.load(std::memory_order_acquire); });
  if (state->error) std::rethrow_exception(state->error);
}

void Workers::Work() {
  for (std::unique_lock lock(mutex_);;) {
    change_.wait(lock, [this] { return isEnding_ || !jobs_.empty(); });
    if (isEnding_) return;
    std::function<void()> job = std::move(jobs_.front());
    jobs_.pop_front();
    lock.unlock();
    RunGuarded(job);
    job = nullptr;  // what it holds ends outside the lock
    lock.lock();
  }
}

}  // namespace velkor
