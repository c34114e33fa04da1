#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// The map screen, and the element modules "sagamap" (mini maps), "sagalobbycard" and "zoneleaderboard".
void AddSagaMapScreen(FeatureRegistry& features);

}  // namespace velkor::meta
