/*
 * Declares the call that adds the settings to the app.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddSettings(FeatureRegistry& features);

}  // namespace velkor::meta
