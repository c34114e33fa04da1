/*
 * Gathers the strips of each swap event in the latest spin, hands them to the swapper and raises
 * the events around that, waiting for each stage before the next. All swap events are played in
 * one run, whichever server id made the feature due.
 */
#include "games/slots/features/reel_changes/reel_strip_swapper_feature.h"

#include "base/log/static_logger.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "sequencer/params/event_params.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

bool ReelStripSwapperFeature::ShouldExecute(std::string_view serverEventId) {
  return latestSpin_.Events().ContainsEvent(games::SpinEventType::ReelStripSwapper, serverEventId);
}

Task<> ReelStripSwapperFeature::CoExecute(FeatureEvents events) {
  const auto createParams = [this](const std::string& stripId) {
    auto params = params_.CreateEventParams();
    params->reelStripId = stripId;
    return params;
  };
  // Shared ownership keeps the event pointers valid across the waits below, even if a newer spin
  // arrives meanwhile.
  const std::shared_ptr<const LatestSlotsSpin> spin = latestSpin_.Share();
  for (const auto* event : spin->reelSpinEvents.GetAll<games::ReelStripSwapperEventData>()) {
    std::vector<games::ReelStripSwapperEventData::StripValue> strips;
    for (const auto& value : event->reelStripSwapperValues)
      strips.insert(strips.end(), value.strips.begin(), value.strips.end());
    // Start and End take their strip id from the first strip, so an empty list can't go on. Only
    // this event is skipped.
    if (strips.empty()) {
      QvLog::LogError("Skipping a reel strip swap that names no strips.");
      continue;
    }

    co_await executor_.DoEvent(events.GetEvent(FeatureEventKey::Start), createParams(strips.front().stripId));
    std::vector<sequencer::IEventExecutor::Params> reels;
    // All strips are installed before the first Reel event is raised. With "a" for reel 1 and "b"
    // for reel 3, the Reel events carry "a" and "b", while Start and End both carry "a".
    for (const auto& [reel, stripId] : strips) {
      swapper_.SetReelStrip(reel, stripId);
      reels.emplace_back(createParams(stripId))->reelIndex = reel;
    }
    co_await executor_.DoEvents(events.GetEvent(FeatureEventKey::Reel), std::move(reels));
    co_await executor_.DoEvent(events.GetEvent(FeatureEventKey::End), createParams(strips.front().stripId));
  }
}

}  // namespace velkor::slots
