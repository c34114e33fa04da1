#pragma once

#include "games/slots/reels/strips/reel_view_symbol_model.h"

#include <string>
#include <vector>

namespace velkor::slots {

/// The symbols of a dynamic reel. A result is held back until `ShowResults` and then enters in a loop, so what is left
/// of it above the window enters at the start of the next spin, before the strip does.
class NewReelViewSymbolModel final : public ReelViewSymbolModel {
 public:
  using ReelViewSymbolModel::ReelViewSymbolModel;

  void SetResult(std::vector<std::string> result, int stopIndex) override;
  void ShowResults() { state_ = ReelViewState::ShowResult; }
  /// A spin starts.
  void ClearResults() { state_ = ReelViewState::ClearResult; }
  /// Whether the result has the row that a reel stops on.
  bool HasTopRow() const { return stopIndex_ >= 0 && stopIndex_ < std::ssize(result_); }

  ResultSymbol GetNext() override;
  std::vector<std::string> GetImmediateResults(int numSymbols, int paddedSymbols) override;

 private:
  enum class ReelViewState { Default, ShowResult, ClearResult };

  ReelViewState state_ = ReelViewState::Default;
  std::vector<std::string> result_;  // from the top
  int stopIndex_ = 0;
  int enteredCount_ = 0;  // in this pass through the result, from its bottom
};

}  // namespace velkor::slots
