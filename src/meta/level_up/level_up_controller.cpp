/*
 * Turns a level-up reply into stored level info, an analytics event, signals and a presentation.
 * Unlock actions and gifts are parked in a single pending slot, and levelUpSignal is then held
 * back until DoPendingLevelUp has worked through them. With an empty slot the signal goes out at
 * once. The presentation is started in both cases and waits by itself for a free screen.
 */
#include "meta/level_up/level_up_controller.h"

#include "base/log/static_logger.h"
#include "framework/event_manager.h"
#include "meta/level_up/level_up_analytics.h"
#include "network/controllers/common_response_processor.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/init_data.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"
#include "ui/dialogs/interruptions.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_root_elements.h"

namespace velkor::meta {

using network::Balances;
using network::LevelInfo;
using player::UnlockableItemInfo;

namespace {

constexpr std::string_view kLevelUpEvent = "PlayerLevelUp";
constexpr const char* kLevelUpAward = "LevelUp";  // the source type of a level's gifts

// Captures by value, because the overlay runs after LevelUp has returned: when the root elements
// play the event, or when an unlock action reads its init data.
sequencer::EventParamsOverlay MakeOverlay(int level, Balances balances, std::optional<std::string> unlockedItem,
                                          Decimal betCredit) {
  return [=](sequencer::EventParams& params) {
    using enum network::DeltaCurrencyType;
    constexpr auto kReason = network::DeltaReason::LevelUp;
    params.unlockLevel = level;
    params.cumulativeCreditsAwarded = balances.GetDeltaTotal(Credits, kReason);
    params.cumulativePremiumAwarded = balances.GetDeltaTotal(Premium, kReason);
    params.cumulativePremiumSilverAwarded = balances.GetDeltaTotal(PremiumSilver, kReason);
    params.cumulativePremiumGoldAwarded = balances.GetDeltaTotal(PremiumGold, kReason);
    params.cumulativeLoyaltyAwarded = balances.GetDeltaTotal(Loyalty, kReason);
    params.unlockedItem = unlockedItem;
    params.betCredit = betCredit;
  };
}

// Merges the items of matching awards into one AwardInfo, so that a single ShowAward call covers
// them. Two level awards with 2 and 1 items give 3 items. Without a match the list is empty, which
// LevelUp takes as no gifts.
network::AwardInfo GiftsIn(const network::CommonResponseBlock& common) {
  network::AwardInfo gifts{kLevelUpAward, {}};
  for (const network::AwardInfo& award : common.awardEvents) {
    if (award.sourceType == kLevelUpAward) std::ranges::copy(award.items, std::back_inserter(gifts.items));
  }
  return gifts;
}

}  // namespace

LevelUpController::LevelUpController(CoroutineRunner& runner, EventManager& events,
                                     network::CommonResponseProcessor& replies, player::PlayerProgressManager& player,
                                     const player::UnlockablesManager& unlockables, const LevelUpAnalytics& analytics,
                                     sequencer::IActionRouter& router,
                                     const sequencer::PresetEventActionLoader& actions,
                                     ui::IDialogQueueManager& dialogs, ui::Interruptions& interruptions,
                                     ui::IRootElements& rootElements, ui::ISlotsTutorialManager& tutorial,
                                     ui::IFelganDialogDisplayer& awards)
    : events_(events),
      player_(player),
      unlockables_(unlockables),
      analytics_(analytics),
      router_(router),
      actions_(actions),
      dialogs_(dialogs),
      interruptions_(interruptions),
      rootElements_(rootElements),
      tutorial_(tutorial),
      awards_(awards),
      tasks_(runner) {
  subscriptions_ += replies.At(network::CommonStep::LevelUp).AddListener([this](const auto& common, DateTime) {
    // With an actual level of 12, a reply for level 11 is dropped, while one for 12 still passes.
    if (common.levelUpEvent->level < player_.ActualLevel()) return;  // overtaken by a later reply
    LevelUp(*common.levelUpEvent, common.nextLevelInfo, common.balances.value_or(network::NewBalances()),
            GiftsIn(common));
  });
  // Emptying the slot also discards the levelUpSignal that was held back for it, so nothing of the
  // old state is announced after the reset.
  subscriptions_ += events.resetPlayerStateSignal.AddListener([this] {
    ClearPendingLevelUp();
    tutorial_.SetShouldShowBetlineTutorial(false);
  });
}

void LevelUpController::LevelUp(const LevelInfo& newLevelInfo, const std::optional<LevelInfo>& nextLevelInfo,
                                const Balances& balances, network::AwardInfo gifts) {
  const int level = newLevelInfo.level;
  // Stored before the dispatch, so that a listener that asks the player manager finds the new
  // level info.
  player_.SetLevelInfo(newLevelInfo, nextLevelInfo);
  events_.updatedUserLevelSignal.Dispatch(level);
  const std::vector<UnlockableItemInfo> betLines = unlockables_.GetUnlockingBetLines(level);
  // A single bet line with hideTutorial turns the tutorial off for the whole level. A level
  // without bet lines clears the flag too.
  tutorial_.SetShouldShowBetlineTutorial(!betLines.empty() &&
                                         std::ranges::none_of(betLines, &UnlockableItemInfo::hideTutorial));
  analytics_.LogLevelUp(level, balances);

  const std::vector<UnlockableItemInfo> items = unlockables_.GetAllUnlockedItems(level);
  // Only the first unlocked item counts: its key goes into the overlay, and its actions are the
  // ones deferred.
  const UnlockableItemInfo* item = items.empty() ? nullptr : &items.front();
  const sequencer::EventParamsOverlay overlay = MakeOverlay(
      level, balances, item ? std::optional(item->key) : std::nullopt, unlockables_.GetUnlockingBetLine(level));
  player_.UpdatePlayerLevel();
  // Gifts alone are enough to make the level pending; its action list then stays empty.
  if ((item && item->unlockActions) || !gifts.items.empty()) {
    pending_ = PendingLevelUp{{}, overlay, level, balances, std::move(gifts)};
    if (item && item->unlockActions) pending_->actions = *item->unlockActions;
  }
  if (pending_) {
    events_.pendingLevelUnlock.Dispatch(level);
  } else {
    events_.levelUpSignal.Dispatch(level, balances);
  }
  events_.unlockedGameSignal.Dispatch();
  tasks_.Start(CoPresent(overlay));
}

// LevelUp doesn't wait for this task, so levels in quick succession can have several of them
// waiting. Each owns its overlay.
Task<> LevelUpController::CoPresent(sequencer::EventParamsOverlay overlay) {
  co_await Until([this] { return interruptions_.IsScreenFree(); });
  co_await rootElements_.FastForwardEvent(kLevelUpEvent);  // of an earlier level
  co_await rootElements_.PlayEvent(kLevelUpEvent, std::move(overlay));
}

TaskHandle LevelUpController::DoPendingLevelUp() {
  if (!pending_) return {};
  // The slot is emptied before the task starts, so a second call returns an empty handle instead
  // of repeating the actions, and HasPendingLevelUp is already false while they run.
  return tasks_.Start(CoDoCustomUnlocks(*std::exchange(pending_, std::nullopt)));
}

Task<> LevelUpController::CoDoCustomUnlocks(PendingLevelUp levelUp) {
  // The actions share one init data object, whose overlay gives each of them the same level and
  // awards.
  const auto initData = std::make_shared<sequencer::InitData>(sequencer::InitData{.baseData = levelUp.overlay});
  for (const sequencer::EventActionConfig& config : levelUp.actions) {
    TaskHandle action;
    // An action that can't be created or started is logged and leaves the handle empty, so the
    // remaining actions, the gifts and the final signal still get their turn.
    try {
      action = router_.StartAction(actions_.CreateEventAction(config).WithInitData(initData));
    } catch (const std::exception& error) {
      QvLog::LogError("An unlock action of level {} failed: {}", levelUp.level, error.what());
    }
    co_await action;
  }
  TaskHandle gifts;
  if (!levelUp.gifts.items.empty()) gifts = awards_.ShowAward(ui::AwardDialogType::FelganAward, levelUp.gifts);
  // The body runs at least once, so a level without gifts also waits for a frame and a drain
  // before the signal.
  do {  // each container of the gifts queues its own dialog
    co_await NextFrame();
    co_await dialogs_.DrainSuppressionQueue();
  } while (gifts.IsRunning());
  // This is the signal that LevelUp replaced with pendingLevelUnlock; its listeners hear of the
  // level only after the unlocks.
  events_.levelUpSignal.Dispatch(levelUp.level, levelUp.balances);
}

}  // namespace velkor::meta
