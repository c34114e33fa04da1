/*
 * Declares the one call that registers the collections feature.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddCollections(FeatureRegistry& features);

}  // namespace velkor::meta
