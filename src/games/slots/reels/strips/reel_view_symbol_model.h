#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::slots {

struct ResultSymbol {
  bool isLandingSymbol = false;
  int landingSymbolIndex = 0;  // the row that it will land on
  std::string symbolName;
  bool operator==(const ResultSymbol&) const = default;
};

/// Tells a spinning reel which symbol enters at its top next: the looping strip, read backwards, or the result once
/// that is set. Whatever reads the strip throws `std::logic_error` until there is one.
class ReelViewSymbolModel {
 public:
  INJECT(ReelViewSymbolModel(const TallSymbolsModel& tallSymbols, const PreTransformSymbolModel& preTransforms))
      : tallSymbols_(tallSymbols), preTransforms_(preTransforms) {}
  virtual ~ReelViewSymbolModel() = default;

  /// Keeps the position in the strip. Throws `std::invalid_argument` for an empty one.
  void SetLoopingSymbols(std::vector<std::string> loopingList);
  /// `result` runs from top to bottom, padding included; `stopIndex` is the index of its top visible row.
  virtual void SetResult(std::vector<std::string> result, int stopIndex);

  virtual ResultSymbol GetNext();
  bool HasResultSymbols() const { return !resultList_.empty(); }
  /// The row that the next symbol of the result will land on. Throws when there is none.
  int NextResultSymbolIndex() const;
  /// The next symbols of the strip, in the strip's order.
  std::vector<std::string> PeekNonResultList(int count) const;
  std::string PeekNonResultListNext() const { return StripSymbol(-1); }

  /// The whole column, from the top, for a reel that stops at once and has `paddedSymbols` positions above its window.
  /// The strip fills in what the result lacks.
  virtual std::vector<std::string> GetImmediateResults(int numSymbols, int paddedSymbols);

 protected:
  /// The strip's last symbol enters next.
  void RestartStrip() { currentLoopIndex_ = 0; }

 private:
  /// The strip index at this distance from the current one.
  int Wrap(int distance) const;
  const std::string& StripSymbol(int distance) const { return loopingList_[Wrap(distance)]; }
  std::string PopResult();

  const TallSymbolsModel& tallSymbols_;
  const PreTransformSymbolModel& preTransforms_;
  std::vector<std::string> loopingList_;
  int currentLoopIndex_ = 0;             // of the strip symbol that entered last
  std::vector<std::string> resultList_;  // still to enter, the last one first
  int stopIndex_ = 0;
};

}  // namespace velkor::slots
