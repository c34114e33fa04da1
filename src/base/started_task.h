#pragma once

#include "base/ref_counted.h"

#include <coroutine>
#include <cstdint>
#include <vector>

namespace velkor {

class TaskLoop;
class TaskScope;

enum class TaskOutcome : uint8_t { Running, Finished, Failed, Stopped };

namespace detail {

class PromiseBase;
class StartedTask;

/// A right to resume a task from the wait it is in now; worthless once that wait has ended.
struct WakeUp {
  Shared<StartedTask> task;
  uint64_t wait = 0;
};

/// A task started on its own: its frames, where it waits, and who waits for it.
class StartedTask final : public RefCounted {
 public:
  StartedTask(TaskLoop& loop, TaskScope& scope, PromiseBase& first, std::coroutine_handle<> frame);
  /// Stands for a task that came too late to start.
  static Shared<StartedTask> AlreadyStopped();

  /// The innermost frame waits; it goes on when the answer is used for `Resume`.
  WakeUp Wait(PromiseBase& innermost, std::coroutine_handle<> frame);
  /// Goes on from that wait, unless it is over.
  void Resume(uint64_t wait);
  bool IsWaiting(uint64_t wait) const { return wait == wait_ && outcome_ == TaskOutcome::Running && !running_; }
  void Stop();

  TaskOutcome Outcome() const { return outcome_; }
  bool IsStopping() const { return stopping_; }
  TaskLoop& Loop() const { return *loop_; }
  void WakeAtEnd(WakeUp waiter) { waiters_.push_back(std::move(waiter)); }
  void SetInnermost(PromiseBase& promise) { innermost_ = &promise; }

 private:
  friend class velkor::TaskScope;
  void End(TaskOutcome outcome);

  StartedTask() = default;

  TaskLoop* loop_ = nullptr;
  TaskScope* scope_ = nullptr;
  StartedTask* previous_ = nullptr;  // in the scope's list
  StartedTask* next_ = nullptr;
  PromiseBase* first_ = nullptr;
  PromiseBase* innermost_ = nullptr;
  std::coroutine_handle<> firstFrame_;
  std::coroutine_handle<> resume_;
  uint64_t wait_ = 0;
  std::vector<WakeUp> waiters_;
  TaskOutcome outcome_ = TaskOutcome::Running;
  bool running_ = false;
  bool stopping_ = false;
};

}  // namespace detail

/// A started task. Dropping the handle ends nothing; an empty handle stands for a task that has ended.
/// `co_await handle` waits for its end, never throws, and answers the outcome.
class TaskHandle {
 public:
  TaskHandle() = default;
  explicit TaskHandle(Shared<detail::StartedTask> task) : task_(std::move(task)) {}

  TaskOutcome Outcome() const { return task_ ? task_->Outcome() : TaskOutcome::Finished; }
  bool IsRunning() const { return Outcome() == TaskOutcome::Running; }
  void Stop() const {
    if (task_) task_->Stop();
  }
  explicit operator bool() const { return bool(task_); }
  bool operator==(const TaskHandle&) const = default;

  class End;
  End operator co_await() const noexcept;

 private:
  Shared<detail::StartedTask> task_;
};

}  // namespace velkor
