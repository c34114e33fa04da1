#pragma once

#include "analytics/bi_event.h"
#include "analytics/forward.h"
#include "base/async/started_task.h"
#include "base/decimal.h"

#include <cstdint>
#include <string_view>

namespace velkor::analytics {

class MultiStepTimer;

/// Where features log what happens. Nothing here throws or holds up a frame, whatever becomes of the event.
///
///   AWSBIEventDetails details;
///   details.gameName = name;
///   details.loadTime = tracker.Timer().GetTimeMiliseconds("LoadGame", true);
///   tracker.LogEvent(BIEventsList::GameLoadComplete, details);
class IEventTracker {
 public:
  virtual ~IEventTracker() = default;

  void LogEvent(const BIEvent& event) { Log(event, nullptr); }
  void LogEvent(const BIEvent& event, const AWSBIEventDetails& details) { Log(event, &details); }
  /// The task ends when every service has the event or has failed to take it, after 10 seconds at the latest.
  virtual TaskHandle LogAckedEvent(const BIEvent& event, const AWSBIEventDetails& details) = 0;

  // For the attribution service alone. First times count once per installation.
  void TrackingFirstTimeMaxBet() { Track(AdjustToken::FirstTimeMaxBet); }
  void TrackingFirstTimeAutoSpin() { Track(AdjustToken::FirstTimeAutoSpin); }
  void TrackingFirstTimeDailyBonus() { Track(AdjustToken::FirstTimeDailyBonus); }
  void TrackingBuyButton() { Track(AdjustToken::BuyButton); }
  void TrackingIAPStart() { Track(AdjustToken::IAPStart); }
  void TrackingIAPCancel() { Track(AdjustToken::IAPCancel); }
  virtual void TrackingIAPComplete(const Decimal& amount, std::string_view currencyISO) = 0;

  /// Measures how long things take to load.
  virtual MultiStepTimer& Timer() = 0;
  /// The server has sent the player's data: from now on events identify the player.
  virtual void CompleteInitialization() = 0;

 private:
  virtual void Log(const BIEvent& event, const AWSBIEventDetails* details) = 0;
  virtual void Track(AdjustToken token) = 0;
};

/// What the device's clock shows, in seconds since it showed 1970-01-01 00:00: ahead of UTC by the time zone.
int64_t GetCurrentLocalEpochTime(const DeviceClock& clock);

}  // namespace velkor::analytics
