#pragma once

#include "server/awards.h"

#include <string_view>

namespace velkor::server {

struct World;

/// What a gift, a letter or a package holds, in short.
struct Prize {
  Decimal bets = {};  // chips, in usual bets of the player's level
  Decimal loyalty = {}, premium = {};
  int collectibles = 0;  // drawn from the first incomplete collection
  Decimal chips = {};    // besides the bets
};
void Describe(Fields& f, Prize& p);

/// As an award event, without the collectibles, which aren't drawn yet.
Json DescribePrize(const Player& player, const Prize& prize, std::string_view sourceType);
/// Gives it to the player, and returns the award event.
Json GivePrize(World& world, Player& player, const Prize& prize, std::string_view reason);

}  // namespace velkor::server
