/*
 * Offers the one call that registers coupon redemption.
 */
#pragma once

#include "commerce/forward.h"

namespace velkor::commerce {

void AddCoupons(FeatureRegistry& features);

}  // namespace velkor::commerce
