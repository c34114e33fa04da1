/*
 * Translates between Lua and the program: plain values travel as `Json`, event parameters as
 * userdata that holds a shared pointer. Its metatable leads reads to `GetParam`, which hands out
 * bound methods or copies of values, and writes to `SetParam`, which changes the shared object
 * through `SetEventParam`. Failures are thrown as C++ exceptions, which `LuaState::Export` turns
 * into Lua errors. Reading and copying are charged to the script's steps.
 */
#include "sequencer/lua/lua_values.h"

#include "engine/templates/fields.h"
#include "sequencer/lua/lua_state.h"
#include "sequencer/params/event_param.h"

#include <fmt/format.h>
#include <lauxlib.h>

#include <algorithm>
#include <cmath>

namespace velkor::sequencer {

static void Describe(Fields& f, BoosterRewardParam& r) {
  f("Name", r.name)("Description", r.description)("Amount", r.amount)("BoosterColor", r.boosterColor);
  f("AssetPrefab", r.assetPrefab)("BundlePrefab", r.bundlePrefab);
  f("RibbonAssetPrefab", r.ribbonAssetPrefab)("RibbonBundlePrefab", r.ribbonBundlePrefab);
}

namespace {

// The outermost table has depth 0, so nine levels pass. This also stops a table that contains
// itself.
constexpr int kMaxDepth = 8;
constexpr double kMaxNumber = 1e18;
// With 2,000,000 steps, one resume can read fewer than 200,000 values or make 2,000 copies of
// event parameters.
constexpr double kStepsPerValue = 10, kStepsPerCopy = 1000;
constexpr const char* kEventParams = "EventParams";

using SharedParams = std::shared_ptr<EventParams>;

std::string_view ReadString(lua_State* lua, int index) {
  size_t size = 0;
  // Callers make sure that it is a string: `lua_tolstring` converts a number in place, and a key
  // changed like that would confuse `lua_next`. The view is only good while Lua keeps the string,
  // so it is copied into `Json` at once.
  const char* text = lua_tolstring(lua, index, &size);
  LuaState::Of(lua).Charge(static_cast<double>(size));
  return {text, size};
}

Json ReadValue(lua_State* lua, int index, int depth);

// A table with whole-number keys becomes an array in the order of its keys. Gaps close up, and
// members with string keys follow without their names: {[5]="b", [2]="a", x="c"} gives ["a", "b",
// "c"]. With string keys alone it becomes an object, and an empty table becomes an empty array.
Json ReadTable(lua_State* lua, int table, int depth) {
  if (depth > kMaxDepth) throw std::invalid_argument("tables are nested too deeply");
  // Each level keeps a key and a value on the stack while it reads deeper ones, and Lua guarantees
  // a C function only 20 free slots.
  luaL_checkstack(lua, 3, nullptr);
  std::vector<std::pair<lua_Integer, Json>> items;
  Json members;
  for (lua_pushnil(lua); lua_next(lua, table); lua_pop(lua, 1)) {
    Json value = ReadValue(lua, -1, depth + 1);
    if (lua_isinteger(lua, -2)) {
      items.emplace_back(lua_tointeger(lua, -2), std::move(value));
    } else if (lua_type(lua, -2) == LUA_TSTRING) {
      LuaState::Of(lua).Charge(static_cast<double>(members.Size()));  // `Set` searches the members
      members.Set(ReadString(lua, -2), std::move(value));
    } else {
      // Lua stores the key 2.0 as the whole number 2, so among numbers only fractions such as 1.5
      // end up here.
      throw std::invalid_argument("a table has a key that is neither a whole number nor a string");
    }
  }
  if (items.empty()) return members ? members : Json::Array();
  // `lua_next` visits keys in no particular order.
  std::ranges::sort(items, {}, &std::pair<lua_Integer, Json>::first);
  Json list = Json::Array();
  for (auto& [index, value] : items) list.Append(std::move(value));
  for (const auto& [name, value] : members.Members()) list.Append(value);
  return list;
}

Json ReadValue(lua_State* lua, int index, int depth) {
  LuaState::Of(lua).Charge(kStepsPerValue);
  switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL:
      return {};
    case LUA_TBOOLEAN:
      return lua_toboolean(lua, index) != 0;
    case LUA_TNUMBER:
      // The negated comparison also refuses NaN, which compares false with everything.
      if (!(std::abs(lua_tonumber(lua, index)) <= kMaxNumber)) throw std::invalid_argument("a number is out of range");
      if (lua_isinteger(lua, index)) return static_cast<int64_t>(lua_tointeger(lua, index));
      return lua_tonumber(lua, index);
    case LUA_TSTRING:
      return ReadString(lua, index);
    case LUA_TTABLE:
      // `ReadTable` pushes keys and values, which would shift the meaning of a relative index such
      // as -1.
      return ReadTable(lua, lua_absindex(lua, index), depth);
    default:
      throw std::invalid_argument(fmt::format("a {} can't be used here", luaL_typename(lua, index)));
  }
}

Json VectorToJson(const Json& numbers) {
  return Json::Object({{"x", numbers[0]}, {"y", numbers[1]}, {"z", numbers[2]}});
}

EventParams& ParamsAt(lua_State* lua, int index) {
  const auto& params = *static_cast<SharedParams*>(luaL_checkudata(lua, index, kEventParams));
  if (!params) throw std::invalid_argument("these event parameters were collected");  // a key of a weak table
  return *params;
}

const EventParam& FindParam(const char* name) {
  if (const EventParam* param = EventParam::Find(name)) return *param;
  throw std::invalid_argument(fmt::format("there is no event parameter '{}'", name));
}

template <class T>
void Assign(T& member, const Json& value) {
  // The branch is chosen by the member's type. Nil empties a text, list or dictionary; numbers and
  // vectors leave it to `Read`. Types without a branch compile too and throw only when a script
  // assigns to them, so the table in `SetEventParam` can hold every parameter.
  if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, Decimal> || std::is_same_v<T, Vector3>) {
    member = Read<T>(value);
  } else if constexpr (std::is_same_v<T, EventParams::Text>) {
    member = value ? T(value.AsText()) : std::nullopt;
  } else if constexpr (std::is_same_v<T, EventParams::List>) {
    member = value ? std::make_shared<ListParam>(Read<std::vector<std::string>>(value)) : nullptr;
  } else if constexpr (std::is_same_v<T, EventParams::Dictionary>) {
    DictionaryParam::Map map;
    // An empty Lua table arrives as an empty array, since `ReadTable` can't tell which kind was
    // meant. Here it makes an empty dictionary.
    if (!value.IsArray() || value.Size() > 0) {
      for (const auto& [key, item] : value.Members()) map[key] = item.AsText();
    }
    member = value ? std::make_shared<DictionaryParam>(std::move(map), "") : nullptr;
  } else {
    throw std::invalid_argument("this event parameter is read-only");
  }
}

