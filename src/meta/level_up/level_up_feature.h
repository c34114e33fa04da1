/*
 * Declares the one function that registers the level-up feature.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddLevelUp(FeatureRegistry& features);

}  // namespace velkor::meta
