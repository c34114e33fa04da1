/*
 * Declares commerce types for headers that only refer to them.
 */
#pragma once

#include "platform/forward.h"

namespace velkor::commerce {
class IStoreCurrencyResolver;
class PurchaseFlowController;
class PurchasePackageStore;
}  // namespace velkor::commerce
