/*
 * Runs single sequence actions for scripts and reports the start and the finish of each through
 * the signals. Instant and skipped actions end within `DoAction`. The others are kept in
 * `running_` while a coroutine plays them, and `FastForwardActions` can start a second coroutine
 * that cuts the first one short. Both coroutines end in `Finish`, which lets only the first of
 * them report.
 */
#include "sequencer/lua/lua_action_sequencer.h"

#include "framework/context.h"
#include "sequencer/lua/lua_utils.h"
#include "sequencer/playback/action_map.h"

#include <map>

namespace velkor::sequencer {
namespace {

constexpr size_t kMaxRunningActions = 2000;

}  // namespace

// Shared by `running_` and the coroutines, so it stays alive for a coroutine that is still at work
// after `Finish` has taken it off the list.
struct LuaActionSequencer::Execution {
  EventSequenceInstanceInfo event;
  EventSequenceItemInstanceInfo item;
  std::unique_ptr<SequenceAction> action;
  TaskHandle task = {};
  bool isFastForwarded = false;
};

LuaActionSequencer::LuaActionSequencer(CoroutineRunner& runner, Uses<> services, const EventSequencerActionMap& actions,
                                       const ViewLookup& views, EventSequenceSignals& signals, const LuaUtils& utils,
                                       ContextDestroyedSignal& destroyed)
    : services_(services),
      actions_(actions),
      views_(views),
      signals_(signals),
      utils_(utils),
      destroyed_(destroyed.AddListener([this] { isClosed_ = true; })),
      tasks_(runner) {}

void LuaActionSequencer::DoAction(const EventSequenceInstanceInfo& event, std::string_view actionName, Json values,
                                  bool fastForward) {
  if (isClosed_) throw std::runtime_error("the context has closed");
  // Only actions that take time fill the list, but a full list turns instant ones away too.
  if (running_.size() >= kMaxRunningActions) throw std::runtime_error("too many actions are running");
  const ActionParams params(std::move(values), views_);
  std::unique_ptr<SequenceAction> action = actions_.Get(actionName, params, services_);
  const bool isInstant = action->IsInstant();
  // An action that takes time can still end at once, if the caller is fast-forwarding and the
  // action allows it.
  const bool isSkipped = !isInstant && fastForward && action->CanFastForwardInstant();
  // The item refers to the name in the set, whose elements never move. The caller's text may be
  // gone before the action ends.
  const EventSequenceItemInstanceInfo item{*actionNames_.emplace(actionName).first, ++actionCount_};
  utils_.ColorizedLog({"LuaActionSequencer", event.eventName, actionName}, "START");
  signals_.startedAction.Dispatch(event, item, &params);

  if (!isInstant && !isSkipped) {
    const auto execution = std::make_shared<Execution>(event, item, std::move(action), TaskHandle(), fastForward);
    // Listed before the start, because the coroutine may end at once and `Finish` must find the
    // entry.
    running_.push_back(execution);
    const TaskHandle task = tasks_.Start(CoExecute(execution, fastForward));
    // The task stays empty if the action is already over, and `FastForwardActions` passes over
    // entries without one.
    if (task.IsRunning()) execution->task = task;
    return;
  }
  try {
    isInstant ? action->ExecuteInstant() : action->FastForwardInstant();
  } catch (const std::exception&) {
    // A failed action is reported as finished too, so that each start has its end, and then the
    // script gets the error.
    signals_.finishedAction.Dispatch(event, item);
    throw;
  }
  utils_.ColorizedLog({"LuaActionSequencer", event.eventName, actionName}, "COMPLETE");
  signals_.finishedAction.Dispatch(event, item);
}

Task<> LuaActionSequencer::CoExecute(SharedExecution execution, bool fastForward) {
  try {
    if (fastForward) {
      co_await execution->action->CoFastForward();
    } else {
      co_await execution->action->CoExecute();
    }
  } catch (const std::exception&) {
    LogFailure(*execution);
  }
  Finish(execution);
}

void LuaActionSequencer::FastForwardActions(std::string_view eventName) {
  std::multimap<int, SharedExecution> executions;  // in the order in which they would have ended
  for (const SharedExecution& execution : running_) {
    if (execution->event.eventName != eventName || !execution->task) continue;
    // Each action is interrupted once at most. Those that began in fast forward carry the flag
    // from the start.
    if (std::exchange(execution->isFastForwarded, true)) continue;
    executions.emplace(execution->action->GetDurationRemainingMS(), execution);
  }
  // Started only after the loop over `running_`, since an interruption may finish at once and
  // erase from that list. Remaining times of 300, 0 and 100 ms are handled as 0, 100, 300.
  for (const auto& [remaining, execution] : executions) tasks_.Start(CoInterrupt(execution));
}

Task<> LuaActionSequencer::CoInterrupt(SharedExecution execution) {
  try {
    co_await execution->action->CoInterrupt(execution->task);
  } catch (const std::exception&) {
    LogFailure(*execution);
  }
  // Ends the normal run if the interruption has left it going, also after a failure.
  execution->task.Stop();
  Finish(execution);
}

void LuaActionSequencer::Finish(const SharedExecution& execution) {
  // Nothing is erased if the other coroutine was here first, so the finish is reported once.
  if (std::erase(running_, execution) == 0) return;
  utils_.ColorizedLog({"LuaActionSequencer", execution->event.eventName, execution->item.itemName}, "COMPLETE");
  signals_.finishedAction.Dispatch(execution->event, execution->item);
}

void LuaActionSequencer::LogFailure(const Execution& execution) const {
  // Has to be called from within a catch block, as it reads the exception being handled.
  utils_.Log().Error(std::current_exception(), "The action {} of the Lua event '{}' failed.", execution.item.itemName,
                     execution.event.eventName);
}

}  // namespace velkor::sequencer
