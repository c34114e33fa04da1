#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/model/config/reel_config.h"

namespace velkor::slots {

/// A reel's configuration in which `symbolPrePadding` and `symbolPostPadding` include `symbolPadding`.
struct ReelModel : ReelConfig {
  ReelModel() = default;
  explicit ReelModel(const ReelConfig& config);
};

class ReelsModel {
 public:
  INJECT(ReelsModel(const Source<BasicSlotsConfig>& config)) : config_(config) {}

  int ReelCount() const;
  /// A copy: keep it instead of asking every frame. Throws `std::invalid_argument` for an unknown reel.
  ReelModel GetReel(int reelIndex) const;

 private:
  const Source<BasicSlotsConfig>& config_;
};

}  // namespace velkor::slots
