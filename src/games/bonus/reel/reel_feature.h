#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::bonus {

/// The kind of game "BasicReel".
void AddSingleReel(FeatureRegistry& features);

}  // namespace velkor::bonus
