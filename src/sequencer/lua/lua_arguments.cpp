/*
 * Reads the arguments of a Lua call from the stack, checks each against its declared kind and
 * brings it into the Json form that actions expect. `ReadArguments` walks the declarations and the
 * stack side by side, and `ReadArgument` adds the argument's key to the message of whatever
 * `Convert` throws.
 */
#include "sequencer/lua/lua_arguments.h"

#include "sequencer/lua/lua_values.h"

#include <fmt/format.h>
#include <lauxlib.h>

#include <algorithm>

namespace velkor::sequencer {
namespace {

void Expect(bool holds, std::string_view what) {
  if (!holds) throw std::invalid_argument(fmt::format("{} expected", what));
}

// A number passes for a text and stays a number in the result.
bool IsText(const Json& value) { return value.IsText() || value.IsNumber(); }

// An empty list passes, whatever the item check is.
bool IsListOf(const Json& list, bool (*isItem)(const Json&)) {
  return list.IsArray() && std::ranges::all_of(list.Items(), isItem);
}

bool HasType(lua_State* lua, int index, const char* type) {
  // `lua_getmetatable` pushes nothing when there is no metatable, so this way out leaves the stack
  // as it was.
  if (!lua_istable(lua, index) || !lua_getmetatable(lua, index)) return false;
  luaL_getmetatable(lua, type);
  // Compares identity: the table must carry the very metatable registered under the type's name.
  const bool isSame = lua_rawequal(lua, -1, -2);
  lua_pop(lua, 2);
  return isSame;
}

/// The values of a table whose entries have names.
Json ToList(const Json& table) {
  Json list = Json::Array();
  for (const auto& [name, value] : table.Members()) list.Append(value);
  return list;
}

Json ToAssets(const Json& table) {
  Json assets = Json::Array();
  // An empty Lua table has no keys that would mark it as an object, so it arrives as an array and
  // means no assets.
  if (table.IsArray() && table.Size() == 0) return assets;
  Expect(table.IsObject(), "{ [asset] = bundle }");
  for (const auto& [asset, bundle] : table.Members()) {
    // The table { hero = "main" } becomes one item with the Bundle "main" and the Asset "hero".
    assets.Append(Json::Object({{"Bundle", bundle.AsText()}, {"Asset", asset}}));
  }
  return assets;
}

Json Convert(lua_State* lua, int index, const LuaArgument& argument) {
  Json value = ReadLuaValue(lua, index);
  // A required argument that is nil goes on to the switch and fails the check of its kind.
  if (!value && argument.isOptional) return argument.fallback;
  switch (argument.kind) {
    case LuaKind::Bool:
      Expect(value.IsBool(), "a boolean");
      break;
    case LuaKind::Number:
      Expect(value.IsNumber(), "a number");
      break;
    case LuaKind::Numbers:
      Expect(IsListOf(value, [](const Json& item) { return item.IsNumber(); }), "a table of numbers");
      break;
    case LuaKind::Scalar:
      if (value.IsBool()) return value.AsBool() ? "true" : "false";
      [[fallthrough]];
    case LuaKind::Text:
      Expect(IsText(value), "a string");
      break;
    case LuaKind::Texts:
      // One text becomes a list of one, so actions find a list either way. `Paths` leaves a single
      // text as it is.
      if (IsText(value)) return Json::Array({value});
      Expect(IsListOf(value, &IsText), "a string or a table of strings");
      break;
    case LuaKind::Paths:
      if (value.IsObject()) value = ToList(value);
      Expect(value.IsText() || IsListOf(value, &IsText), "a string or a table of strings");
      break;
    case LuaKind::Asset:
      value = ToAssets(value);
      // Exactly one entry is allowed: an empty table fails just like one with two.
      if (value.Size() == 1) return value[0];
      throw std::invalid_argument(
          fmt::format("The assetDataItems Table can contain only a single item but contains {}", value.Size()));
    case LuaKind::Assets:
      return ToAssets(value);
    case LuaKind::Object:
      // The type is checked on the Lua value, where the metatable is.
      Expect(HasType(lua, index, argument.type), argument.type);
      break;
    case LuaKind::Objects:
      Expect(value.IsArray(), "a table");
      // `lua_next` needs the key on top, so only the value is popped after each round. The key and
      // value shift relative indices, hence the absolute one from `ReadArgument`.
      for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) {
        Expect(HasType(lua, -1, argument.type), argument.type);
      }
      break;
  }
  return value;
}

}  // namespace

Json ReadArgument(lua_State* lua, int index, const LuaArgument& argument) {
  try {
    return Convert(lua, lua_absindex(lua, index), argument);
  } catch (const std::exception& error) {
    throw std::invalid_argument(fmt::format("bad argument '{}': {}", argument.key, error.what()));
  }
}

Json ReadArguments(lua_State* lua, std::span<const LuaArgument> arguments, int first) {
  Json values = Json::Object();
  for (const LuaArgument& argument : arguments) {
    // The position moves on even if an argument is left out. With `first` 1 and a nil in second
    // place, the third is still read from 3. A nil without a fallback gets no key.
    if (Json value = ReadArgument(lua, first++, argument)) values.Set(argument.key, std::move(value));
  }
  return values;
}

}  // namespace velkor::sequencer
