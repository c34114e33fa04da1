/*
 * Turns configured cheats into calls by menu text, and lists them for as long as their game's
 * subscription lasts.
 */
#include "games/core/game_cheat_resolver.h"

#include "base/exceptions.h"
#include "games/core/game_config.h"

namespace velkor::games {

ViewSpecificCheat::ViewSpecificCheat(GameCheatResolver& resolver, const std::vector<CheatConfig>& configs)
    : resolver(&resolver) {
  for (const CheatConfig& config : configs) {
    if (cheats.Contains(config.menuText)) {
      throw ConfigException(fmt::format("Two cheats have the menu text '{}'.", config.menuText));
    }
    cheats[config.menuText] = config.cheatApiCall;
  }
}

Subscription ViewSpecificCheats::Add(ViewSpecificCheat cheat) {
  // Takes the resolver's address rather than a reference to the entry, which moves when the vector
  // grows or an earlier entry is erased.
  const GameCheatResolver* resolver = all_.emplace_back(std::move(cheat)).resolver;
  return Subscription(
      [this, resolver] { std::erase_if(all_, [&](const ViewSpecificCheat& c) { return c.resolver == resolver; }); });
}

}  // namespace velkor::games