// The methods of lists and dictionaries. Upvalues: the event's parameters and the name of one.

const EventParam& BoundParam(lua_State* lua) { return FindParam(lua_tostring(lua, lua_upvalueindex(2))); }

const IEventParamProperty* BoundValue(lua_State* lua) {
  // Looked up again at each call, so the methods see the event's present value and not the copy
  // they were called on.
  return BoundParam(lua).ReadProperty(ParamsAt(lua, lua_upvalueindex(1)));
}

int GetValueForIndex(lua_State* lua) {
  const auto* value = dynamic_cast<const IIndexable*>(BoundValue(lua));
  if (!value) return 0;
  // The key is the last argument, whether the call used a colon or a point.
  PushLuaValue(lua, value->GetValueForIndex(luaL_checkstring(lua, lua_gettop(lua))));
  return 1;
}

int GetValueForKey(lua_State* lua) {
  try {
    return GetValueForIndex(lua);
  } catch (const InvalidEventParamsException&) {
    throw InvalidEventParamsException(
        fmt::format("Cannot GetValueForKey with unknown key '{}'.", luaL_checkstring(lua, lua_gettop(lua))));
  }
}

/// Empties the event's value, and the copy on which it is called.
int ClearItems(lua_State* lua) {
  // Comes first, so if the parameter is read-only, this throws before the copy is touched.
  SetEventParam(ParamsAt(lua, lua_upvalueindex(1)), BoundParam(lua).Name(), Json::Array());
  // Called with a point and no argument, there is no copy to empty.
  if (!lua_istable(lua, 1)) return 0;
  lua_settop(lua, 1);
  for (lua_pushnil(lua); lua_next(lua, 1);) {
    LuaState::Of(lua).Charge(kStepsPerValue);
    lua_pop(lua, 1);
    // `lua_rawset` consumes this second key and the nil, which leaves the first key for
    // `lua_next`. Lua allows clearing existing fields during a traversal.
    lua_pushvalue(lua, -1);
    lua_pushnil(lua);
    lua_rawset(lua, 1);
  }
  return 0;
}

