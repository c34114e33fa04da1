#pragma once

#include "base/exceptions.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_responder.h"
#include "social/ads/i_advertising_sdk_controller.h"

namespace velkor::social {

/// Responds to actions of the system `Advertising`: "ShowVideoAd" and "ShowOfferwall". Nobody waits for the ad.
class AdvertisingSystem final : public sequencer::IActionResponder {
 public:
  INJECT(AdvertisingSystem(IAdvertisingSdkController& ads)) : ads_(ads) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override {
    if (action.systemType == "ShowVideoAd") {
      ads_.ShowRewardedVideoAd();
    } else if (action.systemType == "ShowOfferwall") {
      ads_.ShowOfferWall();
    } else {
      throw ConfigException("No AdvertisingAction exists for " + action.systemType + ". Returning null.");
    }
    return {};
  }

 private:
  IAdvertisingSdkController& ads_;
};

}  // namespace velkor::social
