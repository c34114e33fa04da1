/*
 * Runs one event handler, and the functions it starts through `DontWait`, as Lua coroutines on a
 * timeline in milliseconds. `Start` resumes the handler for the first time; a coroutine that
 * yields is parked in `sleepers_` under its wake time, and `Step` takes it out when that time has
 * come. `Resume` sets `current_`, where `Sleep` leaves its duration, so `Sleep` may be called only
 * while a coroutine runs. Once a limit is exceeded, `isOverLimit_` stays set and `Resume` parks
 * nothing more.
 */
#include "sequencer/lua/lua_event_runner.h"

#include "base/async/task_loop.h"
#include "sequencer/lua/lua_action_sequencer.h"
#include "sequencer/lua/lua_values.h"

#include <fmt/format.h>
#include <lauxlib.h>

namespace velkor::sequencer {
namespace {

using Status = LuaState::Status;

constexpr double kToleranceMilliseconds = 1e-3;  // sums of frame times miss by less than this
// Bounds both how many coroutines may be asleep when `DontWait` adds another and how many resumes
// one `Step` makes.
constexpr size_t kMaxCoroutines = 200;
constexpr double kStepsPerCoroutine = 1000;

}  // namespace

void LuaEventRunner::Start(std::string_view function) {
  now_ = env_.time.Time() * 1000;
  Coroutine handler{env_.state.NewThread(), 1, !isInstant_};
  const LuaState::HostAccess access(env_.state);
  if (env_.state.PushGlobal(handler.thread.get(), function) != LUA_TFUNCTION) {
    Log().Log().Error("Null luaFunction: {} is not a function.", function);
    return;
  }
  PushEventParams(handler.thread.get(), params_);
  ResumeAndLog(std::move(handler));
}

void LuaEventRunner::Step() {
  if (sleepers_.empty()) return;
  // Fast-forward jumps to the end of the longest sleep and passes the others in their order.
  const double until = isFastForwarding_ ? sleepers_.rbegin()->first : env_.time.Time() * 1000;
  // Coroutines that sleep again join the same map during the loop. Normally a plain yield wakes at
  // `until` + 1, past the tolerance, and so waits for the next step. When fast-forwarding, short
  // sleeps can come round again before `until`, and the count ends such a loop.
  for (size_t count = 0; count < kMaxCoroutines && !sleepers_.empty(); ++count) {
    if (sleepers_.begin()->first > until + kToleranceMilliseconds) break;
    // Taken out first, because the resumed coroutine may add sleepers or clear them all.
    auto sleeper = sleepers_.extract(sleepers_.begin());
    now_ = isFastForwarding_ ? sleeper.key() : until;
    Trace(sleeper.mapped().thread.get(), "Waking after {} milliseconds", sleeper.mapped().sleepMilliseconds);
    ResumeAndLog(std::move(sleeper.mapped()));
  }
}

LuaState::Result LuaEventRunner::Resume(Coroutine coroutine) {
  Coroutine* outer = std::exchange(current_, &coroutine);
  coroutine.sleepMilliseconds = 1;  // a plain `coroutine.yield` waits for the next frame
  LuaState::Result result = env_.state.Resume(coroutine.thread, std::exchange(coroutine.argumentCount, 0), this);
  current_ = outer;

  // The flag outlasts the call: even when a script catches the error of a nested coroutine, the
  // outer ones end here as soon as they return or yield.
  isOverLimit_ |= result.status == Status::OverLimit;
  if (isOverLimit_) {
    sleepers_.clear();
    sideCoroutines_ = 0;
  } else if (result.status == Status::Yielded) {
    if (!coroutine.canSleep) return {Status::Failed, "attempt to yield from an instant handler"};
    const double wakeTime = now_ + coroutine.sleepMilliseconds;
    sleepers_.emplace(wakeTime, std::move(coroutine));
  } else if (coroutine.isSide) {
    // Counted down in the argument, which is evaluated even with the log off. Failed coroutines
    // come here as well as finished ones.
    Trace(coroutine.thread.get(), "Event coroutine complete: {} remaining", --sideCoroutines_);
  }
  return result;
}

void LuaEventRunner::ResumeAndLog(Coroutine coroutine) {
  const LuaState::Result result = Resume(std::move(coroutine));
  if (result.status == Status::Returned || result.status == Status::Yielded) return;
  Log().Log().Error("The Lua handler of '{}' failed: {}", info_.eventName, result.error);
  if (result.status == Status::OverLimit) lua_gc(env_.state.Main(), LUA_GCCOLLECT);
}

void LuaEventRunner::DoAction(std::string_view action, Json params) {
  env_.actions.DoAction(info_, action, std::move(params), isFastForwarding_);
}

void LuaEventRunner::FastForwardFromScript() {
  FastForward();
  env_.actions.FastForwardActions(info_.eventName);
}

const ViewLookup& LuaEventRunner::Views() const { return env_.actions.Views(); }

bool LuaEventRunner::Sleep(lua_State* caller, double milliseconds) {
  // A coroutine that the script created itself is not `current_`: its yield would go to the
  // script's own resume, not to the runner.
  const bool canSleep = current_->canSleep && current_->thread.get() == caller && lua_isyieldable(caller);
  if (milliseconds >= 1 && canSleep) {
    current_->sleepMilliseconds = milliseconds;
    Trace(caller, "Sleeping for {} milliseconds", milliseconds);
    return true;
  }
  env_.state.Charge(kStepsPerCoroutine);  // or a loop would flood the log
  if (milliseconds < 1) {
    Log().Log().Warn("milliseconds argument for Sleep action should be > than 0. Skipping sleep.");
  } else {
    Log().Log().Error(
        "Attempt to Sleep outside of Lua coroutine! If Sleep is being called from a EVENT_ function marked with "
        "_Instant, make the event blocking by removing _Instant from the event handler name. If Sleep is called from "
        "a Lua helper function outside the EVENT_ function, call the helper function with DontWait to run it inside a "
        "Lua coroutine");
  }
  return false;
}

void LuaEventRunner::DontWait(lua_State* caller, double delayMilliseconds) {
  const int count = lua_gettop(caller);
  env_.state.Charge(kStepsPerCoroutine + count);
  if (sleepers_.size() >= kMaxCoroutines) {
    isOverLimit_ = true;
    throw std::runtime_error("too many coroutines");
  }
  Coroutine coroutine{.thread = env_.state.NewThread(), .argumentCount = count, .isSide = true};
  lua_State* lua = coroutine.thread.get();
  if (!lua_checkstack(lua, count + LUA_MINSTACK)) throw std::runtime_error("not enough memory");
  lua_xmove(caller, lua, count);
  {
    const LuaState::HostAccess access(env_.state);
    // `DontWait(f, 5, 6)` moves three values, and the insert makes them `f, params, 5, 6`: again
    // three arguments, so the count needs no change. A lone `f` gets the adapter as its one
    // argument.
    count == 1 ? PushAdapter(lua) : PushEventParams(lua, params_);
    lua_insert(lua, 2);
  }
  Trace(lua, "Event coroutine started: {} remaining", ++sideCoroutines_);
  // A delayed function first runs in `Step`, where its errors are logged; one that runs at once
  // passes its error on to the caller.
  if (delayMilliseconds >= 1) {
    coroutine.sleepMilliseconds = delayMilliseconds;
    sleepers_.emplace(now_ + delayMilliseconds, std::move(coroutine));
    return;
  }
  const LuaState::Result result = Resume(std::move(coroutine));
  if (result.status == Status::Failed || result.status == Status::OverLimit) throw std::runtime_error(result.error);
}

void LuaEventRunner::Trace(const lua_State* coroutine, const char* text, double value) const {
  if (!env_.utils.IsLogEnabled()) return;
  env_.utils.ColorizedLog({"LuaRunnerAdapter", info_.eventName, {}, coroutine}, fmt::format(fmt::runtime(text), value));
}

void LuaEventRunner::PushAdapter(lua_State* lua) const {
  PushLuaValue(lua, Json::Object({{"EventName", info_.eventName}, {"IsBlocking", !isInstant_}}));
  PushEventParams(lua, params_);
  lua_setfield(lua, -2, "EventParams");
  SetLuaType(lua, kAdapterType);
}

}  // namespace velkor::sequencer
