/*
 * Declares the tracker that connects the game's events with the services' loggers. Log() and
 * LogAckedEvent() share Offer(), and differ in whether there is a Pending to follow the event by.
 * The loggers, the runner and the log are held by reference and must outlive the tracker.
 */
#pragma once

#include "analytics/backends/i_ubbo_logger.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/forward.h"
#include "analytics/i_event_tracker.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"

#include <array>
#include <memory>
#include <string_view>

namespace velkor::analytics {

class AdjustLogger;
class AWSLogger;
class OtherLevelsLogger;

/// Offers each event to the loggers of all services. A failure of one doesn't affect the others.
class EventTracker final : public IEventTracker {
 public:
  INJECT(EventTracker(AWSLogger& aws, OtherLevelsLogger& otherLevels, AdjustLogger& adjust, const DeviceClock& clock,
                      CoroutineRunner& runner, Named<Logger, "ANALYTICS"> log));

  TaskHandle LogAckedEvent(const BIEvent& event, const AWSBIEventDetails& details) override;
  void TrackingIAPComplete(const Decimal& amount, std::string_view currencyISO) override;
  MultiStepTimer& Timer() override { return timer_; }
  void CompleteInitialization() override;

  // The wait ends after this time even if the event is still on its way; the loggers may go on
  // delivering it.
  static constexpr double kLongestWait = 10;  // seconds, for an acknowledged event

 private:
  // The Pending is null here, since nobody waits for a plain event.
  void Log(const BIEvent& event, const AWSBIEventDetails* details) override { Offer(event, details, {}); }
  void Track(AdjustToken token) override;
  // The revenue is null for tokens without a purchase.
  void Track(AdjustToken token, const Revenue* revenue);
  void Offer(const BIEvent& event, const AWSBIEventDetails* details, const Pending& pending);
  Task<> CoWait(std::weak_ptr<void> pending) const;

  AWSLogger& aws_;
  AdjustLogger& adjust_;
  // Holds the same objects as aws_ and adjust_, in the order in which they are offered an event.
  const std::array<IUbboLogger*, 3> loggers_;
  CoroutineRunner& runner_;
  Logger& log_;
  MultiStepTimer timer_;
  // Declared last, so it is destroyed first, while the members that CoWait() uses still exist.
  TaskScope tasks_;
};

}  // namespace velkor::analytics
