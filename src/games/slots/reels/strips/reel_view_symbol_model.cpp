/*
 * Serves reel symbols from two sources, a result list that is popped from its bottom end and a
 * circular strip that is walked by an index. GetNext hands out one symbol per call and turns to
 * the strip once the result is used up. GetImmediateResults builds a whole column in one call from
 * the same two lists, so it consumes the result too. Setting a result leaves the strip position
 * alone.
 */
#include "games/slots/reels/strips/reel_view_symbol_model.h"

#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/reels/strips/pre_transform_symbol_model.h"

namespace velkor::slots {

void ReelViewSymbolModel::SetLoopingSymbols(std::vector<std::string> loopingList) {
  if (loopingList.empty()) throw std::invalid_argument("A reel strip needs at least one symbol.");
  loopingList_ = std::move(loopingList);
}

void ReelViewSymbolModel::SetResult(std::vector<std::string> result, int stopIndex) {
  resultList_ = std::move(result);
  stopIndex_ = stopIndex;
}

int ReelViewSymbolModel::Wrap(int distance) const {
  if (loopingList_.empty()) throw std::logic_error("SetLoopingSymbols first before Getting");
  const int length = static_cast<int>(loopingList_.size());
  // The remainder of a negative number is negative in C++, so the length is added before the
  // second modulo. With 5 symbols, index 0 and distance -1 this gives -1, then 4, the last symbol.
  return ((currentLoopIndex_ + distance) % length + length) % length;
}

std::string ReelViewSymbolModel::PopResult() {
  std::string symbol = std::move(resultList_.back());
  resultList_.pop_back();
  return symbol;
}

int ReelViewSymbolModel::NextResultSymbolIndex() const {
  if (!HasResultSymbols()) throw std::logic_error("Calling NextResultSymbolIndex when there are none");
  // With five entries and stopIndex_ 1, the first one popped lands on row 3 and the last on row
  // -1, in the padding.
  return static_cast<int>(resultList_.size()) - stopIndex_ - 1;
}

ResultSymbol ReelViewSymbolModel::GetNext() {
  // Braced initializers run from left to right, so the row is computed before PopResult shrinks
  // the list that it depends on.
  if (HasResultSymbols()) return {true, NextResultSymbolIndex(), PopResult()};
  currentLoopIndex_ = Wrap(-1);
  return {false, 0, preTransforms_.GetPreTransformSymbol(StripSymbol(0))};
}

std::vector<std::string> ReelViewSymbolModel::PeekNonResultList(int count) const {
  std::vector<std::string> symbols;
  for (int distance = -count; distance < 0; ++distance) symbols.push_back(StripSymbol(distance));
  return symbols;
}

std::vector<std::string> ReelViewSymbolModel::GetImmediateResults(int numSymbols, int paddedSymbols) {
  const int missingAbove = paddedSymbols - stopIndex_;
  // For 5 positions, 1 of them padding, and a result of 3 with stopIndex_ 0, one symbol is missing
  // above and one below.
  const int missingBelow = numSymbols - missingAbove - static_cast<int>(resultList_.size());
  currentLoopIndex_ = 0;
  currentLoopIndex_ = tallSymbols_.AdvanceIndexUntilNoTallSymbols(loopingList_, Wrap(-missingAbove), missingAbove);

  std::vector<std::string> column;  // from the bottom up
  for (int i = std::min(missingBelow, numSymbols) - 1; i >= 0; --i) column.push_back(StripSymbol(i));
  // A negative count means that the result reaches below the column, so its lowest entries are
  // dropped first.
  for (int i = missingBelow; i < 0 && HasResultSymbols(); ++i) resultList_.pop_back();
  while (std::ssize(column) < numSymbols && HasResultSymbols()) column.push_back(PopResult());
  for (int i = -1; std::ssize(column) < numSymbols; --i) column.push_back(StripSymbol(i));
  currentLoopIndex_ = Wrap(missingAbove);
  std::ranges::reverse(column);
  return column;
}

}  // namespace velkor::slots