/// A copy of the items, with methods.
void PushIndexable(lua_State* lua, const IIndexable& indexable) {
  // Starts as an array and not as null, which would be pushed as nil and couldn't carry the
  // methods.
  Json items = Json::Array();
  if (const auto* list = dynamic_cast<const ListParam*>(&indexable)) items = Write(list->Items());
  if (const auto* list = dynamic_cast<const EnumerableParam*>(&indexable)) items = Write(list->Items());
  const auto* dictionary = dynamic_cast<const DictionaryParam*>(&indexable);
  if (dictionary) {
    for (const auto& [key, value] : dictionary->Items()) items.Set(key, value);
  }
  PushLuaValue(lua, items);
  lua_createtable(lua, 0, 1);
  lua_createtable(lua, 0, 3);
  const auto addMethod = [lua](const char* name, lua_CFunction method) {
    // Stack slots 1 and 2 still hold the arguments of `__index`, the parameters and the name,
    // which become the upvalues that `BoundValue` reads. So this may only be called from
    // `GetParam`.
    lua_pushvalue(lua, 1);
    lua_pushvalue(lua, 2);
    lua_pushcclosure(lua, method, 2);
    lua_setfield(lua, -2, name);
  };
  addMethod("GetValueForIndex", &LuaState::Export<&GetValueForIndex>);
  if (dictionary) addMethod("GetValueForKey", &LuaState::Export<&GetValueForKey>);
  addMethod("Clear", &LuaState::Export<&ClearItems>);
  // Lua looks here only for keys that the items themselves lack.
  lua_setfield(lua, -2, "__index");
  lua_setmetatable(lua, -2);
}

// The methods have the parameters as their upvalue, so they can be called with a colon or a point.

EventParams& BoundParams(lua_State* lua) { return ParamsAt(lua, lua_upvalueindex(1)); }

int ResetParams(lua_State* lua) {
  LuaState::Of(lua).Charge(kStepsPerCopy);
  // Assigns to the object and keeps the pointer, so everyone who shares these parameters sees the
  // reset.
  BoundParams(lua) = EventParams();
  return 0;
}

int CloneParams(lua_State* lua) {
  LuaState::Of(lua).Charge(kStepsPerCopy);
  PushEventParams(lua, std::make_shared<EventParams>(BoundParams(lua)));
  lua_newuserdatauv(lua, sizeof(EventParams), 0);  // counts the copy towards the script's memory limit
  // As the clone's user value, the block stays alive as long as the clone does.
  lua_setiuservalue(lua, -2, 1);
  return 1;
}

int ClearBoosterRewards(lua_State* lua) {
  BoundParams(lua).numBoostersRewards = 0;
  return 0;
}

