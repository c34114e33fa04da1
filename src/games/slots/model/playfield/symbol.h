#pragma once

#include "games/slots/model/cells.h"

#include <string>
#include <vector>

namespace velkor::slots {

/// A symbol on a playfield. A combined symbol covers several cells; the first is its main cell.
struct Symbol {
  std::string symbolId;
  std::vector<SymbolCoordinate> positions;
  bool operator==(const Symbol&) const = default;
};

}  // namespace velkor::slots
