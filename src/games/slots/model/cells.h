#pragma once

#include "games/core/spins/symbol_coordinate.h"

namespace velkor::slots {

// Cells are part of the slot's own vocabulary; they live in games/core because spin events need them.
using games::SymbolCoordinate;
using games::SymbolVector;

}  // namespace velkor::slots
