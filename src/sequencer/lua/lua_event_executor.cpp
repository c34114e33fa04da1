/*
 * Plays sequencer events through global Lua handlers, whose name suffix decides how they run.
 * `GetEventType` finds the handler, and `Run` counts the event, signals its start and hands it to
 * a runner. If coroutines are left after the start, `CoStep` drives them once per frame. Grouped
 * events go through `CoRunGroup`, which calls `Run` for each set of parameters. `running_`
 * remembers the runs with open coroutines, so that they can be fast-forwarded or waited for.
 */
#include "sequencer/lua/lua_event_executor.h"

#include "sequencer/lua/lua_action_sequencer.h"
#include "sequencer/lua/lua_event_runner.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_sequence_executor.h"
#include "sequencer/playback/event_sequencer.h"

#include <fmt/format.h>
#include <lauxlib.h>

#include <cmath>

namespace velkor::sequencer {
namespace {

using enum LuaEventType;

constexpr std::string_view kPrefix = "EVENT_", kDelaySuffix = "_ItertativeDelayMS";  // scripts spell it so
// Indexed by `LuaEventType`, so the order must follow the enumerators. The two empty ones stand
// for no handler and for a blocking one, which has no suffix.
constexpr std::string_view kSuffixes[] = {"", "", "_Instant", "_Sequential", "_Iterative", "_Parallel"};

// The event "Win" of the type `GroupedParallel` gives "EVENT_Win_Parallel".
std::string HandlerName(std::string_view event, LuaEventType type) {
  return std::string(kPrefix).append(event).append(kSuffixes[static_cast<size_t>(type)]);
}

std::optional<double> ReadGlobalNumber(LuaState& state, std::string_view name) {
  state.PushGlobal(state.Main(), name);
  int isNumber = 0;
  // Lua also converts a string that holds a number, so "250" is accepted.
  const double number = lua_tonumberx(state.Main(), -1, &isNumber);
  lua_pop(state.Main(), 1);
  return isNumber && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

}  // namespace

// Undoes `HandlerName`: "EVENT_Win_Parallel" gives "Win", and a name without the prefix gives an
// empty view. The result points into the caller's text.
std::string_view EventOfLuaHandler(std::string_view name) {
  if (!name.starts_with(kPrefix)) return {};
  name.remove_prefix(kPrefix.size());
  // The global that holds a group's delay belongs to the event as well.
  if (name.ends_with(kDelaySuffix)) return name.substr(0, name.size() - kDelaySuffix.size());
  for (const std::string_view suffix : kSuffixes) {
    // Every name ends with the empty suffix, so without this test the loop would stop at the first
    // one.
    if (!suffix.empty() && name.ends_with(suffix)) return name.substr(0, name.size() - suffix.size());
  }
  return name;
}

LuaEventExecutor::LuaEventExecutor(CoroutineRunner& runner, const LuaScripts& scripts, LuaActionSequencer& actions,
                                   const LuaUtils& utils, EventCounter& counter, EventSequenceSignals& signals,
                                   ICommonEventParamsFactory& factory, const IReadyVerifier* ready)
    : runner_(runner),
      scripts_(scripts),
      actions_(actions),
      utils_(utils),
      counter_(counter),
      signals_(signals),
      factory_(factory),
      ready_(ready),
      tasks_(runner) {}

// Without a verifier the scripts count as ready as soon as there is a Lua state.
bool LuaEventExecutor::HasLuaScripts() const { return scripts_.State() && (!ready_ || ready_->IsReady()); }

LuaEventType LuaEventExecutor::GetEventType(std::string_view event) const {
  if (!HasLuaScripts()) return NonExistent;
  LuaState& state = *scripts_.State();
  // The first match wins, so a handler without a suffix hides the others of the same event.
  for (const LuaEventType type : {Blocking, Instant, GroupedSequential, GroupedIterative, GroupedParallel}) {
    // Any global that isn't nil counts, not just a function.
    const bool exists = state.PushGlobal(state.Main(), HandlerName(event, type)) != LUA_TNIL;
    lua_pop(state.Main(), 1);
    if (exists) return type;
  }
  return NonExistent;
}

bool LuaEventExecutor::HasEvent(EventName event, EventSequenceSource) const {
  return GetEventType(event) != NonExistent;
}

bool LuaEventExecutor::IsInstant(EventName event, const Params&, EventSequenceSource) const {
  // Without scripts there is nothing to wait for. With them, an event that has no handler is not
  // instant.
  return !HasLuaScripts() || GetEventType(event) == Instant;
}

TaskHandle LuaEventExecutor::DoEvent(EventName event, EventSequenceSource source) {
  // Parameters are made only for an event that has a handler.
  return HasEvent(event, source) ? DoEvent(event, factory_.CreateEventParams(), source) : TaskHandle();
}

TaskHandle LuaEventExecutor::DoEvent(EventName event, Params params, EventSequenceSource) {
  const LuaEventType type = GetEventType(event);
  if (type == NonExistent) return {};
  utils_.ColorizedLog({"LuaEventExecutor", event},
                      fmt::format("<color=white>{} Lua Event Handler</color>", EnumName(type)));
  return Run(event, type, std::move(params));
}

TaskHandle LuaEventExecutor::Run(std::string_view event, LuaEventType type, Params params) {
  if (!params) throw std::invalid_argument("Null Event Params");
  utils_.ColorizedLog({"LuaEventSequencer", event}, "START");
  params->eventCount = counter_.IncrementCount(event);
  // Keeps the first of the two counts, so the signals carry 1, 3, 5 while the scripts see 2, 4, 6.
  const EventSequenceInstanceInfo info{std::string(event), params->eventCount};
  signals_.startedEventSequence.Dispatch(info, *params);
  params->eventCount = counter_.IncrementCount(event);  // scripts see 2, 4, 6 and so on

  const bool isInstant = type == Instant;
  const auto runner = std::make_shared<LuaEventRunner>(
      LuaEventRunner::Environment{*scripts_.State(), runner_, actions_, utils_}, info, std::move(params), isInstant);
  runner->Start(HandlerName(event, type));

  if (!runner->AllCoroutinesComplete()) {
    // Entries don't keep their runner alive. Dropping the expired ones here stops the list from
    // growing with each run.
    std::erase_if(running_, [](const Running& other) { return other.runner.expired(); });
    const TaskHandle task = tasks_.Start(CoStep(runner, !isInstant));
    // An instant run gets no finish task, so `WaitForFinish` passes over it, but
    // `FastForwardEvent` still finds it.
    running_.push_back({runner, isInstant ? TaskHandle() : task});
    // An instant event goes on to report its finish now, while its coroutines continue in later
    // frames.
    if (!isInstant) return task;
  }
  if (type == Blocking && utils_.IsLogEnabled()) {
    utils_.ColorizedLog({"LuaEventSequencer", event},
                        fmt::format("COMPLETE: No task was needed for the Blocking event handler {0}. Consider making "
                                    "{0} instant by adding _Instant to the Lua event handler name.",
                                    event),
                        true);
  } else {
    utils_.ColorizedLog({"LuaEventSequencer", event}, "COMPLETE");
  }
  signals_.finishedEventSequence.Dispatch(info);
  return {};
}

Task<> LuaEventExecutor::CoStep(std::shared_ptr<LuaEventRunner> runner, bool isAwaited) {
  while (!runner->AllCoroutinesComplete()) {
    // The wait comes first because `Start` has already run the handler in this frame.
    co_await NextFrame();
    runner->Step();
  }
  // The finish of an instant event was reported by `Run`, and a second report would be one too
  // many.
  if (!isAwaited) co_return;
  utils_.ColorizedLog({"LuaEventSequencer", runner->Info().eventName}, "EVENT COMPLETE");
  signals_.finishedEventSequence.Dispatch(runner->Info());
}

TaskHandle LuaEventExecutor::DoEvents(EventName event, std::vector<Params> params, EventSequenceSource) {
  // A copy, because the group's coroutine can outlast the caller's text.
  std::string name(event);
  const LuaEventType type = GetEventType(name);
  if (type == NonExistent) return {};
  if (type == Blocking || type == Instant) {
    utils_.Log().Error(
        "Attempt to execute grouped events on non-grouped event[{}] of type[{}]. Grouped events must end with "
        "_Sequential, _Iterative, or _Parallel",
        name, EnumName(type));
    return {};
  }
  const std::string delayName = fmt::format("{}{}{}", kPrefix, name, kDelaySuffix);
  const std::optional<double> delay = ReadGlobalNumber(*scripts_.State(), delayName);
  // Only iterative groups need the delay. The other kinds run without it.
  if (type == GroupedIterative && !delay) {
    utils_.Log().Error(
        "Iterative grouped event[{}] must have an associated global variable in the Lua script called {} set to the "
        "desired delay in milliseconds between event iterations",
        name, delayName);
    return {};
  }
  const TaskHandle task =
      tasks_.Start(CoRunGroup(std::move(name), type, std::move(params), std::rint(delay.value_or(0)) / 1000));
  return task.IsRunning() ? task : TaskHandle();
}

// Parallel runs all start together and are awaited at the end, and sequential ones are awaited one
// by one. Three iterative runs with a delay of 0.25 s start at about 0, 0.25 and 0.5 s. Only the
// last of these is awaited, so the group can end while an earlier run is still going.
Task<> LuaEventExecutor::CoRunGroup(std::string event, LuaEventType type, std::vector<Params> params,
                                    double delaySeconds) {
  std::vector<TaskHandle> parallel;
  for (size_t i = 0; i < params.size(); ++i) {
    const TaskHandle run = Run(event, type, params[i]);
    if (type == GroupedParallel) {
      parallel.push_back(run);
    } else if (type == GroupedSequential || i + 1 == params.size()) {
      co_await run;
    } else {
      // The time scale is read anew for each pause: at a scale of 2, a delay of 0.25 is passed on
      // as 0.5.
      co_await Seconds(delaySeconds * runner_.Loop().Clock().TimeScale());
    }
  }
  // Empty for the other kinds, which have done their waiting in the loop.
  co_await CoAll(std::move(parallel));
}

void LuaEventExecutor::DoEventInstantly(EventName event, Params params, EventSequenceSource source) {
  // The event has to start first, since fast-forwarding reaches only what is already running.
  DoEvent(event, std::move(params), source);
  FastForwardEvent(event);
}

void LuaEventExecutor::FastForwardEvent(EventName event) {
  const std::string_view name = event;
  for (Running& running : running_) {
    const auto runner = running.runner.lock();
    if (!runner || runner->Info().eventName != name) continue;
    runner->FastForward();
    running.finish = {};  // `WaitForFinish` no longer waits for it
  }
  // Called even if no runner matched, because actions can outlast the handler that started them.
  actions_.FastForwardActions(name);
}

// Covers the runs that are open now. One that starts later is not waited for.
TaskHandle LuaEventExecutor::WaitForFinish(EventName event) {
  std::vector<TaskHandle> tasks;
  for (const Running& running : running_) {
    const auto runner = running.runner.lock();
    if (runner && running.finish && runner->Info().eventName == std::string_view(event))
      tasks.push_back(running.finish);
  }
  return runner_.RunInParallel(std::move(tasks));
}

}  // namespace velkor::sequencer
