/*
 * Fills the global table `Params` with functions by which scripts make typed objects. One list of
 * builders drives them all: each function is the same C function, closed over its index in that
 * list. It reads the arguments by the builder's description, turns them into a new table and
 * attaches the metatable of the type. The metatables of `Vector3` and `MecanimProperty` also get
 * methods, and two enums become globals. The order in which a builder lists its arguments is the
 * order in which scripts pass them.
 */
#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_state.h"
#include "sequencer/lua/lua_values.h"
#include "sequencer/params/action_records.h"

#include <lauxlib.h>

namespace velkor::sequencer {
namespace {

using enum LuaKind;
using Arguments = std::vector<LuaArgument>;

/// A function of `Params`. It returns a table of its arguments, whose metatable tells its type.
struct Builder {
  // Doubles as the name of the function in `Params`. `SetMethods` and the arguments that expect an
  // object use the same text, so a renamed type must change in all three places.
  const char* type;
  Arguments arguments;
  bool isTween = false;  // its first argument, a vector, may also be three numbers
};

Arguments NumbersNamed(std::initializer_list<const char*> keys) {
  Arguments arguments;
  for (const char* key : keys) arguments.push_back({key, Number});
  return arguments;
}

LuaArgument Vector(const char* key) { return {key, Object, "Vector3"}; }

/// Those after the target.
Arguments TweenArguments(std::initializer_list<LuaArgument> more = {}) {
  // `more` comes after these five. As `ReadTween` starts them right after the target, `Speed` of
  // `PositionProperty` is the seventh argument when the target is a vector, and the ninth when it
  // is three numbers.
  Arguments arguments{LuaArgument{"EaseType", Number}.Or(0), Vector("StartValue").Or(),
                      LuaArgument{"UseLocalPosition", Bool}.Or(true), LuaArgument{"UseLocalRotation", Bool}.Or(true),
                      LuaArgument{"IsRelative", Bool}.Or(false)};
  arguments.insert(arguments.end(), more);
  return arguments;
}

const std::vector<Builder>& Builders() {
  using A = LuaArgument;
  // Must stay unchanged once built, because each closure in `Params` holds only an index into it.
  // The order of the entries is free, as `OpenParamsLibrary` counts them anew for each Lua state.
  static const std::vector<Builder> builders{
      {"Color", NumbersNamed({"r", "g", "b", "a"})},
      {"Vector2", NumbersNamed({"x", "y"})},
      {"Vector3", NumbersNamed({"x", "y", "z"})},
      {"Vector4", NumbersNamed({"x", "y", "z", "w"})},
      {"Quaternion", NumbersNamed({"x", "y", "z"})},
      {"Rect", NumbersNamed({"x", "y", "width", "height"})},
      {"ColorProperty", {A{"StartValue", Text}.Or(), A{"TargetValue", Text}.Or(), A{"EaseType", Number}.Or(0)}},
      {"MaterialProperty", {{"Name", Text}, {"Type", Text}, {"Value", Text}}},
      {"MecanimProperty", {{"Id", Text}, A{"Value", Scalar}.Or(), A{"CompleteState", Text}.Or()}},
      {"ParametricOffset", {{"Parameter", Number}, Vector("Offset")}},
      {"PositionProperty",
       TweenArguments({A{"Speed", Number}.Or(), A{"Spline", Object, "SplineProperty"}.Or(),
                       A{"StartTransform", Text}.Or(), A{"TargetTransform", Text}.Or()}),
       true},
      {"RotationProperty", TweenArguments(), true},
      {"ScaleProperty", TweenArguments(), true},
      {"ShakeProperty",
       {Vector("Amplitude"), Vector("Rotation"), {"Frequency", Number}, {"Randomness", Number}, {"Damping", Number}}},
      {"SplineProperty",
       {A{"StartControlPoint", Object, "ParametricOffset"}.Or(), A{"EndControlPoint", Object, "ParametricOffset"}.Or(),
        A{"ControlPoints", Objects, "ParametricOffset"}, A{"IsRelativeToMagnitude", Bool}.Or(false)}},
      {"TextProperty", {A{"Key", Text}.Or(), A{"Text", Text}.Or(), A{"Args", Texts}.Or()}},
  };
  return builders;
}

Json ReadTween(lua_State* lua, const Arguments& arguments) {
  static const Arguments components{LuaArgument{"x", Number}.Or(0), LuaArgument{"y", Number}.Or(0),
                                    LuaArgument{"z", Number}.Or(0)};
  // A table in first place is the target itself, so the rest begins at 2. Otherwise x, y and z
  // take places 1 to 3 and the rest begins at 4.
  const bool isVector = lua_istable(lua, 1);
  Json tween = ReadArguments(lua, arguments, isVector ? 2 : 4);
  tween.Set("TargetValue", isVector ? ReadArgument(lua, 1, Vector("TargetValue")) : ReadArguments(lua, components));
  return tween;
}

// Scripts give three Euler angles, but the object holds four components, so its x, y and z are not
// the numbers that were passed.
Json ToQuaternion(const Json& degrees) {
  const auto angle = [&](const char* axis) { return static_cast<float>(degrees[axis].AsDouble()); };
  const Quaternion turn = Quaternion::FromEuler({angle("x"), angle("y"), angle("z")});
  return Json::Object({{"x", turn.x}, {"y", turn.y}, {"z", turn.z}, {"w", turn.w}});
}

/// Gives an object within the table on top of the stack its type, so that a script can use it again.
void SetFieldType(lua_State* lua, const char* key, const char* type) {
  // An optional argument that was left out is nil here and gets no type. `lua_getfield` pushes a
  // value in either case, hence the pop outside the condition.
  if (lua_getfield(lua, -1, key) == LUA_TTABLE) SetLuaType(lua, type);
  lua_pop(lua, 1);
}

int Build(lua_State* lua) {
  const Builder& builder = Builders()[lua_tointeger(lua, lua_upvalueindex(1))];
  const Json value = builder.isTween ? ReadTween(lua, builder.arguments) : ReadArguments(lua, builder.arguments);
  // The way through Json keeps only data, so nested objects lose their metatables and get them
  // again below.
  PushLuaValue(lua, builder.type == std::string_view("Quaternion") ? ToQuaternion(value) : value);
  SetLuaType(lua, builder.type);
  for (const LuaArgument& argument : builder.arguments) {
    if (argument.kind == Object) SetFieldType(lua, argument.key, argument.type);
  }
  // `ReadTween` reads the target apart from the list, so the loop above doesn't meet it.
  if (builder.isTween) SetFieldType(lua, "TargetValue", "Vector3");
  return 1;
}

/// A vector within a property is the same as any other.
int GetVector3(lua_State* lua) {
  // Drops whatever follows the object, which is returned as the same table, not as a copy.
  lua_settop(lua, 1);
  return 1;
}

template <auto kGetValue>
int GetMecanimValue(lua_State* lua) {
  // The table is read anew at each call, so the answer follows changes that the script has made to
  // its fields.
  PushLuaValue(lua, (Read<MecanimProperties>(ReadLuaValue(lua, 1)).*kGetValue)());
  return 1;
}

/// Of all objects that `Params` makes of that type.
void SetMethods(lua_State* lua, const char* type, std::initializer_list<luaL_Reg> methods) {
  // If the registry already has a metatable of this name, `luaL_newmetatable` pushes that one, and
  // only its `__index` is replaced.
  luaL_newmetatable(lua, type);
  lua_newtable(lua);
  for (const luaL_Reg& method : methods) {
    lua_pushcfunction(lua, method.func);
    lua_setfield(lua, -2, method.name);
  }
  lua_setfield(lua, -2, "__index");
  lua_pop(lua, 1);
}

template <class Enum>
void SetEnumGlobal(lua_State* lua, const char* name) {
  Json values = Json::Object();
  // Scripts get plain numbers by name, which suits arguments such as `EaseType` that are read as
  // `Number`.
  for (const Enum value : EnumValues<Enum>()) values.Set(EnumName(value), static_cast<int>(value));
  PushLuaValue(lua, values);
  lua_setglobal(lua, name);
}

}  // namespace

void OpenParamsLibrary(lua_State* lua) {
  lua_createtable(lua, 0, static_cast<int>(Builders().size()));
  lua_Integer index = 0;
  for (const Builder& builder : Builders()) {
    // Must count in step with the loop, as `Build` looks the builder up by this number.
    lua_pushinteger(lua, index++);
    lua_pushcclosure(lua, &LuaState::Export<&Build>, 1);
    lua_setfield(lua, -2, builder.type);
  }
  lua_setglobal(lua, "Params");
  SetMethods(lua, "Vector3", {{"GetVector3", &LuaState::Export<&GetVector3>}});
  SetMethods(lua, "MecanimProperty",
             {{"GetIntValue", &LuaState::Export<&GetMecanimValue<&MecanimProperties::GetIntValue>>},
              {"GetBoolValue", &LuaState::Export<&GetMecanimValue<&MecanimProperties::GetBoolValue>>},
              {"GetFloatValue", &LuaState::Export<&GetMecanimValue<&MecanimProperties::GetFloatValue>>}});
  SetEnumGlobal<Ease>(lua, "TweenEaseType");
  SetEnumGlobal<DampingEase>(lua, "DampEaser.EaseType");
}

}  // namespace velkor::sequencer
