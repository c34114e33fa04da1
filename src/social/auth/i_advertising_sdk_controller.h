#pragma once

#include "base/async/started_task.h"

namespace velkor::social {

class IAdvertisingSdkController {
 public:
  virtual ~IAdvertisingSdkController() = default;
  virtual void Init() = 0;
  virtual TaskHandle PreloadRewardedVideoAd() = 0;
};

// STUB: no edition has an ad service yet.
struct NoAdvertising final : IAdvertisingSdkController {
  void Init() override {}
  TaskHandle PreloadRewardedVideoAd() override { return {}; }
};

}  // namespace velkor::social
