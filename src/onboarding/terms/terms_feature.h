#pragma once

#include "onboarding/forward.h"

namespace velkor::onboarding {

/// The terms check, and the binding module "gdpr" for its dialog.
void AddTerms(FeatureRegistry& features);

}  // namespace velkor::onboarding
