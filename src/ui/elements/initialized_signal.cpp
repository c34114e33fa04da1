/*
 * Stores the first outcome of a build and passes it to listeners and waiting coroutines.
 */
#include "ui/elements/initialized_signal.h"

#include "base/async/answer.h"
#include "framework/context.h"

namespace velkor::ui {

InitializedSignal::InitializedSignal(ContextDestroyedSignal& closing)
    : closing_(closing.AddListener([this] { Report(false); })) {}

void InitializedSignal::Report(bool success) {
  if (outcome_) return;
  // Stored before publishing, so that listeners that ask for Outcome already find it.
  outcome_ = success;
  Publish(success);
}

Task<bool> InitializedSignal::CoWait() {
  Answer<bool> outcome;
  const Subscription listening = AddListener(outcome.Giver());
  co_return (co_await outcome).value_or(false);
}

}  // namespace velkor::ui
