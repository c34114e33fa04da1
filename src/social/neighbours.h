#pragma once

#include "base/started_task.h"

// What signing in asks of features that stand elsewhere. `SocialBindings` binds stand-ins until they do.

namespace velkor::social {

class IAdvertisingSdkController {
 public:
  virtual ~IAdvertisingSdkController() = default;
  virtual void Init() = 0;
  virtual TaskHandle PreloadRewardedVideoAd() = 0;
};

class ISagaMapMetaModel {
 public:
  virtual ~ISagaMapMetaModel() = default;
  virtual TaskHandle FetchAllZoneState() = 0;
};

struct NoAdvertising final : IAdvertisingSdkController {
  void Init() override {}
  TaskHandle PreloadRewardedVideoAd() override { return {}; }
};

struct NoSagaMap final : ISagaMapMetaModel {
  TaskHandle FetchAllZoneState() override { return {}; }
};

}  // namespace velkor::social
