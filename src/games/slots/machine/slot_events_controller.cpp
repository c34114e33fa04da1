/*
 * Turns changes in a slot's state into sequencer events and keeps the timer that makes the slot
 * idle. CoDoInitEvents runs the opening events, and Init then subscribes to the signals that drive
 * the rest. A change of spin state restarts or stops the countdown, whose end sets the idle flag
 * in the model; the idle signal in turn updates the spin button and raises the event. CleanUp ends
 * both the countdown and the subscriptions.
 */
#include "games/slots/machine/slot_events_controller.h"

#include "games/core/context/game_initializer.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "games/slots/reels/symbol_map_swap_controller.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

using enum BasicSlotsEvent;

SlotEventsController::SlotEventsController(Dependencies services, BasicSlotsModel& model,
                                           sequencer::IEventExecutor& events, SlotsCommonEventParamsFactory& params,
                                           CoroutineRunner& runner)
    : services_(services), model_(model), events_(events), params_(params), tasks_(runner) {}

Task<> SlotEventsController::CoDoInitEvents() {
  auto& initializer = services_.Get<games::GameInitializer>();
  if (initializer.GetInitSetting().initSequence.empty()) co_return;
  co_await initializer.Init();
  if (!events_.HasEvent(SymbolInit)) co_return;
  // Each cell's event is awaited before the next one starts, so the cells are initialised one
  // after another.
  for (const SymbolCoordinate cell : model_.GetAllSymbolCoordinates()) {
    co_await events_.DoEvent(SymbolInit, params_.CreateSymbolEventParams(cell, EnumName(SymbolInit)));
  }
}

void SlotEventsController::Init() {
  auto& signals = services_.Get<BasicSlotsSignals>();
  subscriptions_ += signals.popsicleOpenedSignal.AddListener([this] { events_.DoEvent(PopsicleOpen); });
  subscriptions_ += signals.popsicleClosedSignal.AddListener([this] { events_.DoEvent(PopsicleClose); });
  subscriptions_ += services_.Get<SharedSlotSignals>().betChangedSignal.AddListener(
      [this](int oldTier, int) { OnBetTierChanged(oldTier); });
  subscriptions_ +=
      signals.spinStateChangedSignal.AddListener([this](SpinState, SpinState state) { OnSpinStateChanged(state); });
  subscriptions_ += signals.idleChangedSignal.AddListener([this](bool, bool isIdle) {
    services_.Get<SpinButtonController>().SetIsIdle(isIdle);
    events_.DoEvent(isIdle ? IdleStart : IdleEnd);
  });
}

void SlotEventsController::CleanUp() {
  // A countdown left running would still set the model idle after the slot has closed.
  tasks_.StopAll();
  subscriptions_.Clear();
}

void SlotEventsController::OnBetTierChanged(int oldTier) {
  // The symbols are swapped before the event is raised, so its actions start after that call.
  services_.Get<SymbolMapSwapController>().SwapSymbols();
  const auto params = params_.CreateEventParams(EnumName(BetTierChanged));
  params->previousBetTier = oldTier;
  events_.DoEvent(BetTierChanged, params);
}

void SlotEventsController::OnSpinStateChanged(SpinState state) {
  // Any state change cancels the countdown, so it measures one unbroken wait for input.
  tasks_.StopAll();
  if (state == SpinState::Spinning) model_.SetIdle(false);
  const int idleTime = services_.Get<ISource<BasicSlotsConfig>>().Get().spinButton->idleTime;
  // The setting is in milliseconds: 30000 waits 30 seconds. Zero or less turns idling off.
  if (state == SpinState::WaitingForInput && idleTime > 0) tasks_.Start(CoBecomeIdle(idleTime / 1000.0));
}

Task<> SlotEventsController::CoBecomeIdle(double seconds) {
  co_await Seconds(seconds);
  model_.SetIdle(true);
}

}  // namespace velkor::slots
