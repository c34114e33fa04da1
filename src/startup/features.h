#pragma once

#include "startup/forward.h"

namespace velkor::startup {

/// Registers the engine's components and every feature of the program.
void AddAllFeatures(FeatureRegistry& features);

}  // namespace velkor::startup
