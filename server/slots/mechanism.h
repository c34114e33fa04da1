#pragma once

#include "base/forward.h"
#include "base/reflect/enum_names.h"
#include "server/slots/round.h"

#include <memory>
#include <string_view>

namespace velkor::server {

/// The changes of a counter, by which documents tell them apart.
enum class CounterEvent { Count, Goal, Reset };
ENUM_NAMES(CounterEvent, Count, Goal, Reset)

/// A feature of a slot machine, switched on by its name under "Mechanisms" in the rules. Each step of a round is run
/// for all mechanisms, in the order of the rules, before the next step.
class Mechanism {
 public:
  virtual ~Mechanism() = default;

  /// Before anything is drawn or charged: may change the bet, the strips and the win multiplier.
  virtual void OnStart(Round&) {}
  /// The grid is there and may be changed.
  virtual void OnLanded(Round&, Random&) {}
  /// The grid's wins are known; may ask for a tumble.
  virtual void OnWins(Round&) {}
  /// All pays are final: the step for awards and counters.
  virtual void OnEnd(Round&, Random&) {}

  /// Whether the next spin has to win, since it ends what has won nothing so far.
  virtual bool NeedsWin() const { return false; }

  /// Adds its state to a spin, tumble or state reply.
  virtual void Report(const Round& /*last*/, Json& /*reply*/) const {}
  /// What it remembers between requests. `Load` gets a missing value for a new player, and keeps nothing of the last
  /// one.
  virtual Json Save() const { return {}; }
  virtual void Load(const Json&) {}
};

constexpr int kMostTumbles = 50;  // of a spin, on strips that would win for ever

/// True with that probability, from 0 to 1.
bool Happens(double chance, Random& random);

/// Each is a file in mechanisms/ and a row in mechanism.cpp.
using MechanismFactory = std::unique_ptr<Mechanism>(const SlotRules& rules, const Json& settings);
MechanismFactory MakeCounter, MakeExpandingWilds, MakeNudge, MakeOverlayReel, MakeStickySymbols, MakeSymbolParts;
MechanismFactory MakeAccumulator, MakeConnectSymbols, MakeMysterySymbol, MakeRandomWilds;
MechanismFactory MakeScatterMultiplier, MakeWildMultipliers;
MechanismFactory MakeFreeSpins, MakeTumble;
MechanismFactory MakeBonusGames, MakeJackpots;

/// Throws a `JsonError` for an unknown name, and for wrong settings with their key.
std::unique_ptr<Mechanism> MakeMechanism(std::string_view name, const SlotRules& rules, const Json& settings);

}  // namespace velkor::server
