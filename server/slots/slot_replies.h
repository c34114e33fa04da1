#pragma once

#include "base/json/json.h"

namespace velkor::server {

class SlotMachine;

// The game's share of a reply: all but "ResultCode" and "Common".

/// For the spin or tumble that was just played.
Json RoundReply(const SlotMachine& machine);
/// For a client that opens the game. A machine that was never played has no reels.
Json StateReply(const SlotMachine& machine);

}  // namespace velkor::server
