#include "analytics/backends/adjust_logger.h"

#include "analytics/backends/services.h"
#include "analytics/backends/settings.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::analytics {

static bool CountsOnce(AdjustToken event) { return event <= AdjustToken::FirstTimeDailyBonus; }

AdjustLogger::AdjustLogger(IAttributionService& service, const AdjustSettings& settings, PlayerPrefs& prefs)
    : service_(service), settings_(settings), prefs_(prefs) {}

bool AdjustLogger::HandleEvent(const BIEvent& event, const AWSBIEventDetails*, const Pending& pending) {
  if (event.adjustToken == AdjustToken::None) return false;
  Track(event.adjustToken, nullptr, pending);
  return true;
}

void AdjustLogger::Track(AdjustToken event, const Revenue* revenue, const Pending& pending) {
  if (!service_.IsOn()) return;
  const std::string token = settings_.TokenOf(event);
  if (token.empty()) return;
  if (CountsOnce(event)) {
    if (prefs_.HasKey(token)) return;
    prefs_.SetInt(token, 1);  // under the token itself: earlier versions marked them so
  }
  service_.TrackEvent(token, revenue, pending);
}

}  // namespace velkor::analytics
