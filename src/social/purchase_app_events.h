#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "social/forward.h"

namespace velkor::social {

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
