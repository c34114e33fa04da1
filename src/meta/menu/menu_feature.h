/*
 * Declares the one call that adds the menu to the features.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddMenu(FeatureRegistry& features);

}  // namespace velkor::meta
