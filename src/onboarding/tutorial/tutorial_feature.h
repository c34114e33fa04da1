#pragma once

#include "onboarding/forward.h"

namespace velkor::onboarding {

/// The edition's tutorials, the action system "Tutorial", and the binding module "tutorialquestioncontroller".
void AddTutorials(FeatureRegistry& features);

}  // namespace velkor::onboarding
