/*
 * Declares the one call that registers the consumables feature.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddConsumables(FeatureRegistry& features);

}  // namespace velkor::meta
