#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::bonus {

/// The kinds of game "BasicWheel" and "ReelWheel", the drum.
void AddWheels(FeatureRegistry& features);

}  // namespace velkor::bonus
