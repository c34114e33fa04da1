#pragma once

#include "base/async/task.h"

#include <optional>

namespace velkor::sequencer {

/// What one item of a sequence does. Each execution gets a new object, whose constructor takes what it needs, so its
/// members are the state of that execution alone: see `EventSequencerActionMap`, where most actions are just functions.
///
/// Errors are logged with the item's name, and the sequence goes on as if the action had ended.
class SequenceAction {
 public:
  SequenceAction() = default;
  SequenceAction(const SequenceAction&) = delete;
  SequenceAction& operator=(const SequenceAction&) = delete;
  virtual ~SequenceAction() = default;

  /// Whether `ExecuteInstant` can do it. Otherwise `CoExecute` runs.
  virtual bool IsInstant() const { return false; }
  virtual void ExecuteInstant();
  virtual Task<> CoExecute();

  // Fast-forward must leave the scene that playing to the end would have left. By default it waits for the action; one
  // that can reach its end sooner says how.

  /// False lets the action run to its end on its own, while fast-forward goes on with the other items at once.
  virtual bool BlocksFastForward() const { return true; }
  /// How long it would take if it began now, where that isn't its parameter "Duration".
  virtual std::optional<double> GetPlannedDurationMS() const { return std::nullopt; }

  /// Orders the running actions that are interrupted.
  virtual int GetDurationRemainingMS() const { return 0; }
  /// For an action that is running: `execution` is its `CoExecute`, which is stopped when this has ended.
  virtual Task<> CoInterrupt(TaskHandle execution);

  // For an action that hasn't begun.
  virtual bool CanFastForwardInstant() const { return IsInstant(); }
  virtual void FastForwardInstant() { ExecuteInstant(); }
  [[clang::coro_wrapper]] virtual Task<> CoFastForward() { return CoExecute(); }
};

}  // namespace velkor::sequencer
