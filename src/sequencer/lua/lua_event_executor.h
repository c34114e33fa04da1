#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"
#include "sequencer/playback/event_executor.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

class EventCounter;
class IReadyVerifier;
struct EventSequenceSignals;

/// How a handler runs, told by the end of its name: `EVENT_Spin`, `EVENT_Spin_Instant`, `EVENT_Spin_Sequential` and so
/// on.
enum class LuaEventType : uint8_t {
  NonExistent,
  Blocking,
  Instant,
  GroupedSequential,
  GroupedIterative,
  GroupedParallel
};
ENUM_NAMES(LuaEventType, NonExistent, Blocking, Instant, GroupedSequential, GroupedIterative, GroupedParallel)

/// "Spin" for "EVENT_Spin_Instant"; empty when the name is no handler's.
std::string_view EventOfLuaHandler(std::string_view name);

/// Plays events by calling the functions of the context's scripts, whatever the source. A handler's errors are logged,
/// and its waiters go on.
class LuaEventExecutor final : public IEventExecutor {
 public:
  INJECT(LuaEventExecutor(CoroutineRunner& runner, const LuaScripts& scripts, LuaActionSequencer& actions,
                          const LuaUtils& utils, EventCounter& counter, EventSequenceSignals& signals,
                          ICommonEventParamsFactory& factory, const IReadyVerifier* ready));

  /// `NonExistent` until the context is ready and has scripts.
  LuaEventType GetEventType(std::string_view event) const;

  TaskHandle DoEvent(EventName event, Params params, EventSequenceSource source) override;
  TaskHandle DoEvent(EventName event, EventSequenceSource source) override;
  TaskHandle DoEvents(EventName event, std::vector<Params> params, EventSequenceSource source) override;
  void DoEventInstantly(EventName event, Params params, EventSequenceSource source) override;
  void FastForwardEvent(EventName event) override;
  TaskHandle WaitForFinish(EventName event) override;
  bool HasEvent(EventName event, EventSequenceSource source) const override;
  bool IsInstant(EventName event, const Params& params, EventSequenceSource source) const override;

 private:
  struct Running {
    std::weak_ptr<LuaEventRunner> runner;  // its task owns it
    TaskHandle finish;                     // empty for an instant handler whose coroutines go on
  };

  bool HasLuaScripts() const;
  TaskHandle Run(std::string_view event, LuaEventType type, Params params);
  Task<> CoStep(std::shared_ptr<LuaEventRunner> runner, bool isAwaited);
  Task<> CoRunGroup(std::string event, LuaEventType type, std::vector<Params> params, double delaySeconds);

  CoroutineRunner& runner_;
  const LuaScripts& scripts_;
  LuaActionSequencer& actions_;
  const LuaUtils& utils_;
  EventCounter& counter_;
  EventSequenceSignals& signals_;
  ICommonEventParamsFactory& factory_;
  const IReadyVerifier* ready_;
  std::vector<Running> running_;
  TaskScope tasks_;
};

}  // namespace velkor::sequencer
