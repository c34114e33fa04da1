#pragma once

#include "base/async/task_loop.h"
#include "sequencer/forward.h"
#include "sequencer/playback/event_sequence.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "sequencer/playback/item_actions.h"

#include <cstddef>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// What all runs of a context use.
struct RunDependencies {
  CoroutineRunner& runner;
  const ItemActions& actions;
  EventSequenceSignals& signals;
  Random& random;
};

/// One sequence being played for one event. Items without delay whose actions are instant run within the call that
/// started them.
class EventSequenceRun {
 public:
  EventSequenceRun(const RunDependencies& services, std::shared_ptr<const EventSequence> sequence,
                   std::shared_ptr<EventParams> params, EventSequenceInstanceInfo info);

  void Play();
  /// Applies the remaining items at once, in the order in which they would have run. What takes time, such as loading,
  /// continues in the background.
  void FastForward();
  /// The same from the beginning.
  void PlayInstantly();

  const std::string& Event() const { return info_.eventName; }
  /// Whether waiting tasks have been resumed. Some of its items may still be running.
  bool HasFinished() const { return hasFinished_; }
  /// Whether nothing is left to do.
  bool IsIdle() const { return executions_.empty() && detached_ == 0 && !isFastForwarding_ && !isProceeding_; }
  /// Ends when the run has finished. Only one task may wait.
  Task<> CoWaitForFinish();
  /// Called when nothing is left to do.
  void WhenIdle(std::function<void()> call) { whenIdle_ = std::move(call); }

 private:
  /// An item to begin now.
  struct Ready {
    std::string_view itemId;
    int chain = 0;  // the items that led to it without taking time
  };
  /// An item that takes time.
  struct Execution {
    PlayedItem item;
    EventSequenceItemInstanceInfo info{};
    std::unique_ptr<SequenceAction> action{};  // null during the delay
    double delayEnds = 0;
    bool isInterrupted = false;  // it was running when fast-forward began
    TaskHandle task{};
  };
  /// An item that fast-forward has yet to apply.
  struct Pending {
    double time;  // in milliseconds from the fast-forward: when it would begin, or end once it has an execution
    PlayedItem item;
    std::unique_ptr<Execution> execution;  // null until it has begun
    std::vector<std::string_view> before;  // the items that led to it
  };

  void Proceed();
  void BeginItem(std::string_view itemId);
  bool BeginAction(Execution& execution);
  Task<> CoPlay(Execution& execution);
  void End(Execution& execution);
  void Follow(const PlayedItem& item);
  void CheckDoneFlags(std::string_view itemId);
  void Finish();
  void CheckIdle();

  /// Null, and logged, for an id that isn't in the sequence.
  const EventSequenceItem* FindItem(std::string_view itemId) const;
  std::vector<std::string_view> DrawNextItems(const EventSequenceItem& item) const;

  void StartFastForward();
  Task<> CoFastForward();
  bool Plan(Pending& pending);
  Task<> CoComplete(std::unique_ptr<Execution> execution);
  Task<> CoCompleteDetached(std::unique_ptr<Execution> execution);
  void AddPending(const std::vector<std::string_view>& itemIds, double startTime,
                  const std::vector<std::string_view>& before);

  const RunDependencies& services_;
  const std::shared_ptr<const EventSequence> sequence_;
  const std::shared_ptr<EventParams> params_;
  const EventSequenceInstanceInfo info_;

  std::vector<Ready> ready_;  // the next one last
  std::vector<std::unique_ptr<Execution>> executions_;
  std::vector<std::string_view> itemsDone_;  // only where done flags ask for them
  std::deque<Pending> pending_;
  size_t skippedItems_ = 0;
  int detached_ = 0;  // actions that fast-forward has left to end on their own
  int itemCount_ = 0;
  int chain_ = 0;  // of what follows from the item that is being begun
  bool isProceeding_ = false, isFastForwarding_ = false, isFastForwarded_ = false, hasFinished_ = false;
  bool isEndless_ = false;  // then nothing follows any more
  std::function<void()> whenFinished_, whenIdle_;
  TaskScope tasks_;
};

}  // namespace velkor::sequencer
