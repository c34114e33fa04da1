/*
 * Reports that a bonus game starts to load, has loaded and is complete. The start event takes the
 * game's name from the action passed in. The later two read the action from its source, which must
 * have been set by then, or `Get` throws. The load events carry configuration details and go
 * through the shared load helpers, while completion goes straight to the tracker with the chips
 * won.
 */
#include "games/bonus/engine/basic_bonus_game_bi_logger.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "games/core/load_analytics.h"
#include "games/core/server_game_id.h"
#include "sequencer/routing/event_action.h"

#include <utility>

namespace velkor::bonus {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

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
  games::LogLoadStart(tracker_, BIEventsList::BonusGameLoadStart, std::move(details), action);
}

void BasicBonusGameBILogger::LogLoadComplete() {
  AWSBIEventDetails details = DescribeGame();
  // `DescribeGame` has just filled `bonusGameName`, so it can be dereferenced here.
  facts_.AddConfigDetails(details, *details.bonusGameName);
  games::LogLoadComplete(tracker_, BIEventsList::BonusGameLoadComplete, std::move(details));
}

void BasicBonusGameBILogger::LogComplete(Decimal chipsWon) {
  AWSBIEventDetails details = DescribeGame();
  details.chipsUp = chipsWon;
  details.chipBalanceChangeEvent = "g-bg";
  tracker_.LogEvent(BIEventsList::BonusGameComplete, details);
}

}  // namespace velkor::bonus
