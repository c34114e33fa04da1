#pragma once

#include "engine/scene/component.h"
#include "social/forward.h"
#include "social/partner/sdk/local_brask_sdk.h"

#include <cstdint>
#include <memory>

namespace velkor::social {

/// For developers: exercises an instance of the partner's library of its own, and logs what comes back.
class TestBraskDemo final
    : public With<Component, CoroutineRunner, Device, LocalBraskSdk::Dependencies, network::NetworkManager, Resources> {
 public:
  TestBraskDemo();
  ~TestBraskDemo() override;
  void OnFirstFrame() override;
  void OnUpdate() override;
  void OnDestroyed() override;

  /// Of the last current account that it has read.
  int64_t CoreUserId() const { return coreUserId_; }

 private:
  void OnEvent(const BraskSdkEvent& event);

  std::unique_ptr<BraskSdk> sdk_;
  int64_t coreUserId_ = 0;
};

}  // namespace velkor::social
