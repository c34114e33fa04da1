#pragma once

#include "base/async/subscription.h"
#include "base/containers/ordered_map.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::games {

struct CheatConfig;

/// The cheat that goes with a game's next request. Bound in developer builds only.
class GameCheatResolver {
 public:
  /// After a request: forgets the cheat unless it is locked.
  void TryClearCheat() {
    if (!isLocked) upcomingCheat.reset();
  }

  std::optional<std::string> upcomingCheat;
  bool isLocked = false;
};

/// The cheat buttons of one open game.
struct ViewSpecificCheat {
  /// Throws a `ConfigException` when two cheats have the same menu text.
  ViewSpecificCheat(GameCheatResolver& resolver, const std::vector<CheatConfig>& configs);

  GameCheatResolver* resolver;
  OrderedMap<std::string, std::string> cheats;  // calls by menu text
};

/// What the cheat panel offers for the games that are open.
class ViewSpecificCheats {
 public:
  /// Listed until the subscription ends.
  Subscription Add(ViewSpecificCheat cheat);
  const std::vector<ViewSpecificCheat>& All() const { return all_; }

 private:
  std::vector<ViewSpecificCheat> all_;
};

}  // namespace velkor::games
