#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::onboarding {

void AddOnboarding(FeatureRegistry& features);

}  // namespace velkor::onboarding
