#pragma once

#include "base/ref_counted.h"

#include <coroutine>
#include <cstdint>
#include <utility>
#include <vector>

namespace velkor {

class TaskLoop;
class TaskScope;

enum class TaskOutcome : uint8_t { Running, Finished, Failed, Stopped };

namespace detail {

class PromiseBase;
class StartedTask;

/// A right to resume a task from the wait it is in now; worthless once that wait is over.
struct WakeUp {
  Shared<StartedTask> task;
  uint32_t wait = 0;

  bool IsDue() const;
  /// Lets the frame loop resume the task in this frame.
  void Now();
};

/// A task started on its own: its state, and who waits for it. It lives as long as somebody has its handle, its
/// frames only until it ends.
class StartedTask final : public RefCounted {
 public:
  StartedTask(TaskLoop& loop, TaskScope& scope, PromiseBase& first);
  /// Stands for a task that came too late to start.
  static Shared<StartedTask> AlreadyStopped();

  /// Begins a wait. The task goes on when the answer is used.
  WakeUp Wait() { return {Shared(this), ++wait_}; }
  /// Whoever calls these keeps the task.
  void Resume();
  bool ResumeIf(bool (*condition)(void* context), void* context);
  void Stop();

  TaskOutcome Outcome() const { return outcome_; }
  /// It goes no further than the next `co_await`.
  bool IsStopping() const { return stopping_; }
  TaskLoop& Loop() const { return *loop_; }
  void WakeAtEnd(WakeUp waiter) { waiters_.push_back(std::move(waiter)); }

 private:
  friend struct WakeUp;
  friend class PromiseBase;
  friend class velkor::TaskScope;

  StartedTask() = default;
  void Leave();
  void End();

  bool running_ = false;   // its frames are on the stack
  bool returned_ = false;  // from its first frame
  bool stopping_ = false;
  TaskOutcome outcome_ = TaskOutcome::Running;
  uint32_t wait_ = 0;  // the number of its latest wait
  PromiseBase* innermost_ = nullptr;
  TaskLoop* loop_ = nullptr;
  TaskScope* scope_ = nullptr;
  StartedTask* previous_ = nullptr;  // in the scope's list
  StartedTask* next_ = nullptr;
  std::vector<WakeUp> waiters_;
};

inline bool WakeUp::IsDue() const { return task && task->wait_ == wait; }

}  // namespace detail

/// A started task. Destroying the handle ends nothing; an empty handle stands for a task that has ended.
/// `co_await handle` waits for its end, never throws, and answers the outcome.
class TaskHandle {
 public:
  TaskHandle() = default;
  explicit TaskHandle(Shared<detail::StartedTask> task) : task_(std::move(task)) {}

  TaskOutcome Outcome() const { return task_ ? task_->Outcome() : TaskOutcome::Finished; }
  bool IsRunning() const { return Outcome() == TaskOutcome::Running; }
  /// At once, or at its next `co_await` when the task is what runs now.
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
