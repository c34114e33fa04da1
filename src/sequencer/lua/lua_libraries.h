#pragma once

#include <span>
#include <string_view>

struct lua_State;

namespace velkor::sequencer {

struct LuaArgument;

/// Base, string, table, math and coroutine, without what loads code or escapes the limits of `LuaState`.
void OpenSandboxedLibraries(lua_State* lua);
/// The global `Params` and the ease enumerations.
void OpenParamsLibrary(lua_State* lua);
/// The global `Ombr`.
void OpenOmbrLibrary(lua_State* lua);
/// Empty for those that run no action.
std::span<const LuaArgument> ArgumentsOfOmbr(std::string_view function);

}  // namespace velkor::sequencer
