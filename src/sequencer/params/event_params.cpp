/*
 * Numbers event objects and turns booster rewards into parallel lists that expressions can index.
 */
#include "sequencer/params/event_params.h"

namespace velkor::sequencer {

namespace {

int NextEventId() {
  static int last = 0;
  return ++last;
}

}  // namespace

EventParams::EventParams() : eventId_(NextEventId()) {}
// A copy draws its own number, while assignment takes the values and keeps the number: a copy of
// event 1 may become event 2, and assigning 1 to 2 leaves it 2. Declaring these also rules out
// implicit moves, so moving an object copies it.
EventParams::EventParams(const EventParams& other) : EventValues(other), eventId_(NextEventId()) {}
EventParams& EventParams::operator=(const EventParams& other) {
  EventValues::operator=(other);
  return *this;
}
EventParams::~EventParams() = default;

// The same position in each list belongs to the same reward. Lists from an earlier call are
// replaced, and no rewards give empty lists, not null ones.
void EventParams::AddRewards(const std::vector<BoosterRewardParam>& rewards) {
  const auto listOf = [&rewards](auto textOf) {
    std::vector<std::string> texts;
    for (const BoosterRewardParam& reward : rewards) texts.push_back(textOf(reward));
    return std::make_shared<ListParam>(std::move(texts));
  };
  boostersRewardsName = listOf(std::mem_fn(&BoosterRewardParam::name));
  boostersRewardsDescription = listOf(std::mem_fn(&BoosterRewardParam::description));
  boostersRewardsAmount = listOf([](const BoosterRewardParam& reward) { return std::to_string(reward.amount); });
  boostersRewardsBoosterColor = listOf(std::mem_fn(&BoosterRewardParam::boosterColor));
  boostersRewardsAssetPrefab = listOf(std::mem_fn(&BoosterRewardParam::assetPrefab));
  boostersRewardsBundlePrefab = listOf(std::mem_fn(&BoosterRewardParam::bundlePrefab));
  boostersRewardsRibbonAssetPrefab = listOf(std::mem_fn(&BoosterRewardParam::ribbonAssetPrefab));
  boostersRewardsRibbonBundlePrefab = listOf(std::mem_fn(&BoosterRewardParam::ribbonBundlePrefab));
  numBoostersRewards = static_cast<int>(rewards.size());
}

}  // namespace velkor::sequencer
