/*
 * Runs started tasks as chains of coroutine frames. Resuming a task continues its innermost frame;
 * a call adds a frame, and a return hands control back to the caller's. Once control has left the
 * frames, a finished or stopping task is ended: that settles the outcome, destroys the frames,
 * queues the waiters in the loop and then reports an error.
 */
#include "base/async/task.h"

#include "base/async/task_count.h"
#include "base/async/task_loop.h"
#include "base/log/log.h"

namespace velkor {

static constinit size_t runningTasks = 0;

size_t CountRunningTasks() { return runningTasks; }

}  // namespace velkor

namespace velkor::detail {

namespace {

void Report(const std::exception_ptr& error, TaskOutcome outcome, const TaskErrorHandler* handler) {
  const Logger& log = Logger::Get("DEFAULT");
  if (outcome == TaskOutcome::Stopped) return log.Warn(error, "A task failed while it was being stopped:");
  if (!handler || !*handler) return log.Error(error, "A task failed:");
  try {
    (*handler)(error);
  } catch (...) {
    log.Error(std::current_exception(), "The handler of a task's error, '{}', failed:", MessageOf(error));
  }
}

}  // namespace

void PromiseBase::unhandled_exception() noexcept { error_ = std::current_exception(); }

std::coroutine_handle<> PromiseBase::Enter(PromiseBase& caller, std::coroutine_handle<>& owner) {
  started_ = caller.started_;
  // The called frame never starts. It has no owner recorded yet, so the caller's awaiter destroys
  // it.
  if (started_->stopping_) return std::noop_coroutine();
  caller_ = &caller;
  owner_ = &owner;
  started_->innermost_ = this;
  return self_;
}

std::coroutine_handle<> PromiseBase::Return() noexcept {
  if (!caller_) started_->returned_ = true;
  // Control goes back to whoever resumed the task, and Leave ends it there: the frames can't be
  // destroyed while they are still running.
  if (!caller_ || started_->stopping_) return std::noop_coroutine();
  started_->innermost_ = caller_;
  return caller_->self_;
}

void PromiseBase::DestroyChain() {
  for (PromiseBase* frame = this; frame;) {
    PromiseBase* caller = frame->caller_;
    // Otherwise the caller's awaiter would destroy this frame a second time when its own frame
    // goes.
    if (frame->owner_) *frame->owner_ = nullptr;
    frame->self_.destroy();
    frame = caller;
  }
}

void WakeUp::Now() {
  if (IsDue()) task->loop_->WakeNow(std::move(*this));
}

StartedTask::StartedTask(TaskLoop& loop, TaskScope& scope, PromiseBase& first)
    : innermost_(&first), loop_(&loop), scope_(&scope) {
  first.started_ = this;
  scope.Add(*this);
  ++runningTasks;
}

Shared<StartedTask> StartedTask::AlreadyStopped() {
  Shared task(new StartedTask);
  task->outcome_ = TaskOutcome::Stopped;
  return task;
}

void StartedTask::Resume() {
  running_ = true;
  innermost_->self_.resume();
  Leave();
}

bool StartedTask::ResumeIf(bool (*condition)(void* context), void* context) {
  running_ = true;  // the condition is in a frame of this task, and may stop it
  const bool holds = condition(context);
  if (holds && !stopping_) innermost_->self_.resume();
  Leave();
  return holds;
}

void StartedTask::Leave() {
  running_ = false;
  if (returned_ || stopping_) End();
}

void StartedTask::Stop() {
  if (outcome_ != TaskOutcome::Running) return;
  stopping_ = true;
  if (running_) return;
  // The frames may hold the last handle to this very task.
  const Shared keep(this);
  End();
}

void StartedTask::End() {
  --runningTasks;
  const std::exception_ptr error = innermost_->error_;
  outcome_ = stopping_ ? TaskOutcome::Stopped : error ? TaskOutcome::Failed : TaskOutcome::Finished;
  // Outstanding wake-ups become worthless: one made for wait 3 isn't due once the number is 4.
  ++wait_;
  std::shared_ptr<const TaskErrorHandler> onError;
  if (scope_) {
    // A shared copy, as destroying the frames may take the runner with it.
    if (error) onError = scope_->runner_->onError_;
    scope_->Remove(*this);
  }
  innermost_->DestroyChain();
  for (WakeUp& waiter : std::exchange(waiters_, {})) waiter.Now();
  if (error) Report(error, outcome_, onError.get());
}

}  // namespace velkor::detail
