/*
 * Claims the chips of the latest result, celebrates them and then ends the claim, while dialogs
 * under a priority are held back. A spin resets the running sum and its tumbles add to it, so the
 * last-win display covers the whole cascade. A result has to be booked before it is celebrated,
 * because the celebration ends the claim that the booking made. `Finish` frees the dialogs alone,
 * and `Cancel` ends the claim as well.
 */
#include "games/slots/machine/spin/spin_celebration.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/features/slots_game_features_controller.h"
#include "games/slots/machine/bet_bar/new_popsicle.h"
#include "games/slots/machine/slot_bonus_games.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/slot_consumables.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/wins/win_celebrator.h"
#include "ui/dialogs/interruptions.h"
#include "ui/hud/currency_claimer.h"

namespace velkor::slots {

using enum ui::DialogsHeldBackBy;

namespace {

constexpr double kLongestLoading = 2;  // of a dialog, before the slot goes on

// Entries without a won jackpot are skipped, and a won one without an amount counts as 0: won 500,
// not won 200 and won without an amount give 500.
Decimal JackpotWinnings(const games::ReelSpinEvents& events) {
  Decimal sum;
  if (const auto* event = events.Find<games::ProgressiveWinSpinEventData>()) {
    for (const auto& entry : event->progressiveWins) {
      if (entry.jackpotWon) sum += entry.amountWon.value_or(0);
    }
  }
  return sum;
}

/// Its mere progress is shown beside the reels.
bool HasQuestResult(const games::ReelSpinEvents& events) {
  return std::ranges::any_of(events.GetAll<games::QuestSpinEventData>(), [](const games::QuestSpinEventData* event) {
    return event->completed || event->ended || !event->milestonesCompleted.empty();
  });
}

// Decides whether the celebration waits for a free screen first. A loss that merely moves a quest
// on doesn't wait.
bool HasBroughtNews(const LatestSlotsSpin& spin) {
  const games::ReelSpinEvents& events = spin.reelSpinEvents;
  return spin.totalWinnings > 0 || JackpotWinnings(events) > 0 || !spin.freeSpinStates.empty() ||
         events.ContainsEvent(games::SpinEventType::BonusGame) ||
         events.ContainsEvent(games::SpinEventType::TumblingReel) ||  // its last step shows the cascade's sum
         HasQuestResult(events);
}

}  // namespace

void SpinCelebration::SpinStarted() {
  winSoFar_ = 0;
  HoldDialogsBack(Spin);
}

void SpinCelebration::HoldDialogsBack(ui::DialogsHeldBackBy who) {
  dialogsHeldBack_ = services_.Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(who);
}

void SpinCelebration::BookWin() {
  HoldDialogsBack(Spin);  // a cascade that goes on after a restart hasn't begun with a spin
  const Decimal won = latestSpin_.Get().totalWinnings, boosted = services_.Get<ISlotConsumables>().GetBoostedChips();
  claim_ = services_.Get<ui::ICurrencyClaimer>().Claim(network::MetaCurrencyTypes::Chips, won + boosted);
  // With 100 won and 20 boosted the claim is 120; 20 is added here and 100 in `CoCelebrate`. With
  // nothing won the claim is 20 and the sum stays as it was.
  if (won > 0) winSoFar_ += boosted;  // or else it is a part of a lost bet
}

Task<> SpinCelebration::CoCelebrate() {
  // The awaits below span frames, so the celebration keeps its own share of the spin.
  const std::shared_ptr<const LatestSlotsSpin> spin = latestSpin_.Share();
  auto& interruptions = services_.Get<ui::Interruptions>();
  if (HasBroughtNews(*spin)) co_await interruptions.CoWaitForFreeScreen();
  spinButton_.PreWinCelebration();
  co_await features_.PreWinCelebration();
  co_await services_.Get<WinCelebrator>().CelebrateWin(*spin);

  spinButton_.PostWinCelebration();
  winSoFar_ += spin->totalWinnings + JackpotWinnings(spin->reelSpinEvents);
  services_.Get<NewPopsicle>().ShowLastWin(winSoFar_);
  claim_.End();
  // After a won bonus game the quests are left to `ShowQuests`.
  if (!services_.Get<SlotBonusGames>().HasWonSubGame(spin->reelSpinEvents)) {
    // A panel may have opened since.
    if (HasQuestResult(spin->reelSpinEvents)) co_await interruptions.CoWaitForFreeScreen();
    co_await services_.Get<IQuestSlotsController>().Celebrate(
        spin->reelSpinEvents.ContainsEvent(games::SpinEventType::BonusGame));
  }
  co_await features_.PostWinCelebration();
}

/// One that is still loading after some time waits for the next occasion.
Task<> SpinCelebration::CoLetDialogsOpen(bool letsAllOpen) {
  co_await services_.Get<ui::Interruptions>().CoWaitForFreeScreen();
  letsAllOpen ? dialogsHeldBack_.End() : HoldDialogsBack(Player);
  const auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  const auto& runner = services_.Get<CoroutineRunner>();
  // Without a visible dialog this gives up after 2 seconds, and a visible one moves the end on: if
  // last seen at 11.5, it allows until 13.5.
  for (double end = runner.Time() + kLongestLoading; dialogs.IsDialogDue() && runner.Time() < end;
       co_await NextFrame()) {
    if (dialogs.IsDialogVisible()) end = runner.Time() + kLongestLoading;
  }
  HoldDialogsBack(Spin);
}

void SpinCelebration::Skip() {
  // When the celebrator returns false, the press goes to the spin button.
  if (!services_.Get<WinCelebrator>().Skip()) spinButton_.OnSkipPressed();
}

TaskHandle SpinCelebration::ShowQuests() { return services_.Get<IQuestSlotsController>().Celebrate(false); }

void SpinCelebration::Finish() { dialogsHeldBack_.End(); }

void SpinCelebration::Cancel() {
  claim_.End();
  dialogsHeldBack_.End();
}

}  // namespace velkor::slots
