/*
 * Gives out reel configurations by index, each as a copy with its padding already summed.
 */
#include "games/slots/model/config/reels_model.h"

#include "games/slots/model/config/basic_slots_config.h"

#include <fmt/core.h>

#include <stdexcept>

namespace velkor::slots {

ReelModel::ReelModel(const ReelConfig& config) : ReelConfig(config) {
  // With `symbolPadding` 2 and `symbolPrePadding` 1 this gives 3; `symbolPadding` itself stays 2,
  // so adding it again would count it twice.
  symbolPrePadding += symbolPadding;
  symbolPostPadding += symbolPadding;
}

int ReelsModel::ReelCount() const { return static_cast<int>(config_.Get().reels.size()); }

ReelModel ReelsModel::GetReel(int reelIndex) const {
  if (reelIndex < 0 || reelIndex >= ReelCount()) {
    throw std::invalid_argument(fmt::format("No reel config found for reel index '{}'.", reelIndex));
  }
  return ReelModel(config_.Get().reels[reelIndex]);
}

}  // namespace velkor::slots
