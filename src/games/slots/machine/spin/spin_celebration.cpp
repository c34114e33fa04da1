#include "games/slots/machine/spin/spin_celebration.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/features/slots_game_features_controller.h"
#include "games/slots/machine/bet_bar/new_popsicle.h"
#include "games/slots/machine/slot_bonus_games.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/slot_consumables.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/wins/win_celebrator.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/hud/currency_claimer.h"

namespace velkor::slots {

namespace {

constexpr double kLongestLoading = 2;  // of a dialog, before the slot goes on

Decimal JackpotWinnings(const games::ReelSpinEvents& events) {
  Decimal sum;
  if (const auto* event = events.Find<games::ProgressiveWinSpinEventData>()) {
    for (const auto& entry : event->progressiveWins) {
      if (entry.jackpotWon) sum += entry.amountWon.value_or(0);
    }
  }
  return sum;
}

/// A quest's own progress is shown beside the reels.
bool HasBroughtNews(const LatestSlotsSpin& spin) {
  const games::ReelSpinEvents& events = spin.reelSpinEvents;
  return spin.totalWinnings > 0 || JackpotWinnings(events) > 0 || !spin.freeSpinStates.empty() ||
         events.ContainsEvent(games::SpinEventType::BonusGame) ||
         events.ContainsEvent(games::SpinEventType::TumblingReel) ||  // its last step shows the cascade's sum
         std::ranges::any_of(events.GetAll<games::QuestSpinEventData>(), [](const games::QuestSpinEventData* event) {
           return event->completed || event->ended || !event->milestonesCompleted.empty();
         });
}

}  // namespace

void SpinCelebration::SpinStarted() {
  winSoFar_ = 0;
  HoldDialogsBack();
}

void SpinCelebration::HoldDialogsBack() {
  dialogsHeldBack_ = services_.Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(ui::DialogPriority::WARNING);
}

void SpinCelebration::BookWin() {
  HoldDialogsBack();  // a cascade that goes on after a restart hasn't begun with a spin
  const Decimal won = latestSpin_.Get().totalWinnings, boosted = services_.Get<ISlotConsumables>().GetBoostedChips();
  claim_ = services_.Get<ui::ICurrencyClaimer>().Claim(network::MetaCurrencyTypes::Chips, won + boosted);
  if (won > 0) winSoFar_ += boosted;  // or else it is a part of a lost bet
}

Task<> SpinCelebration::CoCelebrate() {
  const std::shared_ptr<const LatestSlotsSpin> spin = latestSpin_.Share();
  if (HasBroughtNews(*spin)) co_await services_.Get<ui::Interruptions>().CoClearScreen();
  spinButton_.PreWinCelebration();
  co_await features_.PreWinCelebration();
  co_await services_.Get<WinCelebrator>().CelebrateWin(*spin);

  spinButton_.PostWinCelebration();
  winSoFar_ += spin->totalWinnings + JackpotWinnings(spin->reelSpinEvents);
  services_.Get<NewPopsicle>().ShowLastWin(winSoFar_);
  claim_.End();
  const bool hasWonBonusGame = spin->reelSpinEvents.ContainsEvent(games::SpinEventType::BonusGame);
  const bool hasWonSubGame = services_.Get<SlotBonusGames>().HasWonSubGame(spin->reelSpinEvents);
  if (!hasWonSubGame) co_await services_.Get<IQuestSlotsController>().Celebrate(hasWonBonusGame);
  co_await features_.PostWinCelebration();
  if (!hasWonSubGame && !spin->tumbleState.isTumbling) co_await CoLetDialogsOpen(hasWonBonusGame);
}

/// Before the slot goes on by itself; after other spins they open when it has finished. Amid free spins, whose total is
/// still to come, only those that the player has asked for. One that is still loading then waits for the next time.
Task<> SpinCelebration::CoLetDialogsOpen(bool bonusGameFollows) {
  const auto& freeSpins = services_.Get<FreeSpinsModel>();
  const bool isAmidFreeSpins = freeSpins.CurrentState().NextSpinIsFree() || freeSpins.NewState().NextSpinIsFree();
  if (!isAmidFreeSpins && !bonusGameFollows) co_return;
  auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  dialogsHeldBack_ =
      isAmidFreeSpins ? dialogs.SuppressDialogsUnderPriority(ui::DialogPriority::PURCHASE) : Subscription();
  const auto& runner = services_.Get<CoroutineRunner>();
  for (double end = runner.Time() + kLongestLoading; dialogs.IsDialogDue() && runner.Time() < end;
       co_await NextFrame()) {
    if (dialogs.IsDialogVisible()) end = runner.Time() + kLongestLoading;
  }
  HoldDialogsBack();
}

void SpinCelebration::Skip() {
  if (!services_.Get<WinCelebrator>().Skip()) spinButton_.OnSkipPressed();
}

Task<> SpinCelebration::CoShowConsequences() {
  co_await services_.Get<IQuestSlotsController>().Celebrate(false);
  co_await CoLetDialogsOpen(false);
}

void SpinCelebration::Finish() { dialogsHeldBack_.End(); }

void SpinCelebration::Cancel() {
  claim_.End();
  dialogsHeldBack_.End();
}

}  // namespace velkor::slots
