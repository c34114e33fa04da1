#pragma once

#include "platform/forward.h"

namespace velkor::platform {

/// The native bridge, deep links, notifications, sharing, support and the utility actions.
void AddPlatform(FeatureRegistry& features);

}  // namespace velkor::platform
