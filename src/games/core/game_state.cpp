/*
 * Reads the block that state replies share from "Common".
 */
#include "games/core/game_state.h"

#include "base/reflect/fields.h"

namespace velkor::games {

void Describe(Fields& f, BasicGameState& s) { f("Common", s.common); }

}  // namespace velkor::games