int AddRewards(lua_State* lua) {
  BoundParams(lua).AddRewards(Read<std::vector<BoosterRewardParam>>(ReadLuaValue(lua, lua_gettop(lua))));
  return 0;
}

Json ToJson(std::span<const SymbolGroupCountEvent> counts) {
  Json list = Json::Array();
  for (const auto& count : counts) list.Append(Json::Object({{"Group", count.group}, {"Value", count.value}}));
  return list;
}

/// -1 for a group that isn't in the list.
int PushCountOf(lua_State* lua, std::string_view group, const Json& counts) {
  const JsonItems items = counts.Items();
  const auto found = std::ranges::find_if(items, [&](const Json& count) { return count["Group"].AsText("") == group; });
  lua_pushinteger(lua, found == items.end() ? -1 : (*found)["Value"].AsInt());
  return 1;
}

// After a colon the parameters come first: `p:GetGroupCountValue("A", "B")` has its arguments at 2
// and 3, the form with a point at 1 and 2. Counting from the front lets the later ones be left
// out.
int FirstArgument(lua_State* lua) { return lua_isuserdata(lua, 1) ? 2 : 1; }

int GetGroupCountValue(lua_State* lua) {
  const int first = FirstArgument(lua);
  const EventParam* list = EventParam::Find(luaL_optstring(lua, first, ""));
  return PushCountOf(lua, luaL_optstring(lua, first + 1, ""),
                     list ? ToJson(list->ReadGroupCounts(BoundParams(lua))) : Json());
}

int GroupCountValue(lua_State* lua) {
  // Takes the list itself, such as one that `GetParam` returned, where `GetGroupCountValue` takes
  // the parameter's name.
  const int first = FirstArgument(lua);
  return PushCountOf(lua, luaL_optstring(lua, first + 1, ""), ReadLuaValue(lua, first));
}

int GetParam(lua_State* lua) {
  constexpr luaL_Reg kMethods[] = {{"Reset", &LuaState::Export<&ResetParams>},
                                   {"Clone", &LuaState::Export<&CloneParams>},
                                   {"AddRewards", &LuaState::Export<&AddRewards>},
                                   {"ClearBoosterRewards", &LuaState::Export<&ClearBoosterRewards>},
                                   {"GetGroupCountValue", &LuaState::Export<&GetGroupCountValue>},
                                   {"GroupCountValue", &LuaState::Export<&GroupCountValue>}};
  const EventParams& params = ParamsAt(lua, 1);
  const char* name = luaL_checkstring(lua, 2);
  // Methods are matched before parameters, so a parameter with the same name would be hidden.
  for (const luaL_Reg& method : kMethods) {
    if (std::string_view(method.name) != name) continue;
    // The closure holds the userdata, so a method that a script has stored still works later.
    lua_pushvalue(lua, 1);
    lua_pushcclosure(lua, method.func, 1);
    return 1;
  }
  const EventParam& param = FindParam(name);
  if (const auto* indexable = dynamic_cast<const IIndexable*>(param.ReadProperty(params))) {
    PushIndexable(lua, *indexable);
    return 1;
  }
  // A parameter with an empty list goes on to the plain `Read` below.
  if (const auto counts = param.ReadGroupCounts(params); !counts.empty()) {
    PushLuaValue(lua, ToJson(counts));
    return 1;
  }
  const Json value = param.Read(params);
  // Lists have returned above, so an array is taken as a vector: [1, 2, 3] becomes {x=1, y=2,
  // z=3}.
  PushLuaValue(lua, value.IsArray() ? VectorToJson(value) : value);
  if (value.IsArray()) SetLuaType(lua, "Vector3");
  return 1;
}

int SetParam(lua_State* lua) {
  // `FindParam` goes first, so a misspelt name gets its own message and not the one for read-only
  // parameters.
  SetEventParam(ParamsAt(lua, 1), FindParam(luaL_checkstring(lua, 2)).Name(), ReadLuaValue(lua, 3));
  return 0;
}

