/*
 * Carries one spin or tumble through its steps and tells the caller whether there was a result to
 * go on from. A spin sends its request and starts the reels side by side, then takes in the reply,
 * stops the reels and celebrates. A tumble takes a reply from the requester's queue and goes on to
 * the celebration without starting or stopping the reels here. Whenever a result announces another
 * tumble, its request is queued before the celebration, which shortens the wait for it.
 */
#include "games/slots/machine/spin/spin_flow.h"

#include "games/core/basic_slots_bet_tier_state.h"
#include "games/slots/features/slots_game_features_controller.h"
#include "games/slots/machine/basic_slots_bi_logger.h"
#include "games/slots/machine/spin/free_spins_controller.h"
#include "games/slots/machine/spin/spin_celebration.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/slot_consumables.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/slots_response_requester.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/reels/reel_events_controller.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "games/slots/reels/stopping/spin_timer.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

SpinFlow::SpinFlow(Dependencies services, BasicSlotsModel& model, BasicSlotsSignals& signals,
                   SlotsResponseRequester& requester, SpinCelebration& celebration, TumbleStateModel& tumbles,
                   ReelsView& reels, ISlamStopController& slamStop, SlotsGameFeaturesController& features,
                   SpinButtonController& spinButton, sequencer::IEventExecutor& events, BasicSlotsBILogger& analytics,
                   CoroutineRunner& runner)
    : services_(services),
      model_(model),
      signals_(signals),
      requester_(requester),
      celebration_(celebration),
      tumbles_(tumbles),
      reels_(reels),
      slamStop_(slamStop),
      features_(features),
      spinButton_(spinButton),
      events_(events),
      analytics_(analytics),
      tasks_(runner) {}

void SpinFlow::Init() {
  slamStop_.Init();
  services_.Get<SpinTimer>().Init();
}

Task<bool> SpinFlow::CoSpin(bool skipWindUp) {
  co_await CoStart();
  // The request leaves first. Its reply may arrive while the reels are still starting.
  const TaskHandle request = tasks_.Start(CoRequest());
  const TaskHandle starting = tasks_.Start(CoStartReels(skipWindUp));
  // A failed request becomes an exception again, which `SpinLoop` answers with a reload. A reply
  // that merely gives no result returns false and ends the routine quietly.
  if (co_await request == TaskOutcome::Failed) throw std::runtime_error("The spin's request has failed.");
  if (!hasResult_) co_return false;

  OnSpinResult();
  co_await CoStopReels();
  // If the start is still under way, its remaining steps, such as the `ReelsStart` event, must not
  // run once the reels have stopped.
  starting.Stop();
  co_await celebration_.CoCelebrate();
  services_.Get<ReelEventsController>().ReelStopped();
  co_return true;
}

Task<> SpinFlow::CoStart() {
  celebration_.SpinStarted();
  auto& shared = services_.Get<SharedSlotSignals>();
  services_.Get<WinningCombinationsController>().Clear();
  shared.initiateSpinSignal.Dispatch();
  model_.SetCurrentSpinState(SpinState::Spinning);
  services_.Get<SpinTriggeredConsumablesModel>().UpdateTriggeredConsumables();
  analytics_.LogSpinStarted();

  spinButton_.PreSpinStart();
  co_await features_.PreSpinStart();

  shared.spinStartedSignal.Dispatch();
  services_.Get<FreeSpinsController>().SpinStarted();
}

// The task's handle carries just the outcome, so the reply's verdict reaches `CoSpin` through
// `hasResult_`.
Task<> SpinFlow::CoRequest() { hasResult_ = co_await requester_.CoRequestSpin(); }

Task<> SpinFlow::CoStartReels(bool skipWindUp) {
  co_await reels_.CoStartSpin(skipWindUp);
  co_await services_.Get<IProgressiveSlotsController>().PostSpinStart();
  co_await features_.PostSpinStart();
  co_await events_.DoEvent(BasicSlotsEvent::ReelsStart);
  // Turbo slams the reels by the same path as a press of the button, once the start is through.
  if (services_.Get<AutomaticPlaysModel>().GetSpinMode() == SpinMode::Turbo) SlamStop();
}

void SpinFlow::OnSpinResult() {
  services_.Get<SymbolGroupCountEvents>().UpdateSymbolCounts();
  tumbles_.UpdateState();
  features_.ReceivedSpinResult();
  if (tumbles_.IsNextTumbling()) requester_.EnqueueTumble();  // it travels while the reels stop
  // A cascade counts as one spin here: a spin with three tumbles raises both counters by 1, as
  // `CoTumble` leaves them alone.
  ++model_.numSpinsThisSession;
  ++services_.Get<games::BasicSlotsBetTierState>().numSpins;
  celebration_.BookWin();
  signals_.latestResultReadySignal.Dispatch();
  analytics_.LogSpin(false);
}

Task<> SpinFlow::CoStopReels() {
  // A quick reply still leaves the reels turning for the minimum time.
  co_await services_.Get<SpinTimer>().CoWaitForMinimumSpinTime();
  co_await features_.PreSpinStop();
  co_await reels_.StopSpin();
  co_await features_.PostSpinStop();
  co_await events_.DoEvent(BasicSlotsEvent::ReelsStop);
  co_await services_.Get<ReelEventsController>().WaitForReelEvents();
}

Task<bool> SpinFlow::CoTumble() {
  // A slot that was opened or resumed in the middle of a cascade has requested nothing yet.
  if (!requester_.HasQueuedResponse()) requester_.EnqueueTumble();
  if (!co_await requester_.CoDequeueResponse()) co_return false;

  spinButton_.PreTumbleStart();
  signals_.latestResultReadySignal.Dispatch();
  // Asked after the reply has been taken, so each step queues its successor: the spin queues the
  // first tumble and the first queues the second. The last one queues nothing.
  if (tumbles_.IsNextTumbling()) requester_.EnqueueTumble();
  services_.Get<SymbolGroupCountEvents>().UpdateSymbolCounts();
  celebration_.BookWin();
  analytics_.LogSpin(true);
  co_await celebration_.CoCelebrate();
  co_return true;
}

void SpinFlow::SlamStop() {
  slamStop_.TriggerSlamStop();
  spinButton_.OnSlamStopPressed();
}

void SpinFlow::Cancel() {
  // This ends the request and the start of the reels. `CoSpin` itself runs in a task of
  // `SpinLoop`, which has stopped it or caught its exception before it calls this.
  tasks_.StopAll();
  celebration_.Cancel();
}

}  // namespace velkor::slots
