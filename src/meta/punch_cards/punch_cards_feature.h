/*
 * Declares the single entry point that registers the punch cards feature.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddPunchCards(FeatureRegistry& features);

}  // namespace velkor::meta
