#pragma once

#include "base/reflect/service_function.h"
#include "meta/forward.h"

#include <string_view>
#include <vector>

namespace velkor::meta {

/// What features add to the events of their own timers. A table of `FeatureRegistry`.
struct TimerParamProviders {
  std::vector<ServiceFunction<void(std::string_view timerId, sequencer::EventParams& params)>> setters;
};

void AddTimers(FeatureRegistry& features);

}  // namespace velkor::meta
