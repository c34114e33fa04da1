#pragma once

#include "onboarding/forward.h"

namespace velkor::onboarding {

/// The age gate, and the binding module "agegatecontroller" for its dialog.
void AddAgeGate(FeatureRegistry& features);

}  // namespace velkor::onboarding
