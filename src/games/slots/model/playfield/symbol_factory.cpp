/*
 * Matches the configured combined symbols against the visible rows and maps cells to the symbols
 * that cover them. Each lookup searches the whole playfield anew, and a cell that no combination
 * covers becomes a symbol of its own. Where combinations overlap, a cell gets the one that comes
 * first in the config.
 */
#include "games/slots/model/playfield/symbol_factory.h"

#include "base/containers/collections.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/playfield/slots_playfield.h"

#include <algorithm>

namespace velkor::slots {
namespace {

bool Shows(const SlotsPlayfield& playfield, SymbolCoordinate cell, const std::string& symbol) {
  // `GetVisibleReel` would throw for an unknown reel. `Contains` also accepts padding, so the row
  // is checked again below.
  if (!playfield.Contains(cell)) return false;
  const std::span<const std::string> rows = playfield.GetVisibleReel(cell.reelIndex);
  return cell.symbolIndex >= 0 && cell.symbolIndex < std::ssize(rows) && rows[cell.symbolIndex] == symbol;
}

}  // namespace

std::vector<Symbol> SymbolFactory::GetCombinedSymbols(const SlotsPlayfield& playfield) const {
  std::vector<Symbol> found;
  for (const CombinedSymbolConfig& combined : config_.Get().combinedSymbols) {
    std::vector<CombinableSymbolConfig> parts = combined.combinableSymbols;
    std::ranges::sort(parts, {}, &CombinableSymbolConfig::position);
    for (int reel = 0; reel < playfield.ReelCount(); ++reel) {
      for (int row = 0; row < std::ssize(playfield.GetVisibleReel(reel)); ++row) {
        // The first part lies on this cell, whatever its own offset is.
        const auto cellOf = [&](const CombinableSymbolConfig& part) {
          // Offsets are taken from the first sorted part: at reel 0, row 2, parts at (1, 0) and
          // (1, 1) are sought at (0, 2) and (0, 3).
          return SymbolCoordinate{reel, row} + (part.position - parts.front().position);
        };
        const auto isShown = [&](const CombinableSymbolConfig& part) {
          return Shows(playfield, cellOf(part), part.symbol);
        };
        // The test for no parts is needed, since `all_of` would pass on an empty list.
        if (parts.empty() || combined.combinedSymbolId.empty() || !std::ranges::all_of(parts, isShown)) continue;
        found.push_back({combined.combinedSymbolId, {}});
        for (const CombinableSymbolConfig& part : parts) found.back().positions.push_back(cellOf(part));
      }
    }
  }
  return found;
}

Symbol SymbolFactory::GetSymbol(const SlotsPlayfield& playfield, SymbolCoordinate position) const {
  return GetSymbols(playfield, {position}).front();
}

std::vector<Symbol> SymbolFactory::GetSymbols(const SlotsPlayfield& playfield,
                                              const std::vector<SymbolCoordinate>& positions) const {
  const std::vector<Symbol> combined = GetCombinedSymbols(playfield);
  std::vector<Symbol> symbols;
  symbols.reserve(positions.size());
  for (const SymbolCoordinate cell : positions) {
    const auto covering =
        std::ranges::find_if(combined, [&](const Symbol& symbol) { return Contains(symbol.positions, cell); });
    if (covering != combined.end()) {
      // Two cells under one combined symbol give one entry, so results can't be matched to
      // positions by index.
      AddDistinct(symbols, *covering);
    } else {
      symbols.push_back({playfield.GetVisibleSymbol(cell), {cell}});
    }
  }
  return symbols;
}

}  // namespace velkor::slots
