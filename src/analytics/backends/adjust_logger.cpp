/*
 * Sends the attribution service a token for those events that have one. HandleEvent passes the
 * event to Track, which sends repeatable events each time but holds back a first time that was
 * delivered or is still queued. The preferences remember deliveries across runs, and queued_
 * covers the time before that.
 */
#include "analytics/backends/adjust_logger.h"

#include "analytics/backends/services.h"
#include "analytics/backends/settings.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::analytics {

/// Identifies this build to advertising partners, whose libraries read it from the preferences.
constexpr std::string_view kAdTruthId = "7c41e09b5d2a4f86b3e1a6d48f0c9257";

// Goes by the order of the enum: a new token up to FirstTimeDailyBonus counts once, a later one
// each time.
static bool CountsOnce(AdjustToken event) { return event <= AdjustToken::FirstTimeDailyBonus; }

AdjustLogger::AdjustLogger(IAttributionService& service, const AdjustSettings& settings, PlayerPrefs& prefs)
    : service_(service), settings_(settings), prefs_(prefs) {
  prefs.SetString("AdTruthID", std::string(kAdTruthId));
  prefs.DelaySave();
}

bool AdjustLogger::HandleEvent(const BIEvent& event, const AWSBIEventDetails*, const Pending& pending) {
  if (event.adjustToken == AdjustToken::None) return false;
  Track(event.adjustToken, nullptr, pending);
  return true;
}

void AdjustLogger::Track(AdjustToken event, const Revenue* revenue, const Pending& pending) {
  if (!service_.IsOn()) return;
  const std::string token = settings_.TokenOf(event);
  if (token.empty()) return;
  if (!CountsOnce(event)) return service_.TrackEvent(token, revenue, pending, {});

  // The key means that it was delivered, a live entry that it is still on its way.
  if (prefs_.HasKey(token) || !queued_[event].expired()) return;
  const auto mark = std::make_shared<std::string>(token);  // the token itself: earlier versions marked them so
  queued_[event] = mark;
  // Once Track returns, the callback alone owns the mark. If the record is dropped undelivered,
  // the mark goes with it, queued_ expires, and the next such event is sent.
  service_.TrackEvent(token, revenue, pending, [&prefs = prefs_, mark] {
    prefs.SetInt(*mark, 1);
    prefs.DelaySave();
  });
}

}  // namespace velkor::analytics
