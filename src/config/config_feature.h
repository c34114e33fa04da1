/*
 * Declares the one function that adds remote configuration to the feature registry.
 */
#pragma once

#include "config/forward.h"

namespace velkor::config {

void AddConfig(FeatureRegistry& features);

}  // namespace velkor::config
