/*
 * Offers the one call that registers purchases and rewards.
 */
#pragma once

#include "commerce/forward.h"

namespace velkor::commerce {

void AddCommerce(FeatureRegistry& features);

}  // namespace velkor::commerce
