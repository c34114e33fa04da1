/*
 * Decides when suspended tasks go on, and stops them for their owners. A wait leaves a wake-up in
 * a queue, a list or a timer heap; a later step takes it out and resumes the task if that wait is
 * still the current one. Scopes link their tasks, and runners their scopes, in lists that own
 * nothing. Stopping therefore gathers shared references and unlinks the tasks first, because
 * destroying frames can run code that changes or destroys scopes.
 */
#include "base/async/task_loop.h"

#include <algorithm>

namespace velkor {

using detail::StartedTask;

namespace {

/// The times of frames add up to a little more or less than they should; a tenth of a second is six frames all the
/// same.
constexpr double kRoundingError = 1e-6;

/// Orders a heap so that the earliest time, and among equals the first registered, is on top.
constexpr auto kLater = [](const auto& a, const auto& b) {
  // The standard heap functions put the greatest element on top, so the later timer must compare
  // as less: of times 2 and 1, 1 comes first.
  return a.time != b.time ? a.time > b.time : a.order > b.order;
};

}  // namespace

TaskLoop::~TaskLoop() { FreeAll(); }

void TaskLoop::Run() {
  RunReady();
  RunTimers(gameTimers_, clock_.Time());
  RunTimers(realTimers_, clock_.RealTime());
  const auto frame = static_cast<uint32_t>(clock_.Frame());
  std::vector<Waiting> waiting = std::move(spare_);
  // Waits that begin while this list is worked through go into the other one.
  waiting.swap(waiting_);
  for (Waiting& next : waiting) {
    // Checked before the condition, whose context may lie in a frame that went when the task
    // ended.
    if (!next.IsDue()) continue;
    // A wait begun in frame 7, even earlier in this step, is first looked at in frame 8. If a
    // condition stops its task and answers false, the entry goes back too, but is no longer due.
    if (next.since == frame || (next.condition && !next.task->ResumeIf(next.condition, next.context))) {
      waiting_.push_back(std::move(next));
    } else if (!next.condition) {
      const Shared<StartedTask> task = std::move(next.task);
      task->Resume();
    }
  }
  waiting.clear();
  spare_ = std::move(waiting);
  RunReady();
}

void TaskLoop::RunEndOfFrame() {
  for (WakeUp& next : std::exchange(endOfFrame_, {})) {
    if (next.IsDue()) next.task->Resume();
  }
  RunReady();
}

void TaskLoop::FreeAll() {
  while (!doomed_.empty()) std::exchange(doomed_, {});  // freeing one object may doom others
}

void TaskLoop::WakeAt(std::vector<Timer>& timers, WakeUp task, double time, double now) {
  const bool isLater = time > now + kRoundingError;
  if (!isLater) return WakeNextFrame(std::move(task));  // also what is no number: it would block the heap
  timers.push_back({std::move(task), time, timerOrder_++});
  std::push_heap(timers.begin(), timers.end(), kLater);
}

void TaskLoop::RunTimers(std::vector<Timer>& timers, double now) {
  while (!timers.empty() && timers.front().time <= now + kRoundingError) {
    std::pop_heap(timers.begin(), timers.end(), kLater);
    // Taken out before resuming, which may add timers and move the storage.
    const Timer next = std::move(timers.back());
    timers.pop_back();
    if (next.IsDue()) next.task->Resume();
  }
}

void TaskLoop::RunReady() {
  while (nextReady_ < ready_.size()) {
    const WakeUp next = std::move(ready_[nextReady_++]);  // resuming may grow the queue
    if (next.IsDue()) next.task->Resume();
  }
  ready_.clear();
  nextReady_ = 0;
}

TaskScope::TaskScope(CoroutineRunner& runner) : runner_(runner.closed_ ? nullptr : &runner) {
  if (!runner_) return;
  next_ = runner.scopes_;
  if (next_) next_->previous_ = this;
  runner.scopes_ = this;
}

TaskScope::~TaskScope() {
  if (runner_) {
    (previous_ ? previous_->next_ : runner_->scopes_) = next_;
    if (next_) next_->previous_ = previous_;
    // What the frames destroyed below try to start in this scope comes back already stopped.
    runner_ = nullptr;
  }
  StopAll();
}

TaskHandle TaskScope::Start(Task<> task) {
  if (!runner_) return TaskHandle(StartedTask::AlreadyStopped());
  // The started task takes over the frame, so the argument's destructor must find nothing to
  // destroy.
  Shared started(new StartedTask(runner_->loop_, *this, *std::exchange(task.promise_, nullptr)));
  started->Resume();
  return TaskHandle(std::move(started));
}

void TaskScope::StopAll() {
  Tasks tasks;
  MoveTo(tasks);
  Stop(tasks);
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

void TaskScope::MoveTo(Tasks& tasks) {
  while (last_) {
    tasks.emplace_back(last_);
    Remove(*last_);
  }
}

/// The scopes may be gone when this returns: what a task held goes with it.
void TaskScope::Stop(const Tasks& tasks) {
  for (const Shared<StartedTask>& task : tasks) task->Stop();
}

CoroutineRunner::CoroutineRunner(TaskLoop& loop, TaskErrorHandler onError)
    : loop_(loop), onError_(std::make_shared<const TaskErrorHandler>(std::move(onError))), own_(*this) {}

CoroutineRunner::~CoroutineRunner() { Close(); }

void CoroutineRunner::StopAll() {
  TaskScope::Tasks tasks;
  for (TaskScope* scope = scopes_; scope; scope = scope->next_) scope->MoveTo(tasks);
  TaskScope::Stop(tasks);
}

void CoroutineRunner::Close() {
  // Set first, so that scopes made while tasks are being stopped stay without a runner.
  closed_ = true;
  TaskScope::Tasks tasks;
  for (TaskScope* scope = std::exchange(scopes_, nullptr); scope; scope = scope->next_) {
    scope->MoveTo(tasks);
    scope->runner_ = nullptr;
  }
  TaskScope::Stop(tasks);
}

TaskHandle CoroutineRunner::RunInParallel(std::vector<TaskHandle> tasks) {
  return tasks.empty() ? TaskHandle() : Start(CoAll(std::move(tasks)));
}

namespace detail {

void LoopWait::Begin(StartedTask& task) const {
  TaskLoop& loop = task.Loop();
  switch (reason_) {
    case For::NextFrame:
      return loop.WakeNextFrame(task.Wait());
    case For::EndOfFrame:
      return loop.WakeAtEndOfFrame(task.Wait());
    case For::GameTime:
      return loop.WakeAtTime(task.Wait(), loop.Clock().Time() + seconds_);
    case For::RealTime:
      return loop.WakeAtRealTime(task.Wait(), loop.Clock().RealTime() + seconds_);
  }
}

bool ConditionWaitBase::Begin(StartedTask& task) {
  // False lets the coroutine go on without suspending. If the test itself stopped the task, it
  // stays suspended and is ended as soon as control has left its frames.
  if (!task.IsStopping() && test_(*this)) return task.IsStopping();
  const auto test = [](void* context) {
    auto& self = *static_cast<ConditionWaitBase*>(context);
    try {
      return self.test_(self);
    } catch (...) {
      // The task is resumed as if the condition held, and the await throws the error there.
      self.error_ = std::current_exception();
      return true;
    }
  };
  task.Loop().WakeWhen(task.Wait(), test, this);
  return true;
}

}  // namespace detail

bool TaskHandle::End::Begin(StartedTask& waiter) const {
  const bool hasEnded = !task_ || task_->Outcome() != TaskOutcome::Running;
  if (hasEnded) return waiter.IsStopping();
  task_->WakeAtEnd(waiter.Wait());
  return true;
}

Task<> CoAll(std::vector<TaskHandle> tasks) {
  // Waiting in turn takes no longer than the slowest task, as all run already: with ends after 3
  // and 1 seconds, the second wait doesn't suspend.
  for (const TaskHandle& task : tasks) co_await task;
}

}  // namespace velkor
