/*
 * Turns reel cells and steps into readable text and into JSON arrays of two numbers, and reads
 * them back from JSON. Both types go through one reader, so the same shape and range are demanded
 * of each, and the reel number comes first in both directions.
 */
#include "games/core/spins/symbol_coordinate.h"

#include "base/reflect/json_forms.h"

#include <fmt/core.h>

#include <cstdint>

namespace velkor {
namespace {

/// Items after the second are ignored.
template <class Pair>
Pair ReadPair(const Json& json) {
  // Checked before any indexing: [3] throws, while [3, 1] goes on to the range check.
  if (!json.IsArray() || json.Size() < 2) throw JsonError("expected an array of two numbers, found " + json.Describe());
  // With each number within -32768 to 32767, the difference of two cells is at most 65535 per
  // axis.
  const auto read = [](const Json& n) { return static_cast<int>(detail::ReadWholeNumber(n, INT16_MIN, INT16_MAX)); };
  return {read(json[0]), read(json[1])};
}

}  // namespace

std::string games::SymbolVector::ToString() const { return fmt::format("SymbolVector({}, {})", reelStep, symbolStep); }

std::string games::SymbolCoordinate::ToString() const {
  return fmt::format("SymbolCoordinate({}, {})", reelIndex, symbolIndex);
}

void JsonForm<games::SymbolVector>::Read(FieldContext&, const Json& json, games::SymbolVector& step) {
  step = ReadPair<games::SymbolVector>(json);
}
Json JsonForm<games::SymbolVector>::Write(FieldContext&, games::SymbolVector step) {
  return Json::Array({step.reelStep, step.symbolStep});
}

void JsonForm<games::SymbolCoordinate>::Read(FieldContext&, const Json& json, games::SymbolCoordinate& cell) {
  cell = ReadPair<games::SymbolCoordinate>(json);
}
Json JsonForm<games::SymbolCoordinate>::Write(FieldContext&, games::SymbolCoordinate cell) {
  return Json::Array({cell.reelIndex, cell.symbolIndex});
}

}  // namespace velkor
