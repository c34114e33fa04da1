/*
 * Discards the events that it is given but keeps a real timer, so that code which measures steps
 * gets an object to work with.
 */
#pragma once

#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "base/reflect/inject.h"

#include <string_view>

namespace velkor::analytics {

/// For programs whose events nobody evaluates, such as developers' tools.
class DummyEventTracker final : public IEventTracker {
 public:
  INJECT(DummyEventTracker(const DeviceClock& clock)) : timer_(clock) {}

  // The handle is empty because no task is started: there is no delivery to wait for.
  TaskHandle LogAckedEvent(const BIEvent&, const AWSBIEventDetails&) override { return {}; }
  void TrackingIAPComplete(const Decimal&, std::string_view) override {}
  MultiStepTimer& Timer() override { return timer_; }
  void CompleteInitialization() override {}

 private:
  void Log(const BIEvent&, const AWSBIEventDetails*) override {}
  void Track(AdjustToken) override {}

  MultiStepTimer timer_;
};

}  // namespace velkor::analytics
