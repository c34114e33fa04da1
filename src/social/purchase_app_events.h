#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

namespace velkor::social {

/// Tells the social network's analytics of purchases and attempts.
class PurchaseAppEvents {
 public:
  INJECT(PurchaseAppEvents(Services& services));

 private:
  Subscriptions subscriptions_;
};

}  // namespace velkor::social
