/*
 * Builds one set of event params for each nudged reel of the latest spin, sorts them by the
 * configured order and adds them to the list as one round.
 */
#include "games/slots/features/reel_changes/nudging_reels_feature.h"

#include "base/containers/stable_sort.h"
#include "framework/source.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/slots_common_event_params_factory.h"
#include "sequencer/params/event_params.h"

namespace velkor::slots {

bool NudgingReelsFeature::ShouldExecute(std::string_view serverEventId) {
  return Spin().reelSpinEvents.ContainsEvent(games::SpinEventType::NudgingReel, serverEventId);
}

void NudgingReelsFeature::AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) {
  const std::vector<ReelConfig>& configs = services_.Get<Source<BasicSlotsConfig>>().Get().reels;
  const auto& nudges = Spin().reelSpinEvents.Get<games::NudgingReelsSpinEventData>(serverEventId).nudgingReels;
  std::vector<Params> reels;
  // Goes through the configured reels and not the nudges, so a nudge for a reel that the config
  // lacks is passed over, and of two nudges for one reel the first counts. This also keeps
  // reelIndex a valid index for the sort below.
  for (int reel = 0; reel < std::ssize(configs); ++reel) {
    const auto nudge = std::ranges::find(nudges, reel, &games::NudgingReel::reel);
    if (nudge == nudges.end()) continue;
    sequencer::EventParams& params = *reels.emplace_back(ParamsFactory().CreateEventParams());
    params.reelIndex = reel;
    params.nudgeSteps = nudge->steps;
  }
  // Reels with equal order stay in reel order: orders 2, 1, 1 for reels 0, 1, 2 give 1, 2, 0.
  StableSortBy(reels, [&](const Params& params) { return configs[params->reelIndex].nudgeOrder; });
  AddRound(list, events, FeatureEventKey::Reel, std::move(reels));
}

}  // namespace velkor::slots
