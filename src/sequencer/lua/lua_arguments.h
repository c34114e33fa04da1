#pragma once

#include "base/json/json.h"

#include <cstdint>
#include <span>
#include <utility>

struct lua_State;

namespace velkor::sequencer {

enum class LuaKind : uint8_t {
  Bool,
  Number,
  Numbers,
  Text,    // a string or a number
  Texts,   // a table of texts, or one
  Scalar,  // a text or a boolean
  Paths,   // a table of strings, or one
  Asset,   // { [asset] = bundle }
  Assets,
  Object,  // made by the function of `Params` that `type` names
  Objects,
};

/// One argument of an API function, and the key under which an action reads it.
struct LuaArgument {
  const char* key;
  LuaKind kind;
  const char* type = nullptr;
  bool isOptional = false;
  Json fallback = {};

  /// May be nil or left out.
  LuaArgument Or(Json value = {}) const { return {key, kind, type, true, std::move(value)}; }
};

/// Throws `std::invalid_argument`, naming the argument, for a value of another kind.
Json ReadArgument(lua_State* lua, int index, const LuaArgument& argument);
/// An object of the arguments from `first` on.
Json ReadArguments(lua_State* lua, std::span<const LuaArgument> arguments, int first = 1);

}  // namespace velkor::sequencer
