#include "base/log/log.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_state.h"

#include <lauxlib.h>
#include <lualib.h>

#include <cctype>

namespace velkor::sequencer {
namespace {

// Lua disables hooks from the moment that one raises an error until the error is caught. The standard forms of these
// functions would run a script's code in between: a message handler, or the `__close` of a failed coroutine.
constexpr std::string_view kReplacements = R"(
local pcall, error, create, resume, status, close =
      pcall, error, coroutine.create, coroutine.resume, coroutine.status, coroutine.close
local function handle(handler, ok, ...) if ok then return true, ... end return false, (handler((...))) end
local function unwrap(ok, ...) if ok then return ... end error((...), 0) end
function xpcall(f, handler, ...) return handle(handler, pcall(f, ...)) end
function coroutine.wrap(f) local co = create(f) return function(...) return unwrap(resume(co, ...)) end end
function coroutine.close(co) return status(co) == "dead" or close(co) end
)";

int Print(lua_State* lua) {
  std::string line;
  for (int i = 1; i <= lua_gettop(lua); ++i) {
    size_t size = 0;
    const char* text = luaL_tolstring(lua, i, &size);
    LuaState::Of(lua).Charge(1000 + static_cast<double>(size));
    line.append(i > 1 ? "\t" : "").append(text, size);
    lua_pop(lua, 1);
  }
  Logger::Get("ZINTH").Error(line);
  return 0;
}

// No hook runs inside a library function. Each of these checks a call before it is made, and returns its steps.

double SetMetatableCost(lua_State* lua) {
  if (!lua_istable(lua, 2)) return 0;
  lua_pushliteral(lua, "__gc");
  if (lua_rawget(lua, 2) != LUA_TNIL) throw std::runtime_error("__gc is not available");  // finalizers have no hooks
  lua_pop(lua, 1);
  return 0;
}

/// An upper bound of the backtracking: the ways to divide the subject among the items of variable length.
double PatternCost(lua_State* lua) {
  size_t subjectSize = 0, size = 0;
  luaL_checklstring(lua, 1, &subjectSize);
  const char* pattern = luaL_checklstring(lua, 2, &size);
  const auto length = static_cast<double>(subjectSize);
  double ways = length + 1, items = 1;
  for (size_t i = 0; i < size; ++i) {
    bool varies = std::string_view("*+-?").find(pattern[i]) != std::string_view::npos;
    if (pattern[i] == '%') {
      const auto escaped = static_cast<unsigned char>(pattern[++i]);
      varies = escaped == 'b' || std::isdigit(escaped);
      if (escaped == 'b') i += 2;
    } else if (pattern[i] == '[') {
      i += pattern[i + 1] == '^' ? 2 : 1;
      while (i < size) {  // the first character of a set may be ']'
        i += pattern[i] == '%' ? 2 : 1;
        if (i < size && pattern[i] == ']') break;
      }
    }
    if (!varies) continue;
    ++items;
    ways *= (length + items) / items;
  }
  return (ways + 256) * static_cast<double>(size) / 256;
}

/// These read a format, whatever else they do.
double FormatCost(lua_State* lua) {
  size_t size = 0;
  luaL_checklstring(lua, 1, &size);
  return static_cast<double>(size);
}

double RepeatCost(lua_State* lua) { return std::max(0.0, lua_tonumber(lua, 2)) / 16; }

/// For a range of indices that begins at that argument.
template <int kArgument>
double RangeCost(lua_State* lua) {
  // Unsigned, because large indices lose their difference as floating-point numbers.
  const lua_Integer first = lua_tointeger(lua, kArgument), last = lua_tointeger(lua, kArgument + 1);
  return last > first ? static_cast<double>(static_cast<lua_Unsigned>(last) - static_cast<lua_Unsigned>(first)) : 0;
}

/// For functions that visit every item when they get at least so many arguments.
template <int kArguments>
double ListCost(lua_State* lua) {
  luaL_checktype(lua, 1, LUA_TTABLE);
  if (luaL_getmetafield(lua, 1, "__len") != LUA_TNIL) throw std::runtime_error("a table without __len is expected");
  return lua_gettop(lua) >= kArguments ? static_cast<double>(lua_rawlen(lua, 1)) : 0;
}

double ConcatCost(lua_State* lua) { return ListCost<1>(lua) + RangeCost<3>(lua); }

/// Comparing strings takes as long as they are.
double SortCost(lua_State* lua) {
  const double count = ListCost<1>(lua);
  LuaState::Of(lua).Charge(count);
  double bytes = 0;
  for (lua_Integer i = 1; static_cast<double>(i) <= count; ++i) {
    if (lua_geti(lua, 1, i) == LUA_TSTRING) bytes += static_cast<double>(lua_rawlen(lua, -1));
    lua_pop(lua, 1);
  }
  return count * 16 + bytes / 4;
}

template <double (*kCost)(lua_State*)>
int CallCharged(lua_State* lua) {
  LuaState::Of(lua).Charge(kCost(lua));
  return lua_tocfunction(lua, lua_upvalueindex(1))(lua);
}

template <double (*kCost)(lua_State*)>
void ChargeFor(lua_State* lua, const char* library, std::initializer_list<const char*> functions) {
  lua_getglobal(lua, library);
  for (const char* function : functions) {
    lua_getfield(lua, -1, function);
    lua_pushcclosure(lua, &LuaState::Export<&CallCharged<kCost>>, 1);
    lua_setfield(lua, -2, function);
  }
  lua_pop(lua, 1);
}

}  // namespace

void OpenSandboxedLibraries(lua_State* lua) {
  constexpr luaL_Reg kLibraries[] = {{"_G", luaopen_base},
                                     {"string", luaopen_string},
                                     {"table", luaopen_table},
                                     {"math", luaopen_math},
                                     {"coroutine", luaopen_coroutine}};
  for (const auto& [name, open] : kLibraries) luaL_requiref(lua, name, open, 1);
  for (const char* name : {"dofile", "loadfile", "load", "collectgarbage", "warn"}) {
    lua_pushnil(lua);
    lua_setglobal(lua, name);
  }
  lua_getglobal(lua, "string");
  lua_pushnil(lua);
  lua_setfield(lua, -2, "dump");
  lua_settop(lua, 0);
  lua_register(lua, "print", &LuaState::Export<&Print>);

  ChargeFor<&SetMetatableCost>(lua, "_G", {"setmetatable"});
  ChargeFor<&PatternCost>(lua, "string", {"find", "match", "gmatch", "gsub"});
  ChargeFor<&RepeatCost>(lua, "string", {"rep"});
  ChargeFor<&FormatCost>(lua, "string", {"pack", "packsize", "unpack"});
  ChargeFor<&RangeCost<2>>(lua, "table", {"move"});
  ChargeFor<&ConcatCost>(lua, "table", {"concat"});
  ChargeFor<&SortCost>(lua, "table", {"sort"});
  ChargeFor<&ListCost<2>>(lua, "table", {"remove"});
  ChargeFor<&ListCost<3>>(lua, "table", {"insert"});

  luaL_loadbufferx(lua, kReplacements.data(), kReplacements.size(), "=sandbox", "t");
  lua_call(lua, 0, 0);
}

}  // namespace velkor::sequencer
