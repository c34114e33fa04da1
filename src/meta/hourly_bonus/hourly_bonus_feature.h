/*
 * Declares the function that adds the hourly bonus at startup.
 */
#pragma once

#include "meta/forward.h"

namespace velkor::meta {

void AddHourlyBonus(FeatureRegistry& features);

}  // namespace velkor::meta
