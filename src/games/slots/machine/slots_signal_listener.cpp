/*
 * Forwards three signals of the open slot to an element's own event executor. Each listener first
 * checks that the element has the event, so params are built just for events that will be played.
 */
#include "games/slots/machine/slots_signal_listener.h"

#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/wins/win_event_params.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

void SlotsSignalListenerBindingModule::OnInit() {
  auto& signals = GetInstance<SharedSlotSignals>();
  auto& events = GetInstance<sequencer::IEventExecutor>();
  auto& factory = GetInstance<sequencer::ICommonEventParamsFactory>();

  subscriptions_ += signals.spinStartedSignal.AddListener([&events] {
    if (events.HasEvent("SpinStarted")) events.DoEvent("SpinStarted");
  });
  // The handle is returned to the signal so that the celebration can wait for the element's event.
  // An element without the event returns an empty handle and holds nothing up.
  subscriptions_ += signals.winCelebrationSignal.AddListener([&events, &factory](const WinEventParams& win) {
    if (!events.HasEvent("PreWinCelebration")) return TaskHandle();
    const auto params = factory.CreateEventParams();
    params->winCelebrationTier = win.winCelebrationTier;
    params->scatterTotalWinnings = win.scatterTotalWinnings;
    params->totalWinnings = win.totalWinnings;
    return events.DoEvent("PreWinCelebration", params);
  });
  // Both tiers are passed on: a change from 2 to 3 gives a previousBetTier of 2 and a
  // currentBetTier of 3.
  subscriptions_ += signals.betChangedSignal.AddListener([&events, &factory](int previous, int current) {
    if (!events.HasEvent("BetChanged")) return;
    const auto params = factory.CreateEventParams();
    params->previousBetTier = previous;
    params->currentBetTier = current;
    events.DoEvent("BetChanged", params);
  });
}

}  // namespace velkor::slots
