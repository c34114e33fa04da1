#include "games/bonus/engine/basic_bonus_game_bi_logger.h"

#include "analytics/events/bi_event_facts.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "games/core/server_game_id.h"
#include "sequencer/routing/event_action.h"

namespace velkor::bonus {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

namespace {
constexpr std::string_view kLoadTimer = "Game";
}

AWSBIEventDetails BasicBonusGameBILogger::DescribeGame() const {
  AWSBIEventDetails details;
  details.gameName = services_.Get<games::ServerGameId>().Get();
  details.bonusGameName = services_.Get<ISource<sequencer::EventAction>>().Get().actionId;
  return details;
}

void BasicBonusGameBILogger::LogStart(const sequencer::EventAction& action) {
  AWSBIEventDetails details;
  facts_.AddConfigDetails(details, action.actionId);
  details.bonusGameName = action.actionId;
  if (action.triggeringContext) details.Merge(action.triggeringContext->loggingDetails);
  tracker_.Timer().Start(kLoadTimer, true);
  tracker_.LogEvent(BIEventsList::BonusGameLoadStart, details);
}

void BasicBonusGameBILogger::LogLoadComplete() {
  AWSBIEventDetails details = DescribeGame();
  facts_.AddConfigDetails(details, *details.bonusGameName);
  tracker_.Timer().Start(kLoadTimer);  // the parts of a combined game share it, and the first one removes it
  details.loadTime = tracker_.Timer().GetTimeMiliseconds(kLoadTimer, true);
  tracker_.LogEvent(BIEventsList::BonusGameLoadComplete, details);
}

void BasicBonusGameBILogger::LogComplete(Decimal chipsWon) {
  AWSBIEventDetails details = DescribeGame();
  details.chipsUp = chipsWon;
  details.chipBalanceChangeEvent = "g-bg";
  tracker_.LogEvent(BIEventsList::BonusGameComplete, details);
}

}  // namespace velkor::bonus
