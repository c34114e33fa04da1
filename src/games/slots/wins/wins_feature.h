#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::slots {

/// What the win presentation needs outside a slot's own context.
void AddSlotWins(FeatureRegistry& features);

}  // namespace velkor::slots
