#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/view_interfaces.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::slots {

/// A symbol that the server keeps in its cell for some spins.
struct StickySubSymbol {
  /// "Sticky_2_1": the id of its sub-symbol and the name of its object.
  static std::string SubSymbolId(SymbolCoordinate cell);

  SymbolCoordinate coordinate;
  int totalSpins = 0, remainingSpins = 0;
  std::optional<std::string> nextSpinTransformTo;
};

/// The sticky symbols of the latest reply. They stay for spins at their own bet only, so at another one there are just
/// those that leave anyway. A cell that an event names but the reply's state lacks is logged and left out.
class StickySubSymbolsModel final : public IStickySubSymbolsModel {
 public:
  using List = std::vector<StickySubSymbol>;

  INJECT(StickySubSymbolsModel(const LatestSpinSource& latestSpin, const games::IBetModel& bets))
      : latestSpin_(latestSpin), bets_(bets) {}

  /// All that are sticky after the reply.
  List GetStickySymbols() const;
  /// Those that its "StickySymbol" events make sticky.
  List GetUpdated() const { return GetAt(GetUpdatedCells()); }
  /// Those that its "StickySymbolUpdate" events change.
  List GetStickyUpdateSymbols() const;

  bool HasStickySubSymbol(SymbolCoordinate cell) const override { return Find(cell).has_value(); }
  bool HasUpdatedStickySubSymbol(SymbolCoordinate cell) const override;
  /// Whether it was sticky before this spin.
  bool HasExistingStickySubSymbol(SymbolCoordinate cell) const override;

 private:
  std::optional<StickySubSymbol> Find(SymbolCoordinate cell) const;
  std::vector<SymbolCoordinate> GetUpdatedCells() const;
  List GetAt(const std::vector<SymbolCoordinate>& cells) const;
  bool HasTheirBet() const;

  const LatestSpinSource& latestSpin_;
  const games::IBetModel& bets_;
};

}  // namespace velkor::slots
