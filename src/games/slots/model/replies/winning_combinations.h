#pragma once

#include "games/forward.h"
#include "games/slots/model/playfield/winning_combination.h"
#include "games/slots/model/win_rule.h"

namespace velkor::slots {

/// The wins of a reply with the symbols that form them: those of the slot's rule, then the scatter pays. Throws for
/// lists that don't fit each other, the playfield or the configured paylines.
SlotsWin GetSlotsWin(const BasicSlotsSpin& reply, WinRule rule, const SlotsPlayfield& playfield,
                     const BasicSlotsConfig& config, const SymbolFactory& symbols);

}  // namespace velkor::slots
