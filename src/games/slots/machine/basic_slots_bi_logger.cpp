/*
 * Builds the analytics records of a slot and sends them to the trackers. Most records start from
 * DescribeGame, which names the game, or from DescribeGameFully, which adds the jackpot game and
 * the configuration of the current action. LogSpin gathers the latest spin, the bet and the
 * player's state, lets listeners complete the record and then sends it. A tumble goes through the
 * same path but costs nothing and isn't reported as a new spin to the other listeners.
 */
#include "games/slots/machine/basic_slots_bi_logger.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/i_bet_model.h"
#include "games/core/load_analytics.h"
#include "games/core/server_game_id.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/machine/reels_interaction_controller.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/slot_hooks.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/event_action.h"
#include "social/auth/social_analytics_tracker.h"
#include "social/partner/i_brask_event_tracker.h"

#include <utility>

namespace velkor::slots {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

namespace {

/// "Picker, StickySymbol"
std::string ListFeatures(const games::ReelSpinEvents& events) {
  std::string list;
  for (const games::SpinEvent& event : events) {
    const games::SpinEventData& data = games::GetData(event);
    if (!list.empty()) list += ", ";
    // Bonus games share one event type, so the trigger is listed to tell them apart; other events
    // go by the name of their type.
    list += data.eventType == games::SpinEventType::BonusGame ? data.trigger : EnumName(data.eventType);
  }
  return list;
}

// Swipes matter in manual mode only: manual with SwipeUp gives 3, while an automatic mode keeps
// its own number even after a swipe. A mode whose number is 3 or 4 could not be told from a swipe.
int GetSpinModeCode(SpinMode mode, SwipeState swipe) {
  constexpr int kSwipedUp = 3, kSwipedDown = 4;
  if (mode != SpinMode::Manual || swipe == SwipeState::NonSwipe) return static_cast<int>(mode);
  return swipe == SwipeState::SwipeUp ? kSwipedUp : kSwipedDown;
}

}  // namespace

AWSBIEventDetails BasicSlotsBILogger::DescribeGame() const {
  AWSBIEventDetails details;
  details.gameName = services_.Get<games::ServerGameId>().Get();
  return details;
}

AWSBIEventDetails BasicSlotsBILogger::DescribeGameFully() const {
  AWSBIEventDetails details = DescribeGame();
  details.progressiveGameId = services_.Get<IProgressiveSlotsController>().GetProgressiveGameId();
  facts_.AddConfigDetails(details, services_.Get<ISource<sequencer::EventAction>>().Get().actionId);
  return details;
}

void BasicSlotsBILogger::LogStart(const sequencer::EventAction& action) {
  games::LogLoadStart(tracker_, BIEventsList::GameLoadStart, DescribeGameFully(), action);
}

// Takes the id from the action that is passed in, not from the current one as DescribeGameFully
// does, and uses it as the bonus game's name too.
void BasicSlotsBILogger::LogRecovery(const sequencer::EventAction& action) {
  AWSBIEventDetails details;
  facts_.AddConfigDetails(details, action.actionId);
  details.bonusGameName = action.actionId;
  games::LogLoadComplete(tracker_, BIEventsList::GameLoadBonusGame, std::move(details));
}

void BasicSlotsBILogger::LogLoadComplete() {
  games::LogLoadComplete(tracker_, BIEventsList::GameLoadComplete, DescribeGameFully());
}

void BasicSlotsBILogger::LogSpinStarted() {
  // The app event is meant for new players, so it is skipped at other levels than 1.
  if (services_.Get<player::PlayerProgressManager>().CurrentLevel() != 1) return;
  services_.Get<social::SocialAnalyticsTracker>().LogAppEvent("t_fs First Spin", {});
}

void BasicSlotsBILogger::LogSpin(bool isTumble) {
  const LatestSlotsSpin& spin = services_.Get<LatestSpinSource>().Get();
  const auto& bets = services_.Get<games::IBetModel>();
  AWSBIEventDetails details = DescribeGameFully();
  // The bet was already counted with the spin that began the cascade. At a cost of 250, that spin
  // records 250 and each tumble after it 0.
  details.chipsDown = isTumble ? Decimal(0) : bets.GetSpinCost();
  details.chipsUp = spin.totalWinnings;
  details.chipBalanceChangeEvent = "g-b";
  details.gameSpinMode = GetSpinModeCode(services_.Get<AutomaticPlaysModel>().GetSpinMode(),
                                         services_.Get<ReelsInteractionController>().GetSwipeState());
  details.numSpinsThisSession = services_.Get<games::BasicSlotsBetTierState>().numSpins;
  analytics::SetIfKnown(details.bonusGameName, ListFeatures(spin.reelSpinEvents));
  details.loyaltyLocked = !services_.Get<player::PlayerProgressManager>().LoyaltyIsAvailable();
  // Pools are asked for only if DescribeGameFully found a progressive game.
  if (details.progressiveGameId) {
    details.progressivePoolsIds = services_.Get<IProgressiveSlotsController>().GetActivePoolIds();
  }
  details.tumbleSpin = isTumble ? 1 : 0;
  // Creates an empty value, so that the field is present rather than unset.
  details.tasksProgressionInformation.emplace();
  details.isInSagaChallengeMode = false;
  details.boosterMode = 0;
  facts_.AddNewInstallCheck(details);

  auto& hooks = services_.Get<SlotHooks>();
  // Has to come before LogEvent, because listeners write into these details and later changes
  // would not be sent.
  hooks.describeSpin.Dispatch(details);
  tracker_.LogEvent(BIEventsList::Spin, details);
  // A tumble belongs to a spin that has been reported already, so counting it below would count
  // that spin twice.
  if (isTumble) return;
  services_.Get<social::IBraskEventTracker>().LogSpin();
  hooks.spinLogged.Dispatch(bets.TotalBet());
}

void BasicSlotsBILogger::LogFirstAutoSpin() { tracker_.TrackingFirstTimeAutoSpin(); }

void BasicSlotsBILogger::LogCancelAutoSpin() { tracker_.LogEvent(BIEventsList::AutoSpinCancel, DescribeGame()); }

void BasicSlotsBILogger::LogPayTableDialog() {
  AWSBIEventDetails details = DescribeGame();
  details.dialogName = "PayTable";
  tracker_.LogEvent(BIEventsList::ViewDialog, details);
}

}  // namespace velkor::slots
