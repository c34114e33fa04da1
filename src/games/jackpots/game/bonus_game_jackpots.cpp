/*
 * Celebrates the jackpots won in a bonus game. A win arrives either as the award of a choice or as
 * an event among the spin's events, and both paths lead to CoCelebrate, which logs the win, claims
 * the chips and lets the controller play the show. The celebrations run as tasks of this object,
 * so CleanUp can stop them midway. Most other calls are passed on to the controller.
 */
#include "games/jackpots/game/bonus_game_jackpots.h"

#include "framework/source.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/core/i_bet_model.h"
#include "games/core/spins/reel_spin_events.h"
#include "games/core/spins/spin_event_data.h"
#include "games/core/win_celebration_resolver.h"
#include "games/jackpots/game/progressive_controller.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "ui/hud/currency_claimer.h"

namespace velkor::jackpots {

namespace {

bool IsJackpot(const bonus::BonusGameChoice& choice) { return choice.award.type == games::AwardType::ProgressiveChips; }

}  // namespace

TaskHandle BonusGameJackpots::Init() { return controller_.Init(); }

bool BonusGameJackpots::IsProgressiveOn(int bettingTier) const {
  // The first test also guards the second, since Config() is null in a game without a jackpot
  // document.
  return controller_.IsProgressiveEnabled() && !controller_.Config()->GetActivePoolIds(bettingTier).empty();
}

void BonusGameJackpots::UpdateProgressiveState(const Json& pools) {
  services_.Get<ProgressivesMetaModel>().UpdateProgressiveState(pools);
}

TaskHandle BonusGameJackpots::Celebrate(const bonus::BonusGameChoice& choice) {
  // A choice brings no tier, so the controller leaves that parameter alone. For other awards the
  // caller gets an empty handle.
  return IsJackpot(choice) ? tasks_.Start(CoCelebrate(choice.award.id, choice.award.value, std::nullopt))
                           : TaskHandle();
}

void BonusGameJackpots::OnPostWinCelebration(const bonus::BonusGameChoice& choice) {
  if (IsJackpot(choice)) controller_.Raise(ProgressivesEvent::JackpotPostWinCelebration);
}

const games::ProgressiveWinSpinEventData* BonusGameJackpots::FindWinEvent() const {
  const auto& events = services_.Get<ISource<games::ReelSpinEvents>>();
  // Null both when no events are set and when they hold no jackpot win.
  return events.IsSet() ? events.Get().Find<games::ProgressiveWinSpinEventData>() : nullptr;
}

TaskHandle BonusGameJackpots::Celebrate() {
  // The coroutine takes the event by value, so it doesn't depend on the source still holding these
  // events after a suspension.
  return FindWinEvent() ? tasks_.Start(CoCelebrateAll(*FindWinEvent())) : TaskHandle();
}

void BonusGameJackpots::OnPostWinCelebration() {
  if (FindWinEvent()) controller_.Raise(ProgressivesEvent::JackpotPostWinCelebration);
}

Task<> BonusGameJackpots::CoCelebrateAll(games::ProgressiveWinSpinEventData event) {
  bool isCelebrating = true;  // until the first entry that wasn't won
  for (const auto& win : event.progressiveWins) {
    // Once false, this stays false. For entries won, won, not won, won, the first two are
    // celebrated, the third is skipped and the fourth is only logged and claimed.
    isCelebrating &= win.jackpotWon;
    const Decimal amount = win.amountWon.value_or(0);
    if (isCelebrating) {
      // The tier goes by the win relative to the bet: 500 won on a total bet of 20 gives 25.
      const auto multiplier = static_cast<float>((amount / services_.Get<games::IBetModel>().TotalBet()).ToDouble());
      co_await CoCelebrate(win.poolId, amount, services_.Get<games::WinCelebrationResolver>().GetTier(multiplier));
    } else if (win.jackpotWon) {
      controller_.LogWin(win.poolId, amount);
      services_.Get<ui::ICurrencyClaimer>().Claim(network::MetaCurrencyTypes::Chips, amount).End();
    }
  }
}

Task<> BonusGameJackpots::CoCelebrate(std::string poolId, Decimal amount, std::optional<std::string> tier) {
  controller_.LogWin(poolId, amount);
  // Kept in a local so that the claim lasts until the show is over.
  const Subscription claim = services_.Get<ui::ICurrencyClaimer>().Claim(network::MetaCurrencyTypes::Chips, amount);
  co_await controller_.CoCelebrate(poolId, amount, tier);
}

TaskHandle BonusGameJackpots::Outro() { return controller_.Outro(); }

void BonusGameJackpots::CleanUpListener() { controller_.CleanUpListener(); }

void BonusGameJackpots::CleanUp() {
  tasks_.StopAll();
  controller_.CleanUp();
}

}  // namespace velkor::jackpots
