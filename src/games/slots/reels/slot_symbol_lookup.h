#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/model/view_interfaces.h"

#include <string>

namespace velkor::slots {

/// Finds what the screen shows at a cell, for features, wins and event parameters. A cell outside the reels throws.
class SlotSymbolLookup final : public ISlotSymbolLookup {
 public:
  INJECT(SlotSymbolLookup(Lazy<ReelsView> reels, const SubSymbolController& subSymbols,
                          const IStickySubSymbolsModel& stickySymbols, const SymbolFactory& symbolFactory,
                          const LatestSpinSource& latestSpin, const sequencer::ViewLookup& views));

  /// The position at exactly this cell.
  SlotSymbolView& GetSymbol(SymbolCoordinate cell) const;
  /// The object of the symbol that covers the cell: all cells of a combined symbol give the same.
  GameObject& GetCurrentSymbol(SymbolCoordinate cell) const;
  /// The same, or the sticky symbol that lies over it.
  GameObject& GetActiveSymbol(SymbolCoordinate cell) const;

  // The view paths of those three, for sequences.
  std::string GetSymbolFullName(SymbolCoordinate cell) const;
  std::string GetCurrentSymbolFullName(SymbolCoordinate cell) const;
  std::string GetActiveSymbolFullName(SymbolCoordinate cell) const override;

  Vector3 GetLocalVisibleSymbolPosition(SymbolCoordinate cell) const override;
  void SetReels(const SlotsPlayfield& playfield) override;

  /// Replaces the symbol that a cell landed on with that of the final playfield.
  void RemoveSymbolOverlay(SymbolCoordinate cell);
  void RemoveSymbolOverlays();

 private:
  SymbolCoordinate GetMainCell(SymbolCoordinate cell) const;

  Lazy<ReelsView> reels_;
  const SubSymbolController& subSymbols_;
  const IStickySubSymbolsModel& stickySymbols_;
  const SymbolFactory& symbolFactory_;
  const LatestSpinSource& latestSpin_;
  const sequencer::ViewLookup& views_;
};

}  // namespace velkor::slots
