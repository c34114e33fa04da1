/*
 * Turns what happens to boosters into analytics events: each method fills a details record and
 * hands it to the tracker under an event name. Some figures come from the caller, while others are
 * read from the models during the call, so it matters whether a model has already taken in the
 * latest reply. Only LogNewBoosts changes the logger's own state, to report a boost once however
 * often it is called.
 */
#include "meta/consumables/consumable_inventory_bi_logger.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "meta/consumables/model/quessa_boosts_model.h"
#include "meta/consumables/model/quessa_consumables_model.h"
#include "meta/timers/active_timers_model.h"
#include "sequencer/campaigns/tessivar_view_state_model.h"
#include "sequencer/routing/game_manifest_model.h"

namespace velkor::meta {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

void ConsumableInventoryBILogger::LogInventoryChanged(std::vector<analytics::BoosterInfo> entries) {
  AWSBIEventDetails details;
  details.boosters = std::move(entries);
  tracker_.LogEvent(BIEventsList::BoostersUpdated, details);
}

void ConsumableInventoryBILogger::LogBoosterCrafted(const std::string& consumableId, int delta,
                                                    const std::string& collectionId) {
  AWSBIEventDetails details;
  details.consumableId = consumableId;
  details.delta = delta;
  // The model's count at this moment; delta isn't added to it, so the result depends on whether
  // the award has reached the model.
  details.totalCount = consumables_.GetConsumable(consumableId).count;
  details.collectionId = collectionId;
  tracker_.LogEvent(BIEventsList::BoosterCrafted, details);
}

void ConsumableInventoryBILogger::LogBoosterInventoryExpanded() {
  tracker_.LogEvent(BIEventsList::BoosterInventoryExpanded);
}

void ConsumableInventoryBILogger::LogBoosterSelected(const std::string& consumableId) {
  AWSBIEventDetails details;
  details.consumableId = consumableId;
  tracker_.LogEvent(BIEventsList::BoosterSelected, details);
}

void ConsumableInventoryBILogger::LogBoosterActivated(const std::string& consumableId, int consumableCount) {
  AWSBIEventDetails details;
  details.consumableId = consumableId;
  // Here the total is the caller's figure, not the model's. ConsumableTriggerer passes the count
  // from before its request, less one.
  details.totalCount = consumableCount;
  tracker_.LogEvent(BIEventsList::BoosterActivated, details);
}

void ConsumableInventoryBILogger::LogBoostedSpinIfBoosted(const Decimal& betAmount) {
  const std::vector<Boost> boosts = boosts_.GetBoosts();
  if (boosts.size() > 1) Logger::Get("CONSUMABLE").Info("More than one triggered boost - logging first boost only.");
  // Only the first boost counts: if it has no consumable id, nothing is logged, even when a later
  // boost has one.
  if (boosts.empty() || boosts[0].consumableId.empty()) return;
  const Boost& boost = boosts[0];
  const ActiveTimer* timer = timers_.GetActiveTimer(QuessaConsumablesModel::GetTimerId(boost.consumableId));

  AWSBIEventDetails details;
  details.consumableId = boost.consumableId;
  // A boost without a timer is still logged, with zero time left.
  details.remainingTime = timer ? timers_.GetTimeLeft(*timer) : TimeSpan::zero();
  details.gameName = GameName();
  details.chipsDown = betAmount;
  // The boost's gain goes into boostDelta here and chipsUp takes the original value, whereas
  // LogNewBoosts puts the gain of a chips boost into chipsUp.
  details.chipsUp = boost.originalValue;
  details.boostDelta = boost.delta;
  tracker_.LogEvent(BIEventsList::SpinBoosted, details);
}

void ConsumableInventoryBILogger::LogNewBoosts() {
  for (const Boost& boost : boosts_.GetBoosts()) {
    // Relies on numbers that rise along the list, since the mark moves with each logged boost.
    // With the mark at 3, boosts 2, 4 and 5 lead to events for 4 and 5 and a mark of 5; a 4 listed
    // after the 5 would be passed over.
    if (boost.number <= lastLoggedBoost_) continue;
    lastLoggedBoost_ = boost.number;
    using enum network::MetaCurrencyTypes;
    // At most one of the five currency fields gets the gain. A Chips boost with a delta of 50 sets
    // chipsUp to 50 and the others to a default Decimal.
    const auto deltaIn = [&boost](auto currency) { return boost.currencyType == currency ? boost.delta : Decimal(); };

    AWSBIEventDetails details;
    if (!boost.consumableId.empty())
      details.remainingConsumables = consumables_.GetConsumable(boost.consumableId).count;
    details.consumableId = boost.boostDefinitionId;
    details.experienceUp = deltaIn(Experience);
    details.chipsUp = deltaIn(Chips);
    details.premiumUp = deltaIn(Premium);
    details.premiumSilverUp = deltaIn(PremiumSilver);
    details.premiumGoldUp = deltaIn(PremiumGold);
    details.chipBalanceChangeEvent = "bst";
    details.gameName = GameName();
    tracker_.LogEvent(BIEventsList::BoostActivated, details);
  }
}

std::string ConsumableInventoryBILogger::GameName() const {
  // The view state holds a config id, which the manifest translates into the game's own id;
  // "Unknown" stands in when it finds no game.
  const auto game = games_.GetFromConfigId(views_.currentGameId);
  return game ? game->id : "Unknown";
}

}  // namespace velkor::meta
