/*
 * Names the JSON fields of the age gate's settings for each platform and attaches a range of 0 to
 * 150 to the three ages, but none to the lockout time.
 */
#include "onboarding/age_gate/age_gate_config.h"

#include "base/reflect/field_rules.h"

namespace velkor::onboarding {

void Describe(Fields& f, AgeGatePlatformConfig& c) {
  f("Enabled", c.enabled)("LowestAge", c.lowestAge, Within<0, 150>)("HighestAge", c.highestAge, Within<0, 150>);
  f("PassingAge", c.passingAge, Within<0, 150>)("LockoutTime", c.lockoutTime);
}

void Describe(Fields& f, AgeGateConfig& c) {
  f("Google", c.google)("Apple", c.apple)("Facebook", c.facebook)("Editor", c.editor);
}

}  // namespace velkor::onboarding
