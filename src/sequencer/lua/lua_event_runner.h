#pragma once

#include "base/json/json.h"
#include "sequencer/forward.h"
#include "sequencer/lua/lua_state.h"
#include "sequencer/lua/lua_utils.h"
#include "sequencer/playback/event_sequence_signals.h"

#include <map>
#include <memory>
#include <string_view>
#include <utility>

namespace velkor::sequencer {

/// One call of an event handler, with the coroutines that it starts through `DontWait`. An error ends the coroutine in
/// which it happens; exceeding a limit ends all of them.
class LuaEventRunner {
 public:
  /// The metatable of what `DontWait` passes to a function without arguments.
  static constexpr const char* kAdapterType = "LuaRunnerAdapter";

  struct Environment {
    LuaState& state;
    const CoroutineRunner& time;
    LuaActionSequencer& actions;
    const LuaUtils& utils;
  };

  LuaEventRunner(Environment environment, EventSequenceInstanceInfo info, std::shared_ptr<EventParams> params,
                 bool isInstant)
      : env_(environment), info_(std::move(info)), params_(std::move(params)), isInstant_(isInstant) {}

  /// Runs the global function until it sleeps or ends.
  void Start(std::string_view function);
  /// Once a frame: resumes the coroutines whose time has come.
  void Step();
  /// From now on every sleep ends at the next step, and actions skip to their end.
  void FastForward() { isFastForwarding_ = true; }
  bool AllCoroutinesComplete() const { return sleepers_.empty(); }
  const EventSequenceInstanceInfo& Info() const { return info_; }

  // For the script's calls.

  void DoAction(std::string_view action, Json params);
  /// Whether the caller is to yield.
  bool Sleep(lua_State* caller, double milliseconds);
  /// Takes the function and its arguments from the caller's stack.
  void DontWait(lua_State* caller, double delayMilliseconds);
  /// Also for the actions that the event has running.
  void FastForwardFromScript();
  /// Whether a function of `DontWait` hasn't ended yet, the caller included.
  bool HasSideCoroutines() const { return sideCoroutines_ > 0; }
  const ViewLookup& Views() const;
  const LuaUtils& Log() const { return env_.utils; }

 private:
  struct Coroutine {
    LuaState::Thread thread;
    int argumentCount = 0;  // on its stack, until it starts
    bool canSleep = true;
    bool isSide = false;  // started by `DontWait`
    double sleepMilliseconds = 0;
  };

  LuaState::Result Resume(Coroutine coroutine);
  void ResumeAndLog(Coroutine coroutine);
  /// One line of the debug trace. `text` has a place for the value.
  void Trace(const lua_State* coroutine, const char* text, double value) const;
  void PushAdapter(lua_State* lua) const;

  const Environment env_;
  const EventSequenceInstanceInfo info_;
  const std::shared_ptr<EventParams> params_;
  const bool isInstant_;
  bool isFastForwarding_ = false, isOverLimit_ = false;
  int sideCoroutines_ = 0;                     // that haven't ended
  double now_ = 0;                             // in milliseconds; ahead of the game time when fast-forwarding
  Coroutine* current_ = nullptr;               // the innermost one that runs
  std::multimap<double, Coroutine> sleepers_;  // by the time at which they wake
};

}  // namespace velkor::sequencer
