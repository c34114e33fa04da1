#pragma once

#include "games/slots/model/cells.h"

#include <span>
#include <string>
#include <utility>
#include <vector>

namespace velkor::slots {

/// The symbols of one result, by name: each reel's visible rows, with padding above and below.
///
/// A default-constructed playfield is invalid and has no reels; it stands for a reply without any. Lookups throw
/// `std::invalid_argument` for a reel or a row that isn't there.
class SlotsPlayfield {
 public:
  struct Reel {
    std::vector<std::string> symbols;  // from the top of the padding
    int padding = 0;                   // the index of the top visible row
    int rows = 0;
    int insertedOnTop = 0, insertedAtBottom = 0;  // beyond what the server sent
  };

  SlotsPlayfield() = default;
  explicit SlotsPlayfield(std::vector<Reel> reels) : reels_(std::move(reels)) {}

  bool IsValid() const { return !reels_.empty(); }
  int ReelCount() const { return static_cast<int>(reels_.size()); }
  /// Whether the cell is visible or in the padding.
  bool Contains(SymbolCoordinate cell) const;

  /// Rows outside the window reach into the padding.
  const std::string& GetVisibleSymbol(int reelIndex, int symbolIndex) const;
  const std::string& GetVisibleSymbol(SymbolCoordinate cell) const {
    return GetVisibleSymbol(cell.reelIndex, cell.symbolIndex);
  }
  const std::string& GetPaddedSymbol(int reelIndex, int paddedSymbolIndex) const;
  /// Valid until the next insertion.
  std::span<const std::string> GetVisibleReel(int reelIndex) const;
  const std::vector<std::string>& GetPaddedReel(int reelIndex) const { return GetReel(reelIndex).symbols; }
  /// 0 for an invalid playfield.
  int GetPaddingLength(int reelIndex) const { return IsValid() ? GetReel(reelIndex).padding : 0; }

  /// Inserts into a padded reel; the window keeps showing the same symbols. Does nothing to an invalid playfield.
  void InsertSymbols(int reelIndex, const std::vector<std::string>& insertSymbols, int insertIndex);
  /// The symbols at that edge that complete a tall symbol or came from `InsertSymbols`.
  int TotalInsertedSymbolsCount(int reelIndex, bool isInsertedOnTop) const;

 private:
  const Reel& GetReel(int reelIndex) const;

  std::vector<Reel> reels_;
};

}  // namespace velkor::slots
