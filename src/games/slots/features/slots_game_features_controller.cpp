/*
 * Maps the stages of a spin to moments of the choreographer, and adds the work that some stages
 * need besides. Most stages pass straight through. The intro first updates the sticky symbols, the
 * stage before the win celebration runs a fixed chain of presentations, and the one after it is
 * dropped when the slot is being left.
 */
#include "games/slots/features/slots_game_features_controller.h"

#include "games/slots/features/slots_choreographer.h"
#include "games/slots/features/sticky/sticky_symbols_controller.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/machine_interfaces.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/wins/fill_payline_controller.h"

namespace velkor::slots {

// Free spins and jackpots come as Lazy, so they are resolved when first used and not while this
// object is built.
SlotsGameFeaturesController::SlotsGameFeaturesController(CoroutineRunner& runner, SlotsChoreographer& choreographer,
                                                         const BasicSlotsModel& model,
                                                         const LatestSpinSource& latestSpin,
                                                         Lazy<IFreeSpinsController> freeSpins,
                                                         Lazy<IProgressiveSlotsController> jackpots,
                                                         FillPaylineController& fillPaylines,
                                                         StickySymbolsController& stickySymbols)
    : choreographer_(choreographer),
      model_(model),
      latestSpin_(latestSpin),
      freeSpins_(freeSpins),
      jackpots_(jackpots),
      fillPaylines_(fillPaylines),
      stickySymbols_(stickySymbols),
      tasks_(runner) {}

TaskHandle SlotsGameFeaturesController::Intro() {
  // Done before the choreography starts, so the intro's features run with the sticky symbols
  // already updated.
  stickySymbols_.Update();
  return choreographer_.Execute(SlotsMoment::Intro);
}

TaskHandle SlotsGameFeaturesController::PreSpinStart() { return choreographer_.Execute(SlotsMoment::PreSpinStart); }

TaskHandle SlotsGameFeaturesController::PostSpinStart() { return choreographer_.Execute(SlotsMoment::PostSpinStart); }

TaskHandle SlotsGameFeaturesController::ReceivedSpinResult() {
  return choreographer_.Execute(SlotsMoment::ReceivedSpinResult);
}

TaskHandle SlotsGameFeaturesController::PreSpinStop() { return choreographer_.Execute(SlotsMoment::PreSpinStop); }

TaskHandle SlotsGameFeaturesController::PostSpinStop() { return choreographer_.Execute(SlotsMoment::PostSpinStop); }

TaskHandle SlotsGameFeaturesController::PreWinCelebration() { return tasks_.Start(CoPreWinCelebration()); }

TaskHandle SlotsGameFeaturesController::PostWinCelebration() {
  // Returns an empty handle while exiting: no task is started and nothing is presented.
  if (model_.CurrentSpinState() == SpinState::Exit) return {};
  return choreographer_.Execute(SlotsMoment::PostWinCelebration);
}

// Looks at the choreography alone and not at the Exit state that PostWinCelebration checks.
bool SlotsGameFeaturesController::PostWinCelebrationIsInstant() {
  return choreographer_.IsInstant(SlotsMoment::PostWinCelebration);
}

// Each part is awaited, so the presentations never overlap: jackpots, the configured features, the
// early free spin celebration, then the payline fill. The check only logs and delays nothing. It
// reads the latest spin, so the result has to be in before this stage is called.
Task<> SlotsGameFeaturesController::CoPreWinCelebration() {
  choreographer_.CheckFeaturesOf(latestSpin_.Events());
  co_await jackpots_->Celebrate();
  co_await choreographer_.Execute(SlotsMoment::PreWinCelebration);
  co_await freeSpins_->EarlyFreeSpinCelebration();
  co_await fillPaylines_.CheckAndExecuteFillPayline();
}

}  // namespace velkor::slots
