/*
 * Gives scripts the global `Ombr` and the methods of the adapter that `DontWait` can pass to a
 * function. Functions that run actions are rows of one table: a row has the arguments, the action
 * and an optional `adjust`. They share `RunAction`, which finds its row by an index in the
 * closure, reads the arguments into JSON, lets `adjust` check or rewrite them and passes the
 * action to the handler's runner. The functions written by hand, such as `Sleep`, also go through
 * `RunnerOf`, so they work only while a handler runs.
 */
#include "base/color.h"
#include "base/log/log.h"
#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_event_runner.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/params/action_params.h"

#include <fmt/format.h>
#include <lauxlib.h>

#include <algorithm>

namespace velkor::sequencer {
namespace {

using enum LuaKind;
using A = LuaArgument;
using Arguments = std::vector<LuaArgument>;

// The charge for calls that start or fast-forward actions; `DontWait` and refused sleeps are
// charged by the runner instead.
constexpr double kStepsPerAction = 200;

// What an `adjust` function works on: it may change the parameters, replace the action or throw to
// stop the call before the action starts.
struct Call {
  std::string_view action;
  Json params;
  const ViewLookup& views;
};

/// A function of `Ombr` that runs a sequence action with its arguments as the "MethodParams".
struct Function {
  const char* name;
  Arguments arguments;
  const char* action = name;
  void (*adjust)(Call& call) = nullptr;
};

void MakeRecursive(Call& call) { call.params.Set("IsRecursive", true); }

// `SetLayer(targets, layer, true)` runs the same action as `SetLayerRecursively`; the flag stays
// in the parameters.
void ChooseLayerAction(Call& call) {
  if (call.params["IsRecursive"].AsBool(false)) call.action = "SetLayerRecursively";
}

// The object found is not used: the lookup is there for the error it can raise before the action
// starts. Paths that were left out are skipped.
void RequireTransforms(Call& call) {
  for (const char* key : {"StartTransform", "TargetTransform"}) {
    const Json& path = call.params["PositionProperty"][key];
    if (path) TargetGameObject(call.views, std::string(path.AsText())).Get();
  }
}

void LimitRandomness(Call& call) {
  // The action adds one wave for each.
  if (call.params["ShakeProperty"]["Randomness"].AsInt() > 100) throw std::invalid_argument("Randomness is over 100");
}

void LimitIterations(Call& call) {
  // Without an interval, all of them play within one frame.
  const Json& iterations = call.params["Iterations"];
  if (iterations && iterations.AsDouble() > 1000) throw std::invalid_argument("Iterations is over 1000");
}

// Each part is held within 0 and 1, so 1.5 becomes 1 and -0.2 becomes 0. All four are read before
// `Set` replaces the object they come from.
void WriteColorAsText(Call& call) {
  const auto part = [&](const char* key) {
    return static_cast<float>(std::clamp(call.params["Color"][key].AsDouble(), 0.0, 1.0));
  };
  call.params.Set("Color", ToText(Color{part("r"), part("g"), part("b"), part("a")}));
}

// Moves everything but "Targets" one level down: `{Targets, StartDelay, EmissionRate}` becomes
// `{Targets, ParticleSystemProperty: {StartDelay, EmissionRate}}`.
void NestParticleSettings(Call& call) {
  Json settings = call.params;
  settings.Remove("Targets");
  call.params = Json::Object({{"Targets", call.params["Targets"]}, {"ParticleSystemProperty", settings}});
}

A Flag(const char* key, bool fallback = false) { return A{key, Bool}.Or(fallback); }
A Property(const char* type) { return {type, Object, type}; }
A OptionalVector(const char* key) { return A{key, Object, "Vector3"}.Or(); }

std::vector<Function> MakeFunctions() {
  // Shared by the rows below. These are constants, so `Or` yields a changed copy: `duration`
  // itself stays required, as in "Shake", while the tweens use `duration.Or()`.
  const A targets{"Targets", Paths}, parent{"Parent", Text}, name{"GameObjectName", Text}, duration{"Duration", Number};
  const A alpha{"Alpha", Text}, startAlpha = A{"StartAlpha", Text}.Or(), recursive = Flag("IsRecursive");
  const A position = Property("PositionProperty"), scale = Property("ScaleProperty");
  const A rotation = Property("RotationProperty"), relative = Flag("IsRelative");
  const A clip{"AudioClip", Asset}, clips{"AudioClips", Assets}, volume = A{"Volume", Number}.Or(1);
  const A text = A{"Text", Text}.Or(), args = A{"Args", Texts}.Or(), texts = A{"Texts", Objects, "TextProperty"}.Or();
  const A layer{"Layer", Text}, sortingLayer{"SortingLayer", Text}, sortingOrder = A{"SortingOrder", Text}.Or();

  const auto tween = [&](const A& property) {
    return Arguments{targets, property.Or(), duration.Or(), alpha.Or(), relative};
  };
  const Arguments transform{targets, position.Or(), scale.Or(), rotation.Or(), duration.Or(), alpha.Or(), relative};
  const Arguments color{targets, Property("ColorProperty").Or(), duration, recursive};
  const A parameter{"Mecanim", Object, "MecanimProperty"}, speed = A{"Speed", Number}.Or();
  const Arguments animator{targets, parameter, speed, recursive};
  const Arguments create{A{"Prefab", Asset},
                         parent,
                         name,
                         OptionalVector("Offset"),
                         OptionalVector("Scale"),
                         OptionalVector("Rotation"),
                         alpha.Or(),
                         Flag("IgnoreActionIfExists")};
  // Scripts pass the arguments in the order of the row, so a new one belongs at the end. The
  // action is written out where it differs from the name or where an `adjust` follows it, as in
  // "Shake". Names have to be unique: of two equal ones, scripts would get the later row and
  // `ArgumentsOfOmbr` the earlier.
  return {
      {"Wait", {duration.Or(), A{"DurationRangeMin", Number}.Or(), A{"DurationRangeMax", Number}.Or()}},
      {"WaitForTap", {targets, duration}},
      {"DoEventOnContext", {targets, {"EventName", Text}, args}},
      {"StopManagedCoroutine", {{"Id", Text}}},
      {"AdRotate", {targets, A{"Id", Text}.Or(), {"Interval", Number}, Flag("Loop", true)}},
      {"Log", {{"Text", Text}}},

      {"PositionTo", tween(position), "TransformTo", &RequireTransforms},
      {"PositionFrom", tween(position), "TransformFrom", &RequireTransforms},
      {"RotateTo", tween(rotation), "TransformTo"},
      {"RotateFrom", tween(rotation), "TransformFrom"},
      {"ScaleTo", tween(scale), "TransformTo"},
      {"ScaleFrom", tween(scale), "TransformFrom"},
      {"TransformTo", transform, "TransformTo", &RequireTransforms},
      {"TransformFrom", transform, "TransformFrom", &RequireTransforms},
      {"AlphaTo", {targets, alpha.Or(), startAlpha, duration.Or(), recursive}},
      {"AlphaToRecursively", {targets, alpha.Or(), startAlpha, duration.Or()}, "AlphaTo", &MakeRecursive},
      {"ColorTo", color},
      {"ColorFrom", color},
      {"Shake", {targets, Property("ShakeProperty"), duration}, "Shake", &LimitRandomness},

      {"MecanimSetBool", animator},
      {"MecanimSetFloat", animator},
      {"MecanimSetInteger", animator},
      {"MecanimSetTrigger", animator},
      {"MecanimSetSpeed", {targets, parameter.Or(), speed, recursive}},
      {"MecanimSetEnabled", {targets, {"Enabled", Bool}, recursive}},
      {"MecanimRebind", {targets}},
      {"SetSkeletonAnimatorInitialSkin", {targets, {"InitialSkinName", Text}}},

      {"SetLayer", {targets, layer, recursive}, "SetLayer", &ChooseLayerAction},
      {"SetLayerRecursively", {targets, layer}},
      {"SetSortingLayer", {targets, sortingLayer, sortingOrder, recursive}},
      {"SetSortingLayerRecursively", {targets, sortingLayer, sortingOrder}, "SetSortingLayer", &MakeRecursive},
      {"SetMaterialProperty", {targets, {"MaterialProperties", Objects, "MaterialProperty"}}},
      {"SetSpriteColor", {targets, Property("Color")}, "SetSpriteColor", &WriteColorAsText},
      {"EditParticleSystem",
       {targets, {"StartDelay", Numbers}, A{"EmissionRate", Number}.Or()},
       "EditParticleSystem",
       &NestParticleSettings},

      {"CreateView", create},
      {"CreatePooledView", create},
      {"CloneView", {targets, parent, name}},
      {"RemoveView", {targets}},
      {"RemoveViewChildren", {targets}, "RemoveChildren"},
      {"SetActive", {targets, {"Active", Bool}}},
      {"SetParent", {targets, parent}},
      {"SetImage", {{"Target", Text}, A{"Url", Text}.Or(), OptionalVector("Scale").Or(Json::Array({1, 1, 1}))}},

      {"PlaySound",
       {clip, A{"Iterations", Text}.Or(), A{"Interval", Number}.Or(), volume, Flag("Loop"),
        A{"MaxPlayingInstances", Number}.Or(-1)},
       "PlaySound",
       &LimitIterations},
      {"PlayRandomSoundOnce", {clips, volume}},
      {"StopSound", {{"AudioClipNames", Texts}}},
      {"StopLoopingSound", {{"AudioClipName", Text}}},
      {"CacheSounds", {clips, Flag("LockInCache")}},
      {"UncacheSounds", {clips}},
      {"PlayMusic", {clip, volume, Flag("Loop")}},
      {"StopMusic", {}},
      {"FadeMusic", {duration, volume}},

      {"SetText", {targets, text, A{"Format", Text}.Or(), args, texts}},
      {"SetExpressionText", {targets, {"Operator", Text}, text, args, texts}},
      {"TweenTextValue", {targets, text, {"StartValue", Number}, {"EndValue", Number}, duration.Or(), relative}},
  };
}

// Made on first use and not changed after: closures keep indexes into this list, and
// `ArgumentsOfOmbr` returns views of its arguments.
const std::vector<Function>& Functions() {
  static const std::vector<Function> functions = MakeFunctions();
  return functions;
}

LuaEventRunner& RunnerOf(lua_State* lua) {
  if (LuaEventRunner* runner = LuaState::Of(lua).CurrentRunner()) return *runner;
  throw std::runtime_error("No LuaRunnerAdapter is being tracked for coroutine[Main]! Call Ombr from event handlers.");
}

/// `AdRotate{Targets = ..., Id = ...}`, whose defaults differ from those of the form with four arguments.
Json ReadAdRotateTable(lua_State* lua) {
  static const Arguments fields{{"Targets", Paths}, A{"Id", Text}.Or(), A{"Interval", Number}.Or(), Flag("Loop")};
  // A missing field pushes nil, so the others keep their places: `{Targets = t, Loop = true}`
  // gives t, nil, nil, true at 2 to 5. The table has to be alone on the stack.
  for (const LuaArgument& field : fields) lua_getfield(lua, 1, field.key);
  return ReadArguments(lua, fields, 2);
}

int RunAction(lua_State* lua) {
  const Function& function = Functions()[lua_tointeger(lua, lua_upvalueindex(1))];
  LuaEventRunner& runner = RunnerOf(lua);
  LuaState::Of(lua).Charge(kStepsPerAction);
  // To the other functions a lone table is simply the first argument. The name is compared as a
  // view, since `==` on two `const char*` would compare addresses.
  const bool isTableForm = lua_gettop(lua) == 1 && lua_istable(lua, 1) && function.name == std::string_view("AdRotate");
  Call call{function.action, isTableForm ? ReadAdRotateTable(lua) : ReadArguments(lua, function.arguments),
            runner.Views()};
  // Needs the arguments already read, defaults included. It can replace `call.action`, so the
  // row's own action must not be used from here on.
  if (function.adjust) function.adjust(call);
  runner.DoAction(call.action, std::move(call.params));
  return 0;
}

// Whole milliseconds: 1.9 becomes 1, and 0.9 becomes 0, with which `Sleep` returns without waiting
// and `DontWait` starts its function at once.
double ReadMilliseconds(lua_State* lua) {
  return std::trunc(ReadArgument(lua, 1, {"Milliseconds", Number}).AsDouble());
}

// The runner first notes the duration; the yield then returns control to its `Resume`, which parks
// the coroutine. If the runner refuses, the script goes on.
int Sleep(lua_State* lua) { return RunnerOf(lua).Sleep(lua, ReadMilliseconds(lua)) ? lua_yield(lua, 0) : 0; }

// The runner takes the whole stack as the function and its arguments, so the delay is removed
// first: `DontWait(500, f, x)` leaves f, x. Text such as "500" isn't accepted as a delay.
int DontWait(lua_State* lua) {
  double delay = 0;
  if (lua_type(lua, 1) == LUA_TNUMBER) {
    delay = ReadMilliseconds(lua);
    lua_remove(lua, 1);
  }
  if (!lua_isfunction(lua, 1)) throw std::invalid_argument("bad argument 'Function': a function expected");
  RunnerOf(lua).DontWait(lua, delay);
  return 0;
}

int ColorizedLog(lua_State* lua) {
  static const Arguments arguments{{"ContextName", Text}, {"EventName", Text}, A{"Text", Text}.Or(""), Flag("IsError")};
  const Json values = ReadArguments(lua, arguments);
  RunnerOf(lua).Log().ColorizedLog({values["ContextName"].AsText(), values["EventName"].AsText(), {}, lua},
                                   values["Text"].AsText(), values["IsError"].AsBool());
  return 0;
}

/// Only for actions without parameters: the others have their functions, which check the arguments.
int DoAction(lua_State* lua) {
  // "ProviderName" is required but not used: the runner gets only the action's name and empty
  // parameters.
  static const Arguments arguments{{"ProviderName", Scalar}, {"ActionName", Text}};
  LuaState::Of(lua).Charge(kStepsPerAction);
  RunnerOf(lua).DoAction(ReadArguments(lua, arguments)["ActionName"].AsText(), Json::Object());
  return 0;
}

int FastForward(lua_State* lua) {
  LuaState::Of(lua).Charge(kStepsPerAction);
  RunnerOf(lua).FastForwardFromScript();
  return 0;
}

// Looks only at functions started by `DontWait`, not at the handler itself. Called from inside one
// of them, it gives false, as the caller hasn't ended.
int AllCoroutinesComplete(lua_State* lua) {
  lua_pushboolean(lua, !RunnerOf(lua).HasSideCoroutines());
  return 1;
}

// The sequencer begins and ends each run. A script that tries to changes nothing.

int Init(lua_State* lua) {
  RunnerOf(lua).Log().Log().Error("Attempt to re-track LuaRunnerAdapter! This should never happen!");
  return 0;
}

int Release(lua_State* lua) {
  RunnerOf(lua).Log().Log().Error("Attempt to untrack non-existent LuaRunnerAdapter! This should never happen!");
  return 0;
}

/// Can be called with a colon or a point: no method takes a table as its first argument.
template <int (*kFunction)(lua_State*)>
int AdapterMethod(lua_State* lua) {
  // `adapter:Sleep(500)` arrives as adapter, 500 and `adapter.Sleep(500)` as 500 alone; both go on
  // with 500 at 1. The adapter's contents don't matter, as `RunnerOf` finds the handler.
  if (lua_istable(lua, 1)) lua_remove(lua, 1);
  return LuaState::Export<kFunction>(lua);
}

}  // namespace

// The span is empty for an unknown name, for `Sleep` and the like, and for "StopMusic", which has
// no arguments.
std::span<const LuaArgument> ArgumentsOfOmbr(std::string_view function) {
  const auto found = std::ranges::find(Functions(), function, &Function::name);
  return found == Functions().end() ? std::span<const LuaArgument>() : found->arguments;
}

void OpenOmbrLibrary(lua_State* lua) {
  constexpr luaL_Reg kFlow[] = {{"Sleep", &LuaState::Export<&Sleep>},
                                {"DontWait", &LuaState::Export<&DontWait>},
                                {"ColorizedLog", &LuaState::Export<&ColorizedLog>},
                                {nullptr, nullptr}};
  lua_createtable(lua, 0, static_cast<int>(Functions().size() + std::size(kFlow)));
  luaL_setfuncs(lua, kFlow, 0);
  lua_Integer index = 0;
  // These closures share one C function and differ in the index, which therefore has to follow the
  // order of `Functions`.
  for (const Function& function : Functions()) {
    lua_pushinteger(lua, index++);
    lua_pushcclosure(lua, &LuaState::Export<&RunAction>, 1);
    lua_setfield(lua, -2, function.name);
  }
  lua_setglobal(lua, "Ombr");

  constexpr luaL_Reg kAdapter[] = {{"Sleep", &AdapterMethod<&Sleep>},
                                   {"DontWait", &AdapterMethod<&DontWait>},
                                   {"ColorizedLog", &AdapterMethod<&ColorizedLog>},
                                   {"DoAction", &AdapterMethod<&DoAction>},
                                   {"FastForward", &AdapterMethod<&FastForward>},
                                   {"AllCoroutinesComplete", &AdapterMethod<&AllCoroutinesComplete>},
                                   {"Init", &AdapterMethod<&Init>},
                                   {"Release", &AdapterMethod<&Release>},
                                   {nullptr, nullptr}};
  // The adapter's metatable, kept in the registry under the name that `PushAdapter` uses. Through
  // "__index" the methods are found on adapters, which themselves hold only data.
  lua_createtable(lua, 0, 1);
  lua_newtable(lua);
  luaL_setfuncs(lua, kAdapter, 0);
  lua_setfield(lua, -2, "__index");
  lua_setfield(lua, LUA_REGISTRYINDEX, LuaEventRunner::kAdapterType);
}

}  // namespace velkor::sequencer
