#pragma once

struct lua_State;

namespace velkor::sequencer {

/// Base, string, table, math and coroutine, without what loads code or escapes the limits of `LuaState`.
void OpenSandboxedLibraries(lua_State* lua);
/// The global `Params` and the ease enumerations.
void OpenParamsLibrary(lua_State* lua);
/// The global `Ombr`.
void OpenOmbrLibrary(lua_State* lua);

}  // namespace velkor::sequencer
