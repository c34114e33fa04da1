#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::onboarding {

/// The edition's tutorials, the action system "Tutorial", and the binding module "tutorialquestioncontroller".
void AddTutorials(FeatureRegistry& features);

}  // namespace velkor::onboarding
