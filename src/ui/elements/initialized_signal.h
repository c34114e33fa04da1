#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "ui/forward.h"

#include <optional>

namespace velkor::ui {

/// Tells once whether a context's views were built and initialised; later listeners get it at once. A
/// context that closes before that reports false.
class InitializedSignal final : public Signal<bool> {
 public:
  INJECT(InitializedSignal(ContextDestroyedSignal& closing));

  /// Only the first report counts.
  void Report(bool success);
  /// Empty before the report.
  std::optional<bool> Outcome() const { return outcome_; }
  Task<bool> CoWait();

 private:
  std::optional<bool> outcome_;
  Subscription closing_;
};

}  // namespace velkor::ui
