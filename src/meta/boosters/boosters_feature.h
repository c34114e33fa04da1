/*
 * Declares the one call that registers the boosters features.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddBoosters(FeatureRegistry& features);

}  // namespace velkor::meta
