#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::lobby {

void AddLobby(FeatureRegistry& features);

}  // namespace velkor::lobby
