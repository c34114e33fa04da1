#pragma once

#include "base/time/date_time.h"
#include "onboarding/forward.h"

#include <optional>
#include <string_view>

namespace velkor::onboarding {

struct AgeGatePlatformConfig {
  /// The action parameter in which the dialog gets it.
  static constexpr std::string_view kParam = "AgeGateConfig";

  bool enabled = false;
  int lowestAge = 0, highestAge = 0;  // of the picker
  int passingAge = 0;
  TimeSpan lockoutTime{};
};
void Describe(Fields& f, AgeGatePlatformConfig& c);

/// The document "AgeGate". A desktop build takes `editor`.
struct AgeGateConfig {
  std::optional<AgeGatePlatformConfig> google, apple, facebook, editor;
};
void Describe(Fields& f, AgeGateConfig& c);

}  // namespace velkor::onboarding
