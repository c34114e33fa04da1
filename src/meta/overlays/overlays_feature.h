/*
 * Declares the single call that registers the overlays with the application's features.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddOverlays(FeatureRegistry& features);

}  // namespace velkor::meta
