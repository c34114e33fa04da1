/*
 * Moves the spin mode between manual, automatic and turbo, and keeps the spin button, the screen's
 * sleep setting and the analytics in step with it. Save and Restore carry automatic play across a
 * visit to another game through a shared bet tier state.
 */
#include "games/slots/machine/spin/auto_play_controller.h"

#include "config/client_meta_config.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/server_game_id.h"
#include "games/slots/machine/basic_slots_bi_logger.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/automatic_plays_model.h"
#include "ui/client_config_loader.h"
#include "ui/navigation/i_view_manager.h"

namespace velkor::slots {

bool AutoPlayController::PlaysAutomatically() const { return mode_.PlaysAutomatically(); }

// With turbo enabled the modes run Manual, Auto, Turbo, Manual; without it Turbo is skipped. The
// step back to Manual goes through Cancel, which logs it.
void AutoPlayController::Toggle() {
  const SpinMode current = mode_.GetSpinMode();
  const bool hasTurbo = services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().turboEnabled;
  if (current == SpinMode::Turbo || (current == SpinMode::Auto && !hasTurbo)) return Cancel();
  mode_.ChangeSpinMode(current == SpinMode::Manual ? SpinMode::Auto : SpinMode::Turbo);
  spinButton_.OnSpinModeChanged();
  // Going from Auto to Turbo must not take a second hold on the screen. Ending the subscription in
  // SetManual lets it sleep again.
  if (!screenAwake_) {
    auto& views = services_.Get<ui::IViewManager>();
    views.SetScreenSleepMode(true);
    screenAwake_ = Subscription([&views] { views.SetScreenSleepMode(false); });
  }
  analytics_.LogFirstAutoSpin();
}

void AutoPlayController::SetManual() {
  mode_.ChangeSpinMode(SpinMode::Manual);
  spinButton_.OnSpinModeChanged();
  screenAwake_.End();
}

void AutoPlayController::Cancel() {
  SetManual();
  analytics_.LogCancelAutoSpin();
}

void AutoPlayController::Save() {
  if (!PlaysAutomatically()) return;
  services_.Get<games::BasicSlotsBetTierState>().autoSpinningGameId = services_.Get<games::ServerGameId>().Get();
}

void AutoPlayController::Restore() {
  // The saved id is cleared even when it belongs to another game, so it is used at most once.
  // Toggle takes one step, so a slot in Manual resumes in Auto, even after Turbo.
  const auto gameId = std::exchange(services_.Get<games::BasicSlotsBetTierState>().autoSpinningGameId, std::nullopt);
  if (gameId && *gameId == services_.Get<games::ServerGameId>().Get()) Toggle();
}

}  // namespace velkor::slots
