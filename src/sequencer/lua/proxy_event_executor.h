#pragma once

#include "framework/app_config.h"
#include "framework/source.h"
#include "sequencer/forward.h"
#include "sequencer/lua/lua_event_executor.h"
#include "sequencer/playback/event_sequence_executor.h"

#include <string>
#include <vector>

namespace velkor::sequencer {

struct ZinthSettings {
  EventExecutorType eventExecutorType;
};

/// Hands each event to the sequences or to the scripts, whichever has it. The settings decide where both do.
class ProxyEventExecutor final : public IEventExecutor {
 public:
  INJECT(ProxyEventExecutor(CoroutineRunner& runner, EventSequenceExecutor& json, LuaEventExecutor& lua,
                            const ZinthSettings& settings, const ISource<EventAction>* opening))
      : runner_(runner), json_(json), lua_(lua), type_(settings.eventExecutorType), opening_(opening) {}

  TaskHandle DoEvent(EventName event, Params params, EventSequenceSource source) override;
  TaskHandle DoEvent(EventName event, EventSequenceSource source) override;
  TaskHandle DoEvents(EventName event, std::vector<Params> params, EventSequenceSource source) override;
  void DoEventInstantly(EventName event, Params params, EventSequenceSource source) override;
  void FastForwardEvent(EventName event) override;
  TaskHandle WaitForFinish(EventName event) override;
  bool HasEvent(EventName event, EventSequenceSource source) const override;
  bool IsInstant(EventName event, const Params& params, EventSequenceSource source) const override;

 private:
  /// Null, and logged, when both have the event and neither is preferred. Also logs, once, that a script is ignored.
  IEventExecutor* Choose(EventName event, EventSequenceSource source) const;

  CoroutineRunner& runner_;
  IEventExecutor& json_;
  IEventExecutor& lua_;
  EventExecutorType type_;
  const ISource<EventAction>* opening_;
  mutable std::vector<std::string> ignored_;  // events of scripts, that have been logged
};

}  // namespace velkor::sequencer
