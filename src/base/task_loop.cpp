/*
 * Resumes waiting tasks frame by frame and ties each started task to a scope that can stop it.
 * `Run` serves the ready queue, game timers, real-time timers, then frame and condition waits, and
 * the ready queue once more. Queues may hold outdated entries, as `Resume` ignores a wait that is
 * over. Scopes link their tasks, and the runner links its scopes, through plain pointers.
 */
#include "base/task_loop.h"

#include <algorithm>

namespace velkor {

using detail::StartedTask;

namespace {

/// Orders a heap so that the earliest time, and among equals the first registered, is on top.
constexpr auto kLater = [](const auto& a, const auto& b) {
  return a.time != b.time ? a.time > b.time : a.order > b.order;
};

}  // namespace

TaskLoop::~TaskLoop() { FreeAll(); }

void TaskLoop::Run() {
  RunReady();
  RunTimers(gameTimers_, clock_.Time());
  RunTimers(realTimers_, clock_.RealTime());
  // After the swap, whatever is added to `waiting_` during the loop is left for the next `Run`.
  wakingUp_.swap(waiting_);
  for (Waiting& waiting : wakingUp_) {
    if (!waiting.condition) {
      waiting.task.task->Resume(waiting.task.wait);
    } else if (waiting.task.task->IsWaiting(waiting.task.wait)) {
      if (waiting.condition(waiting.context)) {
        waiting.task.task->Resume(waiting.task.wait);
      } else {
        waiting_.push_back(std::move(waiting));
      }
    }
  }
  wakingUp_.clear();
  RunReady();
}

void TaskLoop::RunEndOfFrame() {
  for (WakeUp& task : std::exchange(endOfFrame_, {})) task.task->Resume(task.wait);
  RunReady();
}

void TaskLoop::FreeAll() {
  while (!doomed_.empty()) std::exchange(doomed_, {});  // freeing one object may doom others
}

void TaskLoop::Push(std::vector<Timer>& timers, WakeUp task, double time) {
  timers.push_back({time, timerOrder_++, std::move(task)});
  std::push_heap(timers.begin(), timers.end(), kLater);
}

void TaskLoop::RunTimers(std::vector<Timer>& timers, double now) {
  const uint64_t end = timerOrder_;  // a wait of no length that starts now belongs to the next frame
  std::vector<Timer> tooNew;
  while (!timers.empty() && timers.front().time <= now) {
    std::pop_heap(timers.begin(), timers.end(), kLater);
    Timer timer = std::move(timers.back());
    timers.pop_back();
    // If `timerOrder_` was 5 on entry, a timer pushed by a resumed task has order 5 or higher. It
    // is set aside even when due; otherwise a task that repeats zero-length waits would keep this
    // loop going forever.
    if (timer.order >= end) {
      tooNew.push_back(std::move(timer));
    } else {
      timer.task.task->Resume(timer.task.wait);
    }
  }
  for (Timer& timer : tooNew) {
    timers.push_back(std::move(timer));
    std::push_heap(timers.begin(), timers.end(), kLater);
  }
}

void TaskLoop::RunReady() {
  // The size is read anew each round, so entries added by resumed tasks still run in this pass.
  for (size_t i = 0; i < ready_.size(); ++i) {
    WakeUp next = std::move(ready_[i]);  // resuming may grow the queue
    next.task->Resume(next.wait);
  }
  ready_.clear();
}

TaskScope::TaskScope(CoroutineRunner& runner) : runner_(&runner), next_(runner.scopes_) {
  if (next_) next_->previous_ = this;
  runner.scopes_ = this;
}

TaskScope::~TaskScope() {
  StopAll();
  if (!runner_) return;
  (previous_ ? previous_->next_ : runner_->scopes_) = next_;
  if (next_) next_->previous_ = previous_;
}

TaskHandle TaskScope::Start(Task<> task) {
  // Takes the frame away from `task`: from here it is either destroyed below or handed to the
  // `StartedTask`.
  auto* promise = std::exchange(task.promise_, nullptr);
  auto frame = Task<>::Handle(promise);
  if (!runner_) {
    frame.destroy();
    return TaskHandle(StartedTask::AlreadyStopped());
  }
  Shared started(new StartedTask(runner_->loop_, *this, *promise, frame));
  // Matches the initial `wait_` of 0, so the task runs up to its first wait before the caller gets
  // the handle.
  started->Resume(0);
  return TaskHandle(std::move(started));
}

void TaskScope::StopAll() {
  while (first_) {
    Shared task(last_);
    // Unlinked before stopping, so the loop advances even when the task is running and ends only
    // later. `End` then finds no scope and doesn't unlink it again.
    Remove(*task);
    task->Stop();
  }
}

void TaskScope::Add(StartedTask& task) {
  task.previous_ = last_;
  (last_ ? last_->next_ : first_) = &task;
  last_ = &task;
}

void TaskScope::Remove(StartedTask& task) {
  (task.previous_ ? task.previous_->next_ : first_) = task.next_;
  (task.next_ ? task.next_->previous_ : last_) = task.previous_;
  task.previous_ = task.next_ = nullptr;
  task.scope_ = nullptr;
}

CoroutineRunner::CoroutineRunner(TaskLoop& loop, TaskErrorHandler onError)
    : loop_(loop), onError_(std::make_shared<const TaskErrorHandler>(std::move(onError))), own_(*this) {}

CoroutineRunner::~CoroutineRunner() {
  StopAll();
  // Scopes may outlive the runner; with a null `runner_` they refuse new tasks and leave the
  // runner's list alone.
  for (TaskScope* scope = scopes_; scope; scope = scope->next_) scope->runner_ = nullptr;
}

void CoroutineRunner::StopAll() {
  for (TaskScope* scope = scopes_; scope; scope = scope->next_) scope->StopAll();
}

TaskHandle CoroutineRunner::RunInParallel(std::vector<TaskHandle> tasks) {
  return tasks.empty() ? TaskHandle() : Start(CoAll(std::move(tasks)));
}

Task<> CoAll(std::vector<TaskHandle> tasks) {
  // The tasks are already started, so awaiting them in turn lasts only as long as the slowest.
  for (const TaskHandle& task : tasks) co_await task;
}

}  // namespace velkor
