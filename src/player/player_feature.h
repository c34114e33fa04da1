#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::player {

void AddPlayer(FeatureRegistry& features);

}  // namespace velkor::player
