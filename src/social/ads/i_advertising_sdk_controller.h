#pragma once

#include "base/async/started_task.h"

namespace velkor::social {

/// Rewarded videos and the offer wall. The default bodies serve the editions without ads.
class IAdvertisingSdkController {
 public:
  virtual ~IAdvertisingSdkController() = default;
  /// After each sign-in.
  virtual void Init() {}
  virtual TaskHandle ShowOfferWall() { return {}; }
  virtual TaskHandle ShowRewardedVideoAd() { return {}; }
  /// Doesn't wait for the video.
  virtual TaskHandle PreloadRewardedVideoAd() { return {}; }
  virtual bool IsRewardedVideoAdLoaded() const { return false; }
};

}  // namespace velkor::social
