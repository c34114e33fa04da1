#pragma once

#include "base/async/task_loop.h"
#include "base/json/json.h"
#include "base/reflect/inject.h"
#include "sequencer/forward.h"
#include "sequencer/playback/event_sequence_signals.h"

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// Runs the sequence actions that scripts ask for. Those that take time go on beside the script, and may outlast it.
class LuaActionSequencer {
 public:
  INJECT(LuaActionSequencer(CoroutineRunner& runner, Uses<> services, const EventSequencerActionMap& actions,
                            const ViewLookup& views, EventSequenceSignals& signals, const LuaUtils& utils,
                            ContextDestroyedSignal& destroyed));

  /// Throws what an instant action throws; later errors are logged.
  void DoAction(const EventSequenceInstanceInfo& event, std::string_view actionName, Json values, bool fastForward);
  void FastForwardActions(std::string_view eventName);
  const ViewLookup& Views() const { return views_; }

 private:
  struct Execution;
  using SharedExecution = std::shared_ptr<Execution>;

  Task<> CoExecute(SharedExecution execution, bool fastForward);
  Task<> CoInterrupt(SharedExecution execution);
  void Finish(const SharedExecution& execution);
  void LogFailure(const Execution& execution) const;

  Uses<> services_;
  const EventSequencerActionMap& actions_;
  const ViewLookup& views_;
  EventSequenceSignals& signals_;
  const LuaUtils& utils_;
  std::set<std::string> actionNames_;  // the items refer to them
  std::vector<SharedExecution> running_;
  int actionCount_ = 0;
  bool isClosed_ = false;
  Subscription destroyed_;
  TaskScope tasks_;
};

}  // namespace velkor::sequencer
