/*
 * Runs a coroutine and those it awaits as one task. `Enter` and `Return` pass control between
 * caller and callee and keep `innermost_` current, while `Wait` hands out a numbered right that
 * `Resume` checks. However the task ends, `End` destroys the frames and wakes the waiters.
 */
#include "base/task.h"

#include "base/task_loop.h"

namespace velkor::detail {

std::coroutine_handle<> PromiseBase::Enter(PromiseBase& caller, std::coroutine_handle<>& owner) {
  caller_ = &caller;
  owner_ = &owner;
  started_ = caller.started_;
  // A stopping task doesn't enter the callee: the caller stays innermost and control falls back to
  // `Resume`, which ends the task.
  started_->SetInnermost(started_->IsStopping() ? caller : *this);
  return started_->IsStopping() ? std::noop_coroutine() : self_;
}

std::coroutine_handle<> PromiseBase::Return() noexcept {
  const bool goesOn = caller_ && !started_->IsStopping();
  started_->SetInnermost(goesOn ? *caller_ : *this);
  return goesOn ? caller_->self_ : std::noop_coroutine();
}

void PromiseBase::DestroyChain() {
  for (PromiseBase* frame = this; frame;) {
    // Read first, because destroying the frame also destroys this promise.
    PromiseBase* caller = frame->caller_;
    if (frame->owner_) *frame->owner_ = nullptr;
    frame->self_.destroy();
    frame = caller;
  }
}

StartedTask::StartedTask(TaskLoop& loop, TaskScope& scope, PromiseBase& first, std::coroutine_handle<> frame)
    : loop_(&loop), scope_(&scope), first_(&first), innermost_(&first), firstFrame_(frame), resume_(frame) {
  first.SetStarted(*this);
  scope.Add(*this);
}

Shared<StartedTask> StartedTask::AlreadyStopped() {
  Shared task(new StartedTask);
  task->outcome_ = TaskOutcome::Stopped;
  return task;
}

WakeUp StartedTask::Wait(PromiseBase& innermost, std::coroutine_handle<> frame) {
  innermost_ = &innermost;
  resume_ = frame;
  // A new number makes earlier rights worthless: once wait 3 begins, a `WakeUp` holding 2 does
  // nothing.
  return {Shared(this), ++wait_};
}

void StartedTask::Resume(uint64_t wait) {
  if (!IsWaiting(wait)) return;
  Shared keep(this);
  running_ = true;
  resume_.resume();
  running_ = false;
  if (stopping_) {
    End(TaskOutcome::Stopped);
  } else if (firstFrame_.done()) {
    End(first_->Error() ? TaskOutcome::Failed : TaskOutcome::Finished);
  }
}

void StartedTask::Stop() {
  if (outcome_ != TaskOutcome::Running) return;
  stopping_ = true;  // while it runs, its frames are on the stack: `Resume` ends it as soon as it waits
  if (!running_) {
    Shared keep(this);
    End(TaskOutcome::Stopped);
  }
}

void StartedTask::End(TaskOutcome outcome) {
  outcome_ = outcome;
  std::shared_ptr<const TaskErrorHandler> onError;
  std::exception_ptr error;
  if (outcome == TaskOutcome::Failed && scope_) {
    // Handler and error are fetched now, since `Remove` clears `scope_` and `DestroyChain`
    // destroys the first promise.
    onError = scope_->runner_->onError_;
    error = first_->Error();
  }
  if (scope_) scope_->Remove(*this);
  innermost_->DestroyChain();
  for (WakeUp& waiter : std::exchange(waiters_, {})) loop_->WakeNow(std::move(waiter));
  if (onError && *onError) (*onError)(error);
}

}  // namespace velkor::detail
