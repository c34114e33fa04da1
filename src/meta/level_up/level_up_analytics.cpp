/*
 * Gathers one analytics event for a reached level from the unlock tables, the LevelUp deltas in
 * the balances and the action now on screen. The level number then goes to the social tracker as a
 * separate app event. Nothing is kept between calls.
 */
#include "meta/level_up/level_up_analytics.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/game_manifest_model.h"
#include "social/auth/social_analytics_tracker.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::meta {

void LevelUpAnalytics::LogLevelUp(int level, const network::Balances& balances) const {
  using enum network::DeltaCurrencyType;
  constexpr auto kReason = network::DeltaReason::LevelUp;

  analytics::AWSBIEventDetails details;
  details.progressionFeature = Json::Array();
  if (const auto feature = unlockables_.GetUnlockingGameOrMetaFeature(level)) {
    details.progressionFeature.Append(Json::Object({{"t", "game"}, {"v", *feature}}));
  }
  // Tier 0 counts as an unlock; a negative tier means the level brings none. If no feature matched
  // either, the list is sent as an empty array.
  if (const int tier = unlockables_.GetUnlockingBetTier(level); tier >= 0) {
    details.progressionFeature.Append(Json::Object({{"t", "b"}, {"v", tier}}));
  }
  details.chipsUp = balances.GetDeltaTotal(Credits, kReason);
  details.premiumUp = balances.GetDeltaTotal(Premium, kReason);
  details.premiumSilverUp = balances.GetDeltaTotal(PremiumSilver, kReason);
  details.premiumGoldUp = balances.GetDeltaTotal(PremiumGold, kReason);
  details.chipBalanceChangeEvent = "plu";
  if (const sequencer::EventAction* screen = navigation_.GetCurrentAction()) {
    // The game name is left unset when the current action belongs to no game.
    if (const auto game = games_.GetFromAction(*screen, true)) details.gameName = game->id;
  }
  tracker_.LogEvent(analytics::BIEventsList::LevelUpAwarding, details);
  socialTracker_.LogAppEvent("fb_mobile_level_achieved", Json::Object({{"fb_level", level}}));
}

}  // namespace velkor::meta
