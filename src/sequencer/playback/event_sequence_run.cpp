/*
 * Plays one sequence in either of two ways. Normally items wait on the stack ready_, Proceed
 * begins them, those that take time live on in executions_ with a coroutine each, and Follow puts
 * what comes next on the stack. After a fast-forward the rest moves to pending_ and is applied in
 * the order of computed times, without waiting for these to pass. Finished and idle are separate
 * states: Finish resumes the waiting task once, while actions may go on until the run is idle.
 */
#include "sequencer/playback/event_sequence_run.h"

#include "base/async/answer.h"
#include "base/random.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::sequencer {

namespace {

// More than any sequence needs: a cycle of items would never end.
constexpr int kLongestChain = 1000;  // without delay
// Bounds three counts separately: items taken in one call of Proceed, executions alive at the same
// time, and items added to a fast-forward over the whole run.
constexpr size_t kMostItemsAtOnce = 2000;

constexpr const char* kEndless = "Items follow one another without end.";

std::exception_ptr ErrorOf(std::string text) { return std::make_exception_ptr(std::runtime_error(std::move(text))); }

}  // namespace

EventSequenceRun::EventSequenceRun(const RunDependencies& services, std::shared_ptr<const EventSequence> sequence,
                                   std::shared_ptr<EventParams> params, EventSequenceInstanceInfo info)
    : services_(services),
      sequence_(std::move(sequence)),
      params_(std::move(params)),
      info_(std::move(info)),
      tasks_(services.runner) {}

void EventSequenceRun::Play() {
  ready_.push_back({sequence_->rootItem});
  Proceed();
}

void EventSequenceRun::Proceed() {
  if (isProceeding_) return;  // the outer call also handles the new items
  isProceeding_ = true;
  for (size_t count = 0; !ready_.empty(); ++count) {
    const Ready next = ready_.back();
    ready_.pop_back();
    if (next.chain < kLongestChain && count < kMostItemsAtOnce && executions_.size() < kMostItemsAtOnce) {
      // Followers pushed during BeginItem inherit this length. It goes back to 0 after the loop,
      // so what follows from a task that ends later starts a new chain, and a cycle with delays
      // isn't cut off by it.
      chain_ = next.chain + 1;
      BeginItem(next.itemId);
      continue;
    }
    services_.actions.LogException({info_.eventName, next.itemId, nullptr}, ErrorOf(kEndless));
    if (next.chain >= kLongestChain) continue;  // other branches may end
    isEndless_ = true;
    ready_.clear();
  }
  chain_ = 0;
  isProceeding_ = false;
  // A FastForward called from within the loop could not start while isProceeding_ was set; what it
  // gathered starts here.
  if (!pending_.empty()) StartFastForward();
  if (IsIdle()) Finish();
  CheckIdle();
}

void EventSequenceRun::CheckIdle() {
  // Emptied before the call, so that it is called once at most.
  if (IsIdle() && whenIdle_) std::exchange(whenIdle_, nullptr)();
}

void EventSequenceRun::BeginItem(std::string_view itemId) {
  const EventSequenceItem* item = FindItem(itemId);
  if (!item) return;
  Execution execution{.item = {info_.eventName, itemId, item}};
  if (!services_.actions.Passes(execution.item, *params_)) return;
  // A delay of 0 or less counts as none. An item done at once is followed up here and needs no
  // entry in executions_.
  if (item->delayMS <= 0 && BeginAction(execution)) return Follow(execution.item);

  Execution& kept = *executions_.emplace_back(std::make_unique<Execution>(std::move(execution)));
  const TaskHandle task = tasks_.Start(CoPlay(kept));
  // The coroutine may end within Start, and End then frees kept, so it may be touched only while
  // the task is running.
  if (task.IsRunning()) kept.task = task;
}

/// Whether it was done at once.
bool EventSequenceRun::BeginAction(Execution& execution) {
  execution.info = {execution.item.id, ++itemCount_};
  const std::optional<ActionParams> params = services_.actions.Evaluate(execution.item, *params_);
  execution.action = services_.actions.Make(execution.item, params);
  services_.signals.startedAction.Dispatch(info_, execution.info, params ? &*params : nullptr);
  SequenceAction* action = execution.action.get();
  const bool isDone = services_.actions.Try(execution.item, true, [action] {
    if (action && !action->IsInstant()) return false;
    if (action) action->ExecuteInstant();
    return true;
  });
  // For an interrupted execution FastForward has sent this signal itself.
  if (isDone && !execution.isInterrupted) services_.signals.finishedAction.Dispatch(info_, execution.info);
  return isDone;
}

