#pragma once

#include "base/clock.h"
#include "base/task.h"

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>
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
  void WakeNextFrame(WakeUp task) { waiting_.push_back({std::move(task), nullptr, nullptr}); }
  void WakeWhen(WakeUp task, Condition condition, void* context) {
    waiting_.push_back({std::move(task), condition, context});
  }
  void WakeAtEndOfFrame(WakeUp task) { endOfFrame_.push_back(std::move(task)); }
  void WakeAtTime(WakeUp task, double time) { Push(gameTimers_, std::move(task), time); }
  void WakeAtRealTime(WakeUp task, double time) { Push(realTimers_, std::move(task), time); }

 private:
  struct Waiting {
    WakeUp task;
    Condition condition;
    void* context;
  };
  struct Timer {
    double time;
    uint64_t order;
    WakeUp task;
  };
  void Push(std::vector<Timer>& timers, WakeUp task, double time);
  void RunTimers(std::vector<Timer>& timers, double now);
  void RunReady();

  FrameClock& clock_;
  std::vector<WakeUp> ready_, endOfFrame_;
  std::vector<Waiting> waiting_, wakingUp_;
  std::vector<Timer> gameTimers_, realTimers_;
  uint64_t timerOrder_ = 0;
  std::vector<std::unique_ptr<void, void (*)(void*)>> doomed_;
};

/// Receives the error of a task that nobody called. The task has ended by then.
using TaskErrorHandler = std::function<void(const std::exception_ptr&)>;

class CoroutineRunner;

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
  void StopAll();

 private:
  friend class detail::StartedTask;
  friend class CoroutineRunner;
  void Add(detail::StartedTask& task);
  void Remove(detail::StartedTask& task);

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

  TaskLoop& Loop() const { return loop_; }

 private:
  friend class TaskScope;
  friend class detail::StartedTask;

  TaskLoop& loop_;
  std::shared_ptr<const TaskErrorHandler> onError_;
  TaskScope* scopes_ = nullptr;
  TaskScope own_;
};

/// Waits until all of these tasks have ended, however they ended.
Task<> CoAll(std::vector<TaskHandle> tasks);

// What a task can wait for: `co_await NextFrame();`

namespace detail {

/// An awaiter that registers the task's wake-up with the loop.
template <class Register>
class LoopWait {
 public:
  explicit LoopWait(Register wait) : register_(wait) {}
  bool await_ready() const noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    StartedTask& task = frame.promise().Started();
    register_(task.Loop(), task.Wait(frame.promise(), frame));
  }
  void await_resume() const noexcept {}

 private:
  Register register_;
};

template <std::predicate Predicate>
class ConditionWait {
 public:
  explicit ConditionWait(Predicate predicate) : predicate_(std::move(predicate)) {}
  bool await_ready() { return predicate_(); }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    StartedTask& task = frame.promise().Started();
    task.Loop().WakeWhen(task.Wait(frame.promise(), frame), &Test, this);
  }
  void await_resume() const {
    if (error_) std::rethrow_exception(error_);
  }

 private:
  static bool Test(void* context) {
    auto& self = *static_cast<ConditionWait*>(context);
    try {
      return self.predicate_();
    } catch (...) {
      self.error_ = std::current_exception();
      return true;
    }
  }

  Predicate predicate_;
  std::exception_ptr error_;
};

}  // namespace detail

inline auto NextFrame() {
  return detail::LoopWait([](TaskLoop& loop, detail::WakeUp task) { loop.WakeNextFrame(std::move(task)); });
}

/// After this frame has been drawn.
inline auto EndOfFrame() {
  return detail::LoopWait([](TaskLoop& loop, detail::WakeUp task) { loop.WakeAtEndOfFrame(std::move(task)); });
}

/// The first frame in which so many seconds of game time have passed.
inline auto Seconds(double seconds) {
  return detail::LoopWait([seconds](TaskLoop& loop, detail::WakeUp task) {
    loop.WakeAtTime(std::move(task), loop.Clock().Time() + seconds);
  });
}

inline auto RealSeconds(double seconds) {
  return detail::LoopWait([seconds](TaskLoop& loop, detail::WakeUp task) {
    loop.WakeAtRealTime(std::move(task), loop.Clock().RealTime() + seconds);
  });
}

/// Goes on at once when the condition holds already; otherwise it is tested once per frame.
template <std::predicate Predicate>
auto Until(Predicate predicate) {
  return detail::ConditionWait<Predicate>(std::move(predicate));
}

class TaskHandle::End {
 public:
  explicit End(Shared<detail::StartedTask> task) : task_(std::move(task)) {}
  bool await_ready() const noexcept { return !task_ || task_->Outcome() != TaskOutcome::Running; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> frame) {
    task_->WakeAtEnd(frame.promise().Started().Wait(frame.promise(), frame));
  }
  TaskOutcome await_resume() const noexcept { return task_ ? task_->Outcome() : TaskOutcome::Finished; }

 private:
  Shared<detail::StartedTask> task_;
};

inline TaskHandle::End TaskHandle::operator co_await() const noexcept { return End(task_); }

}  // namespace velkor
