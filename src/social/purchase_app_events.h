#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

namespace velkor::commerce {
class PurchaseFlowController;
class PurchasePackageStore;
}  // namespace velkor::commerce
namespace velkor::player {
class PlayerProgressManager;
}

namespace velkor::social {

class SocialAnalyticsTracker;

/// Tells the social network's analytics of purchases and attempts.
class PurchaseAppEvents {
 public:
  using Dependencies = Uses<player::PlayerProgressManager, commerce::PurchaseFlowController,
                            commerce::PurchasePackageStore, SocialAnalyticsTracker>;

  INJECT(PurchaseAppEvents(Dependencies services));

 private:
  Subscriptions subscriptions_;
};

}  // namespace velkor::social
