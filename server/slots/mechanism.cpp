/*
 * Turns the mechanism names in a machine's rules into objects through a table of factories, and
 * offers the chance draw that mechanisms can share.
 */
#include "server/slots/mechanism.h"

#include "base/random.h"
#include "base/text/nearest_name.h"

namespace velkor::server {

bool Happens(double chance, Random& random) {
  constexpr int kSteps = 1'000'000;
  // The draw runs from 0 to 999,999: a chance of 0.25 is met by 0 to 249,999, a chance of 0 by no
  // draw and 1 by every draw.
  return random.Between(0, kSteps - 1) < chance * kSteps;
}

std::unique_ptr<Mechanism> MakeMechanism(std::string_view name, const SlotRules& rules, const Json& settings) {
  static constexpr std::pair<std::string_view, MechanismFactory*> kMechanisms[] = {
      {"Accumulator", MakeAccumulator},
      {"BonusGames", MakeBonusGames},
      {"ConnectSymbols", MakeConnectSymbols},
      {"Counter", MakeCounter},
      {"ExpandingWilds", MakeExpandingWilds},
      {"FreeSpins", MakeFreeSpins},
      {"Jackpots", MakeJackpots},
      {"MysterySymbol", MakeMysterySymbol},
      {"Nudge", MakeNudge},
      {"OverlayReel", MakeOverlayReel},
      {"RandomWilds", MakeRandomWilds},
      {"ScatterMultiplier", MakeScatterMultiplier},
      {"StickySymbols", MakeStickySymbols},
      {"SymbolParts", MakeSymbolParts},
      {"Tumble", MakeTumble},
      {"WildMultipliers", MakeWildMultipliers},
  };
  for (const auto& [known, make] : kMechanisms) {
    if (known == name) return make(rules, settings);
  }
  // The names are gathered only once the lookup has failed, to suggest a near one in the error.
  std::vector<std::string_view> names;
  for (const auto& [known, make] : kMechanisms) names.push_back(known);
  throw JsonError("there is no such mechanism" + SuggestName(name, names));
}

}  // namespace velkor::server
