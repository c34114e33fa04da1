#include "onboarding/age_gate/age_gate_config.h"

#include "base/reflect/fields.h"

namespace velkor::onboarding {

void Describe(Fields& f, AgeGatePlatformConfig& c) {
  f("Enabled", c.enabled)("LowestAge", c.lowestAge)("HighestAge", c.highestAge);
  f("PassingAge", c.passingAge)("LockoutTime", c.lockoutTime);
}

void Describe(Fields& f, AgeGateConfig& c) {
  f("Google", c.google)("Apple", c.apple)("Facebook", c.facebook)("Editor", c.editor);
}

}  // namespace velkor::onboarding