Task<> EventSequenceRun::CoPlay(Execution& execution) {
  bool isDone = false;
  if (const int delay = execution.item.item->delayMS; delay > 0) {
    // In milliseconds of the runner's clock, so that FastForward can tell what is left: begun at
    // 12 s with a delay of 200 this is 12200, and a fast-forward at 12.05 s leaves 150.
    execution.delayEnds = services_.runner.Time() * 1000 + delay;
    co_await Seconds(delay / 1000.0);
    isDone = BeginAction(execution);
    if (execution.isInterrupted) co_return;  // by its own action
  }
  if (!isDone) {
    try {
      co_await execution.action->CoExecute();
    } catch (...) {
      // A failed action counts as ended, so its followers still play.
      services_.actions.LogException(execution.item, std::current_exception());
    }
    // The execution belongs to the fast-forward now, which adds the followers; End would add them
    // a second time.
    if (execution.isInterrupted) co_return;
    services_.signals.finishedAction.Dispatch(info_, execution.info);
  }
  End(execution);
}

void EventSequenceRun::End(Execution& execution) {
  const PlayedItem item = execution.item;
  std::erase_if(executions_, [&execution](const auto& other) { return other.get() == &execution; });
  Follow(item);
  Proceed();
}

/// After the item's action.
void EventSequenceRun::Follow(const PlayedItem& item) {
  if (!sequence_->doneFlagList.empty() && !hasFinished_) CheckDoneFlags(item.id);
  if (isEndless_) return;
  const std::vector<std::string_view> next = DrawNextItems(*item.item);
  if (isFastForwarded_) {
    AddPending(next, 0, {item.id});
  } else {
    // Pushed in reverse because the last is taken first: with next items b and c, b and what
    // follows from it without taking time are begun before c.
    for (size_t i = next.size(); i-- > 0;) ready_.push_back({next[i], chain_});
  }
}

void EventSequenceRun::CheckDoneFlags(std::string_view itemId) {
  itemsDone_.push_back(itemId);
  const auto isDone = [this](const std::string& id) { return std::ranges::find(itemsDone_, id) != itemsDone_.end(); };
  // With the sets {a, b} and {c}, the end of c alone finishes the run, while a has to wait for b.
  // An empty set is fulfilled by the first item that ends.
  const auto hasAll = [&isDone](const std::set<std::string>& flag) { return std::ranges::all_of(flag, isDone); };
  if (std::ranges::any_of(sequence_->doneFlagList, hasAll)) Finish();
}

void EventSequenceRun::Finish() {
  if (std::exchange(hasFinished_, true)) return;
  services_.signals.finishedEventSequence.Dispatch(info_);
  if (whenFinished_) whenFinished_();
}

Task<> EventSequenceRun::CoWaitForFinish() {
  Answer<> finished;
  whenFinished_ = finished.Giver();
  if (!hasFinished_) co_await finished;
}

const EventSequenceItem* EventSequenceRun::FindItem(std::string_view itemId) const {
  const EventSequenceItem* item = sequence_->items.Find(itemId);
  if (!item) {
    services_.actions.LogException({info_.eventName, itemId, nullptr},
                                   ErrorOf(fmt::format("Could not find item with Item Id '{}'.", itemId)));
  }
  return item;
}

std::vector<std::string_view> EventSequenceRun::DrawNextItems(const EventSequenceItem& item) const {
  std::vector<std::string_view> next(item.nextItems.begin(), item.nextItems.end());
  for (const std::vector<RandomNextItemConfig>& group : item.randomNextItems) {
    float rest = 0;
    for (const RandomNextItemConfig& candidate : group) rest += candidate.weight;
    // Weights 1 and 3 give a draw between 0 and 4: at 2.5 the first leaves 1.5 and the second
    // -1.5, so the second is taken. If rounding leaves something above 0 at the end, the last one
    // is taken.
    rest = services_.random.Between(0.f, rest);
    const auto drawn = std::ranges::find_if(
        group, [&rest](const RandomNextItemConfig& candidate) { return (rest -= candidate.weight) <= 0; });
    if (!group.empty()) next.push_back((drawn == group.end() ? group.back() : *drawn).itemId);
  }
  return next;
}

void EventSequenceRun::PlayInstantly() {
  isFastForwarded_ = true;
  AddPending({sequence_->rootItem}, 0, {});
  StartFastForward();
}

