#pragma once

#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_sequence_run.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// Counts how often each event was raised in a context.
class EventCounter {
 public:
  /// Answers the new count.
  int IncrementCount(std::string_view eventName) { return ++counts_[eventName]; }

 private:
  OrderedMap<std::string, int> counts_;
};

/// Plays sequences. Features raise events instead: see `IEventExecutor`.
class EventSequencer {
 public:
  using Sequence = std::shared_ptr<const EventSequence>;
  using Params = std::shared_ptr<EventParams>;

  INJECT(EventSequencer(CoroutineRunner& runner, const ItemActions& actions, EventCounter& counter,
                        EventSequenceSignals& signals, Random& random));
  ~EventSequencer();

  /// The handle is empty when all was done at once.
  TaskHandle DoEvent(std::string_view event, Sequence sequence, Params params);
  /// For each set of parameters, as the group type of each sequence says.
  TaskHandle DoEvents(std::string_view event, std::vector<Sequence> sequences, std::vector<Params> params);
  /// Fast-forwards what is being played for that event, too.
  void DoEventInstantly(std::string_view event, Sequence sequence, Params params);
  void FastForwardEvent(std::string_view event);
  /// An empty handle when nothing is being played for it.
  TaskHandle WaitForFinish(std::string_view event);
  /// Whether no item would take time, whatever is drawn at random.
  bool IsInstant(std::string_view event, const EventSequence& sequence, const EventParams& params) const;

 private:
  struct Playing {
    std::unique_ptr<EventSequenceRun> run;
    TaskHandle finish;
  };

  std::unique_ptr<EventSequenceRun> MakeRun(std::string_view event, Sequence sequence, Params params);
  void Keep(std::unique_ptr<EventSequenceRun> run, TaskHandle finish);
  Task<> CoDoEvents(std::string event, std::vector<Sequence> sequences, std::vector<Params> params);

  RunDependencies services_;
  EventCounter& counter_;
  std::vector<Playing> playing_;
  int depth_ = 0;           // events that are being raised within one another
  bool isEndless_ = false;  // then none of those can raise another
  TaskScope tasks_;
};

}  // namespace velkor::sequencer
