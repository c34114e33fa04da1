/*
 * Declares the function that adds the draw services at startup.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddDraws(FeatureRegistry& features);

}  // namespace velkor::meta