int ReleaseParams(lua_State* lua) {
  // Resets the pointer and doesn't destroy it, so if a script still reaches the userdata,
  // `ParamsAt` finds null. Lua frees the block itself.
  static_cast<SharedParams*>(lua_touserdata(lua, 1))->reset();
  return 0;
}

}  // namespace

void SetEventParam(EventParams& params, std::string_view name, const Json& value) {
// Each row of the table becomes one comparison, which picks the `Assign` for that member's type. A
// name that no row has falls through to the error.
#define PARAM(Type, Name, member) \
  if (name == #Name) return Assign(params.member, value);
#include "sequencer/params/event_params_table.inc"  // NOLINT
#undef PARAM
  throw std::invalid_argument("this event parameter is read-only");
}

Json ReadLuaValue(lua_State* lua, int index) { return ReadValue(lua, index, 0); }

void PushLuaValue(lua_State* lua, const Json& value) {
  // Room for a table, a key and a value; nested values reserve their own. Each call leaves exactly
  // one value on the stack, on which the loops below rely.
  luaL_checkstack(lua, 3, nullptr);
  if (value.IsBool()) {
    lua_pushboolean(lua, value.AsBool());
  } else if (value.IsNumber()) {
    // "12" becomes an integer and "1.5" a float. On failure nothing is pushed, so nil takes the
    // place.
    if (!lua_stringtonumber(lua, value.ToText().c_str())) lua_pushnil(lua);  // keeps whole numbers exact
  } else if (value.IsText()) {
    lua_pushlstring(lua, value.AsText().data(), value.AsText().size());
  } else if (value.IsArray()) {
    lua_createtable(lua, static_cast<int>(value.Size()), 0);
    lua_Integer index = 0;
    for (const Json& item : value.Items()) {
      PushLuaValue(lua, item);
      lua_rawseti(lua, -2, ++index);
    }
  } else if (value.IsObject()) {
    lua_createtable(lua, 0, static_cast<int>(value.Size()));
    for (const auto& [key, member] : value.Members()) {
      lua_pushlstring(lua, key.data(), key.size());
      PushLuaValue(lua, member);
      lua_rawset(lua, -3);
    }
  } else {
    lua_pushnil(lua);
  }
}

void SetLuaType(lua_State* lua, const char* type) {
  // Created once per state; later calls fetch the same metatable from the registry.
  luaL_newmetatable(lua, type);
  lua_pushboolean(lua, false);
  lua_setfield(lua, -2, "__metatable");  // a script could add `__gc`
  lua_setmetatable(lua, -2);
}

void PushEventParams(lua_State* lua, const std::shared_ptr<EventParams>& params) {
  // The collector only sees the pointer: tell it what the parameters weigh.
  lua_gc(lua, LUA_GCSTEP, static_cast<int>(sizeof(EventParams) / 1024 + 1));
  // The one user value is for the block that `CloneParams` attaches.
  void* place = lua_newuserdatauv(lua, sizeof(SharedParams), 1);
  // True only the first time in a state, so the functions are registered once.
  if (luaL_newmetatable(lua, kEventParams)) {
    constexpr luaL_Reg kMetamethods[] = {{"__index", &LuaState::Export<&GetParam>},
                                         {"__newindex", &LuaState::Export<&SetParam>},
                                         {"__gc", &ReleaseParams},
                                         {"__metatable", nullptr},  // false, which hides the others from scripts
                                         {nullptr, nullptr}};
    luaL_setfuncs(lua, kMetamethods, 0);
  }
  // Constructed after the calls that may run out of memory, so an error there can't leak a
  // reference. The metatable comes last, so `__gc` never sees raw memory.
  std::construct_at(static_cast<SharedParams*>(place), params);
  lua_setmetatable(lua, -2);
}

}  // namespace velkor::sequencer
