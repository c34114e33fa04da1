#pragma once

#include "onboarding/forward.h"

namespace velkor::onboarding {

void AddOnboarding(FeatureRegistry& features);

/// Leaves the age gate, the terms and the tutorials out of this run, without recording an answer. For measurements,
/// testers and tests; call it before the root context starts.
void SkipOnboarding(Context& root);

}  // namespace velkor::onboarding