void EventSequenceRun::FastForward() {
  isFastForwarded_ = true;
  // Each is inserted at the front, so going from the bottom of the stack to its top puts the item
  // that was next before the others.
  for (const Ready& next : std::exchange(ready_, {})) AddPending({next.itemId}, 0, {});
  const double now = services_.runner.Time() * 1000;
  for (std::unique_ptr<Execution>& execution : std::exchange(executions_, {})) {
    const PlayedItem item = execution->item;
    execution->isInterrupted = true;
    // Still in its delay: it goes back as an item not yet begun, with the rest of the delay as its
    // time, and Passes is asked again when its turn comes.
    if (!execution->action) {
      execution->task.Stop();
      pending_.push_back({execution->delayEnds - now, item, nullptr, {}});
      continue;
    }
    services_.signals.finishedAction.Dispatch(info_, execution->info);
    const int remaining = services_.actions.Try(item, 0, [&] { return execution->action->GetDurationRemainingMS(); });
    pending_.push_back({static_cast<double>(remaining), item, std::move(execution), {}});
  }
  StartFastForward();
}

/// The new items come before others of the same time.
void EventSequenceRun::AddPending(const std::vector<std::string_view>& itemIds, double startTime,
                                  const std::vector<std::string_view>& before) {
  std::vector<Pending> added;
  for (const std::string_view itemId : itemIds) {
    if (std::ranges::find(before, itemId) != before.end()) continue;  // a cycle ends after one round
    const EventSequenceItem* item = FindItem(itemId);
    if (!item) continue;
    const PlayedItem played{info_.eventName, itemId, item};
    if (skippedItems_ > kMostItemsAtOnce) break;
    // Logged once, for the item that crosses the limit; later ones already leave the loop above.
    if (++skippedItems_ > kMostItemsAtOnce) services_.actions.LogException(played, ErrorOf(kEndless));
    added.push_back({startTime + std::max(item->delayMS, 0), played, nullptr, before});
  }
  pending_.insert(pending_.begin(), std::move_iterator(added.begin()), std::move_iterator(added.end()));
}

void EventSequenceRun::StartFastForward() {
  if (isFastForwarding_ || isProceeding_) return;
  isFastForwarding_ = true;
  // Started before Finish, so what can be applied without waiting is done before the waiting task
  // is resumed.
  tasks_.Start(CoFastForward());
  Finish();
}

Task<> EventSequenceRun::CoFastForward() {
  while (!pending_.empty()) {
    // An item that takes time comes up twice, at its beginning and at its end. With a from 0 to
    // 500 and b at 200 taking no time, a is planned and put back at 500, b is applied, then a.
    const auto next = std::ranges::min_element(pending_, {}, &Pending::time);
    Pending pending = std::move(*next);
    pending_.erase(next);
    if (!pending.execution) {
      if (!services_.actions.Passes(pending.item, *params_)) continue;
      if (Plan(pending)) {
        pending_.push_back(std::move(pending));
        continue;
      }
    }
    const SequenceAction* action = pending.execution->action.get();
    if (action && action->BlocksFastForward()) {
      co_await CoComplete(std::move(pending.execution));
    } else if (action) {
      tasks_.Start(CoCompleteDetached(std::move(pending.execution)));
    }
    pending.before.push_back(pending.item.id);
    AddPending(DrawNextItems(*pending.item.item), pending.time, pending.before);
  }
  isFastForwarding_ = false;
  CheckIdle();
}

/// Creates the item's action at the moment when it would begin, and moves the item to the moment when it would end.
/// False when it takes no time.
bool EventSequenceRun::Plan(Pending& pending) {
  pending.execution = std::make_unique<Execution>(pending.item);
  pending.execution->action = services_.actions.Make(pending.item, services_.actions.Evaluate(pending.item, *params_));
  const SequenceAction* action = pending.execution->action.get();
  const double duration = action ? services_.actions.DurationOf(pending.item, *action, *params_) : 0;
  pending.time += duration;
  return duration > 0;
}

Task<> EventSequenceRun::CoComplete(std::unique_ptr<Execution> execution) {
  SequenceAction& action = *execution->action;
  try {
    if (execution->isInterrupted) {
      co_await action.CoInterrupt(execution->task);
    } else if (action.CanFastForwardInstant()) {
      action.FastForwardInstant();
    } else {
      co_await action.CoFastForward();
    }
  } catch (...) {
    services_.actions.LogException(execution->item, std::current_exception());
  }
  // Stopped only after the action has completed, since CoInterrupt is given this task and may
  // still need it.
  execution->task.Stop();
  // A FastForward called by the action itself can lead here while BeginAction and CoPlay are still
  // using the execution, so it must not be freed at once.
  services_.runner.Loop().FreeLater(std::move(execution));
}

Task<> EventSequenceRun::CoCompleteDetached(std::unique_ptr<Execution> execution) {
  // Keeps IsIdle false until the action has ended, even if pending_ is empty long before.
  ++detached_;
  co_await CoComplete(std::move(execution));
  --detached_;
  CheckIdle();
}

}  // namespace velkor::sequencer
