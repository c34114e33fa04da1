/*
 * Passes events to the loggers and catches what they throw, so that callers aren't disturbed.
 * Details and events go through Offer() to the loggers in turn, while attribution tokens go
 * straight to the Adjust logger. For an acknowledged event the tracker watches a shared object
 * that the loggers hold on to, and its task ends when they have released it or time is up.
 */
#include "analytics/event_tracker.h"

#include "analytics/backends/adjust_logger.h"
#include "analytics/backends/aws_logger.h"
#include "analytics/backends/other_levels_logger.h"
#include "analytics/backends/services.h"
#include "base/log/log.h"

namespace velkor::analytics {

EventTracker::EventTracker(AWSLogger& aws, OtherLevelsLogger& otherLevels, AdjustLogger& adjust,
                           const DeviceClock& clock, CoroutineRunner& runner, Named<Logger, "ANALYTICS"> log)
    : aws_(aws),
      adjust_(adjust),
      loggers_{&aws, &otherLevels, &adjust},
      runner_(runner),
      log_(log),
      timer_(clock),
      tasks_(runner) {}

void EventTracker::Offer(const BIEvent& event, const AWSBIEventDetails* details, const Pending& pending) {
  bool isAccepted = false;
  for (IUbboLogger* logger : loggers_) {
    try {
      // The operator |= doesn't short-circuit, so the later loggers are asked even after one has
      // accepted.
      isAccepted |= logger->HandleEvent(event, details, pending);
    } catch (const std::exception& error) {
      // A logger that threw had taken the event on, so the message below, for events that no
      // logger wanted, would mislead.
      isAccepted = true;
      log_.Error(error, "The event {}/{} is lost:", event.awsEventGroup, event.awsEventName);
    }
  }
  if (!isAccepted) log_.Error("I'm sorry, I'm afraid I can't do that. ");
}

TaskHandle EventTracker::LogAckedEvent(const BIEvent& event, const AWSBIEventDetails& details) {
  Pending pending = std::make_shared<char>();
  const std::weak_ptr<void> isPending = pending;
  // The tracker gives up its own share with this call. If no logger kept one, the event has
  // already expired when the wait starts.
  Offer(event, &details, std::exchange(pending, {}));
  return tasks_.Start(CoWait(isPending));
}

// A weak pointer lets the wait observe the event without keeping it alive; a shared one would make
// it last until the time limit.
Task<> EventTracker::CoWait(std::weak_ptr<void> pending) const {
  const FrameClock& clock = runner_.Loop().Clock();
  const double end = clock.RealTime() + kLongestWait;
  // Started at a real time of 100, it ends at the first check that finds the event released or the
  // clock at 110 or later.
  co_await Until([&] { return pending.expired() || clock.RealTime() >= end; });
}

void EventTracker::Track(AdjustToken token) {
  log_.Debug("Tracking{}", EnumName(token));
  Track(token, nullptr);
}

void EventTracker::TrackingIAPComplete(const Decimal& amount, std::string_view currencyISO) {
  log_.Debug("TrackingIAPComplete: amount={}, currencyISO={}", amount, currencyISO);
  // This lives on the stack and merely views the currency's text, so the pointer is good for the
  // duration of the call.
  const Revenue revenue{amount, currencyISO};
  Track(AdjustToken::IAPComplete, &revenue);
}

void EventTracker::Track(AdjustToken token, const Revenue* revenue) {
  try {
    adjust_.Track(token, revenue);
  } catch (const std::exception& error) {
    log_.Error(error, "{} isn't counted:", EnumName(token));
  }
}

void EventTracker::CompleteInitialization() { aws_.CompleteInitialization(); }

}  // namespace velkor::analytics
