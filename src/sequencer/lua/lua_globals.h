#pragma once

#include "sequencer/lua/lua_tokens.h"

#include <cstddef>
#include <vector>

namespace velkor::sequencer {

/// Where a script uses a global variable.
struct LuaGlobal {
  size_t token;     // its index
  bool isAssigned;  // rather than read
};

/// Leaves out local variables, fields and the keys of tables.
std::vector<LuaGlobal> FindLuaGlobals(const std::vector<LuaToken>& tokens);

}  // namespace velkor::sequencer
