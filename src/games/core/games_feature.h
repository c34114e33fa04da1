#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::games {

/// Opening games in contexts of their own. The kinds of game add themselves to `GameKinds`.
void AddGames(FeatureRegistry& features);

}  // namespace velkor::games
