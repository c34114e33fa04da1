#pragma once

#include "base/async/task.h"
#include "base/forward.h"
#include "base/time/clock.h"

#include <concepts>
#include <coroutine>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace velkor {

/// Drives every task of the program, once per frame. All contexts share one, so waiters of a task that ended go on in
/// the same frame, from here and never from inside the one who ended it.
class TaskLoop {
 public:
  explicit TaskLoop(FrameClock& clock) : clock_(clock) {}
  TaskLoop(const TaskLoop&) = delete;
  TaskLoop& operator=(const TaskLoop&) = delete;
  ~TaskLoop();

  /// The task step of a frame: time that has come, next-frame waits and conditions, then everybody whom they woke.
  void Run();
  /// After drawing: the tasks that wait for the end of the frame.
  void RunEndOfFrame();
  /// Frees what `FreeLater` took; the last step of a frame.
  void FreeAll();

  /// Keeps an object whose code may still be running until the end of the frame.
  template <class T>
  void FreeLater(std::unique_ptr<T> object) {
    if (object) doomed_.emplace_back(object.release(), [](void* p) { delete static_cast<T*>(p); });
  }

  const FrameClock& Clock() const { return clock_; }

  using WakeUp = detail::WakeUp;
  using Condition = bool (*)(void* context);
  void WakeNow(WakeUp task) { ready_.push_back(std::move(task)); }
  void WakeNextFrame(WakeUp task) { WakeWhen(std::move(task), nullptr, nullptr); }
  /// Tests the condition once per frame, from the next one on.
  void WakeWhen(WakeUp task, Condition condition, void* context) {
    waiting_.emplace_back(std::move(task), static_cast<uint32_t>(clock_.Frame()), condition, context);
  }
  void WakeAtEndOfFrame(WakeUp task) { endOfFrame_.push_back(std::move(task)); }
  void WakeAtTime(WakeUp task, double time) { WakeAt(gameTimers_, std::move(task), time, clock_.Time()); }
  void WakeAtRealTime(WakeUp task, double time) { WakeAt(realTimers_, std::move(task), time, clock_.RealTime()); }

 private:
  struct Waiting : WakeUp {
    uint32_t since;  // the frame in which the wait began
    Condition condition;
    void* context;
  };
  struct Timer : WakeUp {
    double time;
    uint64_t order;
  };
  void WakeAt(std::vector<Timer>& timers, WakeUp task, double time, double now);
  void RunTimers(std::vector<Timer>& timers, double now);
  void RunReady();

  FrameClock& clock_;
  std::vector<WakeUp> ready_, endOfFrame_;
  size_t nextReady_ = 0;
  std::vector<Waiting> waiting_;
  std::vector<Waiting> spare_;                  // memory for the next frame
  std::vector<Timer> gameTimers_, realTimers_;  // heaps, the earliest on top
  uint64_t timerOrder_ = 0;
  std::vector<std::unique_ptr<void, void (*)(void*)>> doomed_;
};

/// Receives the error of a task that nobody called. The task has ended by then.
using TaskErrorHandler = std::function<void(const std::exception_ptr&)>;

/// The started tasks of one owner; destroying it stops them. Keep it in a member declared last.
class TaskScope {
 public:
  explicit TaskScope(CoroutineRunner& runner);
  TaskScope(const TaskScope&) = delete;
  TaskScope& operator=(const TaskScope&) = delete;
  ~TaskScope();

  /// Runs the task's first step at once; the rest is driven by the frame loop. Tasks started after the runner has
  /// closed are stopped before their first step.
  TaskHandle Start(Task<> task);
  /// Stops the tasks that run now, the latest first.
  void StopAll();

 private:
  friend class detail::StartedTask;
  friend class CoroutineRunner;
  using Tasks = std::vector<Shared<detail::StartedTask>>;
  void Add(detail::StartedTask& task);
  void Remove(detail::StartedTask& task);
  void MoveTo(Tasks& tasks);
  static void Stop(const Tasks& tasks);

  CoroutineRunner* runner_;  // null once that has closed
  detail::StartedTask* first_ = nullptr;
  detail::StartedTask* last_ = nullptr;
  TaskScope* previous_ = nullptr;  // in the runner's list
  TaskScope* next_ = nullptr;
};

