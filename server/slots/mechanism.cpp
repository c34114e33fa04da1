#include "server/slots/mechanism.h"

#include "base/exceptions.h"
#include "base/random.h"

namespace velkor::server {

bool Happens(double chance, Random& random) {
  constexpr int kSteps = 1'000'000;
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
  throw ConfigException(fmt::format("Mechanisms: there is none called \"{}\".", name));
}

}  // namespace velkor::server
