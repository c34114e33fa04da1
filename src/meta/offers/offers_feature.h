#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// Triggered offers and the purchase bonus.
void AddOffers(FeatureRegistry& features);

}  // namespace velkor::meta
