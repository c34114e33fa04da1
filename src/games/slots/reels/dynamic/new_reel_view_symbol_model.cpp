/*
 * Chooses whether the next entering symbol comes from the strip or from the held result, which
 * enters from its bottom up.
 */
#include "games/slots/reels/dynamic/new_reel_view_symbol_model.h"

namespace velkor::slots {

void NewReelViewSymbolModel::SetResult(std::vector<std::string> result, int stopIndex) {
  state_ = ReelViewState::Default;
  result_ = std::move(result);
  stopIndex_ = stopIndex;
  enteredCount_ = 0;
}

ResultSymbol NewReelViewSymbolModel::GetNext() {
  // A count of 0 means that no pass is under way, so a result cut off in the middle is completed
  // before the strip restarts.
  if (state_ == ReelViewState::ClearResult && enteredCount_ == 0) {
    RestartStrip();
    SetResult({}, 0);
  }
  if (state_ == ReelViewState::Default || result_.empty()) return ReelViewSymbolModel::GetNext();

  const int size = static_cast<int>(result_.size());
  // With 5 symbols and a stop index of 1, the indices run 4, 3, 2, 1, 0 and the rows 3, 2, 1, 0,
  // -1.
  const int index = size - 1 - enteredCount_;
  enteredCount_ = (enteredCount_ + 1) % size;
  return {true, index - stopIndex_, result_[index]};
}

std::vector<std::string> NewReelViewSymbolModel::GetImmediateResults(int numSymbols, int paddedSymbols) {
  ReelViewSymbolModel::SetResult(result_, stopIndex_);
  std::vector<std::string> column = ReelViewSymbolModel::GetImmediateResults(numSymbols, paddedSymbols);
  ReelViewSymbolModel::SetResult({}, 0);  // the base serves only the strip from here on
  return column;
}

}  // namespace velkor::slots
