/*
 * Looks up symbols in reels that are stored as one list each, with the top padding first. Visible
 * row 0 is at index `padding`, so lookups by row add that offset and those by padded index don't.
 * Insertions at or above the top of the window shift the offset, which keeps rows and symbols
 * matched.
 */
#include "games/slots/model/playfield/slots_playfield.h"

#include <fmt/core.h>

#include <algorithm>
#include <stdexcept>

namespace velkor::slots {

const SlotsPlayfield::Reel& SlotsPlayfield::GetReel(int reelIndex) const {
  if (reelIndex < 0 || reelIndex >= ReelCount()) {
    throw std::invalid_argument(fmt::format("Reel not found for reel index '{}'.", reelIndex));
  }
  return reels_[reelIndex];
}

bool SlotsPlayfield::Contains(SymbolCoordinate cell) const {
  if (cell.reelIndex < 0 || cell.reelIndex >= ReelCount()) return false;
  const Reel& reel = reels_[cell.reelIndex];
  // With 7 symbols and a padding of 2, rows -2 to 4 exist.
  return cell.symbolIndex >= -reel.padding && cell.symbolIndex < std::ssize(reel.symbols) - reel.padding;
}

const std::string& SlotsPlayfield::GetVisibleSymbol(int reelIndex, int symbolIndex) const {
  const Reel& reel = GetReel(reelIndex);
  if (!Contains({reelIndex, symbolIndex})) {
    throw std::invalid_argument(
        fmt::format("Symbol not found for reel index '{}' and symbol index '{}'. Reel has padding {}.", reelIndex,
                    symbolIndex, reel.padding));
  }
  return reel.symbols[reel.padding + symbolIndex];
}

const std::string& SlotsPlayfield::GetPaddedSymbol(int reelIndex, int paddedSymbolIndex) const {
  const Reel& reel = GetReel(reelIndex);
  if (paddedSymbolIndex < 0 || paddedSymbolIndex >= std::ssize(reel.symbols)) {
    throw std::invalid_argument(fmt::format("Symbol not found for reel index '{}' and padded symbol index '{}'.",
                                            reelIndex, paddedSymbolIndex));
  }
  return reel.symbols[paddedSymbolIndex];
}

std::span<const std::string> SlotsPlayfield::GetVisibleReel(int reelIndex) const {
  const Reel& reel = GetReel(reelIndex);
  // Needs padding and rows to fit within the symbols, as a `subspan` beyond them is undefined
  // behavior.
  return std::span(reel.symbols).subspan(reel.padding, reel.rows);
}

void SlotsPlayfield::InsertSymbols(int reelIndex, const std::vector<std::string>& insertSymbols, int insertIndex) {
  if (!IsValid()) return;
  // `GetPaddedReel` also rejects an unknown reel before it is indexed below. An index equal to the
  // size appends.
  if (insertIndex < 0 || insertIndex > std::ssize(GetPaddedReel(reelIndex))) {
    throw std::invalid_argument(fmt::format("Cannot insert at index '{}' of reel '{}'.", insertIndex, reelIndex));
  }
  Reel& reel = reels_[reelIndex];
  const int count = static_cast<int>(insertSymbols.size());
  (insertIndex == 0 ? reel.insertedOnTop : reel.insertedAtBottom) += count;
  // The window starts lower by the inserted count: 3 symbols put at 0 move a padding of 2 to 5.
  if (insertIndex <= reel.padding) reel.padding += count;
  reel.symbols.insert(reel.symbols.begin() + insertIndex, insertSymbols.begin(), insertSymbols.end());
}

int SlotsPlayfield::TotalInsertedSymbolsCount(int reelIndex, bool isInsertedOnTop) const {
  // Unlike the lookups, an unknown reel gives 0 here, which also covers an invalid playfield.
  if (reelIndex < 0 || reelIndex >= ReelCount()) return 0;
  return isInsertedOnTop ? reels_[reelIndex].insertedOnTop : reels_[reelIndex].insertedAtBottom;
}

}  // namespace velkor::slots
