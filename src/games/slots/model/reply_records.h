#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "games/core/spins/spin_event.h"
#include "games/slots/model/cells.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// What the replies of a slot are made of. Symbols are indices into the reply's symbol mapping.
namespace velkor::slots {

/// One set of free spins.
struct FreeSpinStateInfo {
  std::string freeSpinId;
  int originalTotalFreeSpins = 0;  // retriggers included
  int numRemainingFreeSpins = 0;
  Decimal amountWonInBatchSoFar, amountWonInBatchSoFarWithSubGames;
  Decimal requiredWagers;  // the bet multiplier that the set is played at
  std::vector<int> frozenReels;
  std::vector<std::vector<int>> initialReels;
};
void Describe(Fields& f, FreeSpinStateInfo& s);

/// Present while a cascade goes on.
struct TumbleStateInfo {
  int cumulativeTumble = 0, tumbleMultiplier = 0;
  std::vector<std::vector<int>> reels;  // to continue from
  Decimal amountWonInTumblesSoFar;
};
void Describe(Fields& f, TumbleStateInfo& s);

struct StickySymbolState : games::SymbolOverlay {
  int remainingSpins = 0;
  int totalSpins = 0;  // differs from `remainingSpins` when the symbol was there before this spin
  std::optional<int> nextSpinTransformTo;
};
void Describe(Fields& f, StickySymbolState& s);

struct StickySymbolStateInfo {
  std::vector<std::vector<StickySymbolState>> values;
  std::optional<Decimal> betMultiplier;  // of the bet to which they belong; absent: any
};
void Describe(Fields& f, StickySymbolStateInfo& s);

struct WaysWin {
  Decimal win;
  std::optional<std::vector<SymbolCoordinate>> symbolGroups;
};
void Describe(Fields& f, WaysWin& w);

struct ScatterPayInfo {
  Decimal chips;
  std::optional<std::vector<SymbolCoordinate>> pos;
};
void Describe(Fields& f, ScatterPayInfo& s);

using VelkorCounterStates = OrderedMap<std::string, Decimal>;
using VelkorCounterStatesByBet = OrderedMap<std::string, VelkorCounterStates>;  // by bet multiplier

}  // namespace velkor::slots