/// The tasks of one context. They run on while the context's scene object is inactive, and end with the context.
class CoroutineRunner {
 public:
  CoroutineRunner(TaskLoop& loop, TaskErrorHandler onError);
  CoroutineRunner(const CoroutineRunner&) = delete;
  CoroutineRunner& operator=(const CoroutineRunner&) = delete;
  ~CoroutineRunner();

  /// Seconds of game time since the program started, and of the last frame.
  double Time() const { return loop_.Clock().Time(); }
  float DeltaTime() const { return loop_.Clock().DeltaTime(); }

  TaskHandle Start(Task<> task) { return own_.Start(std::move(task)); }
  /// A task that ends when all of these have ended; an empty handle when there are none.
  TaskHandle RunInParallel(std::vector<TaskHandle> tasks);
  /// Stops the tasks of every scope on this runner.
  void StopAll();
  /// The same, and from now on none can be started.
  void Close();

  TaskLoop& Loop() const { return loop_; }

 private:
  friend class TaskScope;
  friend class detail::StartedTask;

  TaskLoop& loop_;
  std::shared_ptr<const TaskErrorHandler> onError_;
  bool closed_ = false;
  TaskScope* scopes_ = nullptr;  // the latest first
  TaskScope own_;
};

/// Waits until all of these tasks have ended, however they ended.
Task<> CoAll(std::vector<TaskHandle> tasks);

// What a task can wait for: `co_await NextFrame();`. Compiled functions do the work of these waits: coroutines are
// many, and what is inlined into them costs time to compile.

namespace detail {

class [[nodiscard]] LoopWait {
 public:
  enum class For : uint8_t { NextFrame, EndOfFrame, GameTime, RealTime };
  explicit LoopWait(For reason, double seconds = 0) : seconds_(seconds), reason_(reason) {}

  bool await_ready() const noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    Begin(frame.promise().Started());
  }
  void await_resume() const noexcept {}

 private:
  void Begin(StartedTask& task) const;

  double seconds_;
  For reason_;
};

class ConditionWaitBase {
 public:
  bool await_ready() const noexcept { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> frame) {
    return Begin(frame.promise().Started());
  }
  void await_resume() const {
    if (error_) std::rethrow_exception(error_);
  }

 protected:
  using Test = bool (*)(ConditionWaitBase& self);
  explicit ConditionWaitBase(Test test) : test_(test) {}

 private:
  bool Begin(StartedTask& task);

  Test test_;
  std::exception_ptr error_;
};

template <std::predicate Predicate>
class [[nodiscard]] ConditionWait : public ConditionWaitBase {
 public:
  explicit ConditionWait(Predicate predicate)
      : ConditionWaitBase(
            [](ConditionWaitBase& self) -> bool { return static_cast<ConditionWait&>(self).predicate_(); }),
        predicate_(std::move(predicate)) {}

 private:
  Predicate predicate_;
};

}  // namespace detail

/// At least until the next frame's task step.
inline detail::LoopWait NextFrame() { return detail::LoopWait(detail::LoopWait::For::NextFrame); }

/// After this frame has been drawn.
inline detail::LoopWait EndOfFrame() { return detail::LoopWait(detail::LoopWait::For::EndOfFrame); }

/// The first later frame in which so many seconds of game time have passed.
inline detail::LoopWait Seconds(double seconds) { return detail::LoopWait(detail::LoopWait::For::GameTime, seconds); }

inline detail::LoopWait RealSeconds(double seconds) {
  return detail::LoopWait(detail::LoopWait::For::RealTime, seconds);
}

/// Goes on at once when the condition holds already; otherwise it is tested once per frame.
template <std::predicate Predicate>
auto Until(Predicate predicate) {
  return detail::ConditionWait<Predicate>(std::move(predicate));
}

class [[nodiscard]] TaskHandle::End {
 public:
  explicit End(Shared<detail::StartedTask> task) : task_(std::move(task)) {}
  bool await_ready() const noexcept { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> frame) {
    return Begin(frame.promise().Started());
  }
  TaskOutcome await_resume() const noexcept { return task_ ? task_->Outcome() : TaskOutcome::Finished; }

 private:
  bool Begin(detail::StartedTask& waiter) const;

  Shared<detail::StartedTask> task_;
};

inline TaskHandle::End TaskHandle::operator co_await() const noexcept { return End(task_); }

}  // namespace velkor
