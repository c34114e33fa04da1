/*
 * Keeps a spin's jackpot wins until they can be celebrated. SpinStarted takes a refresh hold and
 * drops old wins, HandleLatestSpin queues the new ones with a claim on their chips, and Celebrate
 * plays them in turn before it ends the hold. CleanUp can cut in at any time and ends the hold as
 * well.
 */
#include "games/jackpots/game/slot_jackpot_wins.h"

#include "engine/scene/game_object.h"
#include "games/core/spins/spin_event_data.h"
#include "games/jackpots/pools/progressive_pool_counter_view.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/machine_interfaces.h"
#include "ui/hud/currency_claimer.h"

namespace velkor::jackpots {

namespace {

constexpr double kBlinkSeconds = 0.25;

}  // namespace

void SlotJackpotWins::SpinStarted() {
  refreshHold_ = meta_.HoldRefresh();
  wins_.clear();
  symbols_.ResetSpin();
}

void SlotJackpotWins::HandleLatestSpin() {
  const auto* event = services_.Get<slots::LatestSpinSource>().Events().Find<games::ProgressiveWinSpinEventData>();
  if (!event) return;
  auto& claimer = services_.Get<ui::ICurrencyClaimer>();
  for (const auto& entry : event->progressiveWins) {
    // IsWon also requires an amount, which is why it can be dereferenced below.
    if (ProgressiveReelSymbols::IsWon(entry))
      wins_.push_back(
          {entry.poolId, *entry.amountWon, claimer.Claim(network::MetaCurrencyTypes::Chips, *entry.amountWon)});
  }
  symbols_.Place(*event);
}

TaskHandle SlotJackpotWins::Celebrate() {
  if (!wins_.empty()) return tasks_.Start(CoCelebrate());
  // With no win the new pool values go in at once; otherwise CoCelebrate applies them after a win
  // has played.
  ApplyLatestPools();
  refreshHold_.End();
  return {};
}

void SlotJackpotWins::ApplyLatestPools() {
  meta_.UpdateProgressiveState(services_.Get<slots::LatestSpinSource>().Get().progressivePools);
}

Task<> SlotJackpotWins::CoCelebrate() {
  while (!wins_.empty()) {
    // Taken off the queue before the first wait, so clearing `wins_` meanwhile doesn't touch this
    // win.
    Win win = std::move(wins_.front());
    wins_.pop_front();
    controller_.LogWin(win.poolId, win.amount);
    const TaskHandle blinking = tasks_.Start(CoBlinkCounter(win.poolId, win.amount));
    co_await symbols_.CoPlayWon();
    co_await controller_.CoCelebrate(win.poolId, win.amount);
    win.claim.End();
    co_await symbols_.CoPlayDie();
    ApplyLatestPools();
    // Stopped before the counter is shown again, or the next blink could hide it.
    blinking.Stop();
    if (GameObject* counter = controller_.GetCounterGameObjectForPool(win.poolId)) {
      counter->SetActive(true);
      counter->GetOrAddComponent<ProgressivePoolCounterView>().Enable();
    }
    controller_.Raise(ProgressivesEvent::JackpotPostWinCelebration);
  }
  refreshHold_.End();
  services_.Get<slots::IBasicSlotsController>().SetManualPlayMode();
}

Task<> SlotJackpotWins::CoBlinkCounter(std::string poolId, Decimal amount) {
  const Ref<GameObject> counter = controller_.GetCounterGameObjectForPool(poolId);
  if (counter) counter->GetOrAddComponent<ProgressivePoolCounterView>().Disable(amount);
  // Shown for 0.25 s, then hidden for 0.25 s, until the task is stopped or `counter` becomes null.
  for (bool isShown = true; counter; isShown = !isShown) {
    counter->SetActive(isShown);
    co_await Seconds(kBlinkSeconds);
  }
}

void SlotJackpotWins::CleanUp() {
  tasks_.StopAll();
  refreshHold_.End();
  wins_.clear();
}

}  // namespace velkor::jackpots
