#pragma once

#include "base/reflect/field_type.h"

#include <cmath>
#include <compare>
#include <cstdlib>
#include <string>

namespace velkor::games {

/// A step between two cells of the reels. In JSON: [reelStep, symbolStep].
struct SymbolVector {
  int reelStep = 0;
  int symbolStep = 0;

  /// The Manhattan distance.
  int Magnitude() const { return std::abs(reelStep) + std::abs(symbolStep); }
  /// "SymbolVector(-2, 3)"
  std::string ToString() const;
  SymbolVector operator*(int factor) const { return {reelStep * factor, symbolStep * factor}; }
  bool operator==(const SymbolVector&) const = default;
};

/// A cell of the reels. Cells sort by reel, then by row. In JSON: [reelIndex, symbolIndex].
struct SymbolCoordinate {
  int reelIndex = 0;    // 0 is the leftmost reel
  int symbolIndex = 0;  // 0 is the top visible row; negative rows are padding

  /// "SymbolCoordinate(2, 0)"
  std::string ToString() const;
  SymbolCoordinate operator+(SymbolVector v) const { return {reelIndex + v.reelStep, symbolIndex + v.symbolStep}; }
  SymbolCoordinate operator-(SymbolVector v) const { return {reelIndex - v.reelStep, symbolIndex - v.symbolStep}; }
  SymbolVector operator-(SymbolCoordinate c) const { return {reelIndex - c.reelIndex, symbolIndex - c.symbolIndex}; }
  auto operator<=>(const SymbolCoordinate&) const = default;
};

}  // namespace velkor::games

namespace velkor {

// Both numbers must fit 16 bits, so that arithmetic on cells from outside can't overflow.

template <>
struct JsonForm<games::SymbolVector> {
  static void Read(FieldContext& context, const Json& json, games::SymbolVector& step);
  static Json Write(FieldContext& context, games::SymbolVector step);
};

template <>
struct JsonForm<games::SymbolCoordinate> {
  static void Read(FieldContext& context, const Json& json, games::SymbolCoordinate& cell);
  static Json Write(FieldContext& context, games::SymbolCoordinate cell);
};

}  // namespace velkor
