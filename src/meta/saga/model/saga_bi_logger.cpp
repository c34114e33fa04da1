/*
 * Turns what happens in the saga into analytics events: a method fills an AWSBIEventDetails, in
 * many cases through DetailsOf, and passes it to the tracker at once. The end of a challenge adds
 * figures from the completion or the failure record. The only state kept between calls is the
 * stopwatch in loading_, which LogSagaLoadingStart sets going and LogSagaLoadingEnd reads and
 * clears, so these two belong together in that order.
 */
#include "meta/saga/model/saga_bi_logger.h"

#include "analytics/events/award_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log.h"
#include "meta/saga/model/saga_state.h"
#include "sequencer/routing/event_action.h"

namespace velkor::meta {

using analytics::AWSBIEventDetails;
using analytics::CurrencyAwardInfo;
namespace BIEventsList = analytics::BIEventsList;

namespace {

// The zone is set in any case, while node and difficulty go through SetIfKnown because callers may
// leave them empty: zone events pass no node, and the opening of the dialog passes no difficulty.
AWSBIEventDetails DetailsOf(const SagaNode& location, std::string_view difficultyId = {}) {
  AWSBIEventDetails details;
  details.sagaZoneId = location.zoneId;
  analytics::SetIfKnown(details.sagaNodeId, location.nodeId);
  analytics::SetIfKnown(details.sagaDifficultyId, std::string(difficultyId));
  return details;
}

// The totals are taken by item type from the award's item list, whereas the completion prize and
// the speed and bet-up bonuses come from their own fields of the record.
void AddAward(AWSBIEventDetails& details, const CompletedSagaQuestAwardData& award) {
  details.averegeBet = award.averageBetActual;
  details.spinsRemaining = award.spinsLeft;
  details.totalSpinUsed = award.totalSpinsUsed;
  const std::vector<network::AwardItemInfo>& items = award.awardEvent.items;
  details.chipsUp = network::TotalAmount(items, "Chips");
  details.premiumUp = network::TotalAmount(items, "Premium");
  details.premiumSilverUp = network::TotalAmount(items, "PremiumSilver");
  details.premiumGoldUp = network::TotalAmount(items, "PremiumGold");
  details.completedPrize = CurrencyAwardInfo{.chipsUp = award.completionAward};
  details.speedBonus = CurrencyAwardInfo{.chipsUp = award.speedBonusCoinAward};
  const auto gems = award.betUpBonusGemAward.value_or(SagaChallengeCompleteAwardBetUpBonusGemAward());
  // The values are given by position here, so their order must match the fields of
  // CurrencyAwardInfo: coins, premium, silver, gold. Without a gem bonus the last three come from
  // a default record.
  details.betupBonus = CurrencyAwardInfo{award.betUpBonusCoinAward, gems.premium, gems.premiumSilver, gems.premiumGold};
  analytics::AddCollectibleAwardInfo(details, items);
}

void AddFailure(AWSBIEventDetails& details, const FailedSagaQuestData& failure) {
  details.averegeBet = failure.averageBet;
  details.difficultyBonus = failure.difficultyMultiplier;
  details.totalSpinUsed = failure.totalSpinsUsed;
  details.totalCoinsIn = failure.totalCoinsIn;
  details.spinsRemaining = 0;
}

}  // namespace

void SagaBILogger::LogChallengeDialogOpen(const SagaNode& location, std::string_view source) {
  AWSBIEventDetails details = DetailsOf(location);
  details.eventTriggeringOrigin = source;
  tracker_.LogEvent(BIEventsList::SagaViewChallengeDialog, details);
}

void SagaBILogger::LogViewChallengeDifficulty(const SagaNode& location, std::string_view difficultyId) {
  tracker_.LogEvent(BIEventsList::SagaViewChallengeDifficulty, DetailsOf(location, difficultyId));
}

void SagaBILogger::LogStartChallenge(const SagaNode& location, std::string_view difficultyId, std::string_view source) {
  AWSBIEventDetails details = DetailsOf(location, difficultyId);
  details.eventTriggeringOrigin = source;
  details.retryFlag = false;
  tracker_.LogEvent(BIEventsList::SagaStartChallenge, details);
}

void SagaBILogger::LogFinishChallenge(const SagaNode& location, std::string_view difficultyId, bool succeed,
                                      const std::optional<CompletedSagaQuestData>& completed,
                                      const std::optional<FailedSagaQuestData>& failed) {
  AWSBIEventDetails details = DetailsOf(location, difficultyId);
  details.result = succeed;
  // With both records present, the failure is applied last and replaces the average bet, the spins
  // used and the spins remaining that the award has set.
  if (completed) AddAward(details, completed->award);
  if (failed) AddFailure(details, *failed);
  tracker_.LogEvent(BIEventsList::SagaFinishChallenge, details);
}

void SagaBILogger::LogUnlockZoneId(std::string_view zoneId) {
  tracker_.LogEvent(BIEventsList::SagaUnlockZone, DetailsOf({std::string(zoneId), {}}));
}

void SagaBILogger::LogTapWidget(std::string_view widgetPosition) {
  AWSBIEventDetails details;
  details.widgetPosition = widgetPosition;
  tracker_.LogEvent(BIEventsList::SagaOpenWidget, details);
}

void SagaBILogger::LogCloseWidget() { tracker_.LogEvent(BIEventsList::SagaCloseWidget, {}); }

void SagaBILogger::LogViewZone(std::string_view zoneId) {
  tracker_.LogEvent(BIEventsList::SagaViewZone, DetailsOf({std::string(zoneId), {}}));
}

void SagaBILogger::LogSagaLoadingStart(const sequencer::EventAction& action) {
  AWSBIEventDetails details;
  // The origin is taken from the text if there is one; otherwise the details of the triggering
  // context are copied whole. With neither, a warning is logged and the event still goes out,
  // without an origin.
  if (!action.stringTriggeringContext.empty()) {
    details.eventTriggeringOrigin = action.stringTriggeringContext;
  } else if (action.triggeringContext) {
    details = action.triggeringContext->loggingDetails;
  } else {
    Logger::Get("SAGA").Warn(
        "LogSagaLoadingStart: No TriggerOrgin found in event action. where did you click to enter saga map?");
  }
  tracker_.LogEvent(BIEventsList::SagaLoadingStart, details);
  // A second start without an end between them replaces the stopwatch and so discards the earlier
  // time.
  loading_.emplace(clock_);
}

void SagaBILogger::LogSagaLoadingEnd() {
  AWSBIEventDetails details;
  // Whole milliseconds, cut off rather than rounded: 1.9996 seconds become 1999.
  if (loading_) details.loadTime = std::chrono::duration_cast<std::chrono::milliseconds>(loading_->Elapsed()).count();
  // Cleared so that a further end without a new start can't report this load again.
  loading_.reset();
  tracker_.LogEvent(BIEventsList::SagaLoadingCompleted, details);
}

}  // namespace velkor::meta
