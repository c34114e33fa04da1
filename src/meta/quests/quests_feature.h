/*
 * Declares the one call that registers the quest feature.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddQuests(FeatureRegistry& features);

}  // namespace velkor::meta
