/*
 * Holds the rules of a draw as read from its file: what it costs, by tier, and which prizes it
 * has. The Describe functions tie the members to their Json keys and checks, so a new member needs
 * a line there too.
 */
#pragma once

#include "base/containers/ordered_map.h"
#include "server/awards.h"
#include "server/players/player.h"

#include <string>
#include <vector>

namespace velkor::server {

/// rules/Draws/<id>.json: a capsule machine, or a pack of the booster store.
struct DrawRules {
  struct CostTier {
    Currency currency = Currency::Premium;
    Decimal amount;
    int drawCount = 1;
  };
  struct Prize : AwardItem {
    int weight = 1;
  };

  OrderedMap<std::string, CostTier> costTiers;
  std::vector<Prize> prizes;
};
inline void Describe(Fields& f, DrawRules::CostTier& t) {
  f("Currency", t.currency)("Amount", t.amount, Positive)("DrawCount", t.drawCount, Positive);
}
// The award's own fields stand beside "Weight" in the same object.
inline void Describe(Fields& f, DrawRules::Prize& p) {
  Describe(f, static_cast<AwardItem&>(p));
  f("Weight", p.weight, Positive);
}
inline void Describe(Fields& f, DrawRules& r) {
  f("CostTiers", r.costTiers, DefinesForAll<"cost tier">)("Prizes", r.prizes, Awards);
}

}  // namespace velkor::server
