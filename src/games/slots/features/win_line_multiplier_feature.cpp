/*
 * Presents the multipliers of the latest spin as a sequence of events, with one set of parameters
 * for each multiplied cell. Execute starts the coroutine only if the model has a spin event, and
 * CreateSymbolParams reads that event when the Symbol step is reached.
 */
#include "games/slots/features/win_line_multiplier_feature.h"

#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/view_interfaces.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

TaskHandle WinLineMultiplierFeature::Execute(std::string_view serverEventId, const FeatureEvents& events) {
  return ShouldExecute(serverEventId) ? tasks_.Start(CoExecute(events)) : TaskHandle();
}

// Start and End share one parameters object, so what a sequence writes to it at the start is still
// there at the end.
Task<> WinLineMultiplierFeature::CoExecute(FeatureEvents events) {
  const auto params = params_.CreateEventParams();
  co_await executor_.DoEvent(events.GetEvent(FeatureEventKey::Start), params);
  co_await executor_.DoEvents(events.GetEvent(FeatureEventKey::Symbol), CreateSymbolParams());
  co_await executor_.DoEvent(events.GetEvent(FeatureEventKey::End), params);
}

std::vector<std::shared_ptr<sequencer::EventParams>> WinLineMultiplierFeature::CreateSymbolParams() {
  std::vector<std::shared_ptr<sequencer::EventParams>> all;
  // Asked for again, because Start has been awaited since Execute checked it; without an event the
  // list is empty.
  const games::WinLineMultiplierSpinEventData* event = multipliers_.GetSpinEvent();
  if (!event) return all;
  for (const auto& value : event->values) {
    // The reference stays valid when the vector grows, as the parameters live on the heap behind a
    // shared pointer.
    sequencer::EventParams& params = *all.emplace_back(params_.CreateEventParams());
    params.target = symbols_.GetActiveSymbolFullName(value.location);
    params.symbol = latestSpin_.Get().finalPlayfield.GetVisibleSymbol(value.location);
    params.overlaidSymbol = latestSpin_.Get().landingPlayfield.GetVisibleSymbol(value.location);
    params.reelIndex = value.location.reelIndex;
    params.reelStop = value.location.symbolIndex;
    params.multiplier = params.winLineMultiplier = WinLineMultiplierModel::GetMultiplier(value);
  }
  return all;
}

}  // namespace velkor::slots
