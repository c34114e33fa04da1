#include "sequencer/lua/lua_script_trial.h"

#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_script_names.h"
#include "sequencer/lua/lua_state.h"
#include "sequencer/lua/lua_values.h"
#include "sequencer/params/event_param.h"

#include <lua.hpp>

#include <map>

namespace velkor::sequencer {
namespace {

class Trial {
 public:
  explicit Trial(const std::vector<std::pair<std::string, std::string_view>>& sources) {
    OpenParamsLibrary(state_.Main());
    OpenOmbrLibrary(state_.Main());
    RecordCalls();
    for (const auto& [id, source] : sources) {
      if (auto error = state_.Run(id, source)) found_.errors.emplace_back(id, *std::move(error));
    }
    RecordUnknownNames();
  }

  /// False when it never ends.
  bool Run(const std::string& handler, const EventParams& event) {
    const LuaState::Thread thread = state_.NewThread();
    {
      const LuaState::HostAccess access(state_);
      if (state_.PushGlobal(thread.get(), handler) != LUA_TFUNCTION) return true;
      PushEventParams(thread.get(), std::make_shared<EventParams>(event));
    }
    const auto [status, error] = state_.Resume(thread, 1, nullptr);
    const bool isEndless = status == LuaState::Status::OverLimit;
    const auto says = [&error](std::string_view text) { return error.find(text) != error.npos; };
    // Other errors may come from what this event hasn't.
    if (isEndless || says("there is no event parameter"))
      found_.errors.emplace_back(error.substr(0, error.find(':')), error);
    return !isEndless;
  }

  LuaTrial Take() {
    for (auto& [name, error] : unknownNames_) {  // unless another handler sets it
      if (state_.PushGlobal(state_.Main(), name) == LUA_TNIL) found_.errors.push_back(std::move(error));
      lua_pop(state_.Main(), 1);
    }
    return std::move(found_);
  }

 private:
  /// Puts `Record` in the place of each function of `Ombr`.
  void RecordCalls() {
    lua_State* lua = state_.Main();
    lua_getglobal(lua, "Ombr");
    for (lua_pushnil(lua); lua_next(lua, -2) != 0; lua_pop(lua, 1)) {
      lua_pushvalue(lua, -2);
      lua_pushlightuserdata(lua, this);
      lua_pushvalue(lua, -2);
      lua_pushcclosure(lua, &LuaState::Export<&Record>, 2);
      lua_rawset(lua, -5);
    }
    lua_pop(lua, 1);
  }

  /// Calls `NoteUnknownName` for a global that isn't there.
  void RecordUnknownNames() {
    lua_State* lua = state_.Main();
    lua_pushglobaltable(lua);
    lua_createtable(lua, 0, 1);
    lua_pushlightuserdata(lua, this);
    lua_pushcclosure(lua, &LuaState::Export<&NoteUnknownName>, 1);
    lua_setfield(lua, -2, "__index");
    lua_setmetatable(lua, -2);
    lua_pop(lua, 1);
  }

  static int NoteUnknownName(lua_State* lua) {
    auto& trial = *static_cast<Trial*>(lua_touserdata(lua, lua_upvalueindex(1)));
    const std::string name = lua_tostring(lua, 2);
    lua_Debug frame;
    if (lua_getstack(lua, 1, &frame) == 0) return 0;
    lua_getinfo(lua, "Sl", &frame);
    const std::string script = frame.source + 1;
    trial.unknownNames_[name] = {script, fmt::format("{}:{}: nothing defines \"{}\"", script, frame.currentline, name)};
    return 0;
  }

  static int Record(lua_State* lua) {
    auto& trial = *static_cast<Trial*>(lua_touserdata(lua, lua_upvalueindex(1)));
    const std::string_view function = lua_tostring(lua, lua_upvalueindex(2));
    constexpr int kMostActions = 1000;  // of one event
    LuaState::Of(lua).Charge(LuaState::kMaxSteps / kMostActions);
    if (function == "DontWait") return CallAtOnce(lua);
    LuaTrial::Call call{std::string(function), ReadArguments(lua, ArgumentsOfOmbr(function)), {}};
    lua_Debug frame;
    for (int level = 1; lua_getstack(lua, level, &frame) != 0; ++level) {
      lua_getinfo(lua, "Sl", &frame);
      if (frame.currentline > 0) call.lines.push_back({frame.source + 1, frame.currentline});
    }
    trial.found_.calls.push_back(std::move(call));
    return 0;
  }

  /// Runs a function that the script gives to `DontWait`.
  static int CallAtOnce(lua_State* lua) {
    if (lua_isnumber(lua, 1)) lua_remove(lua, 1);
    PushEventParams(lua, std::make_shared<EventParams>());
    lua_insert(lua, 2);
    lua_call(lua, lua_gettop(lua) - 1, 0);
    return 0;
  }

  LuaState state_;
  LuaTrial found_;
  std::map<std::string, std::pair<std::string, std::string>> unknownNames_;  // to what `errors` would say
};

/// Leaves a parameter that scripts can't write, or that has another type.
void SetIfPossible(EventParams& event, std::string_view name, const Json& value) {
  try {
    SetEventParam(event, name, value);
  } catch (const std::exception&) {
    return;
  }
}

/// Texts are expressions, whose value is open; numbers and flags are the same for all parameters.
EventParams MakeUpEvent(int number, bool flag) {
  EventParams event;
  for (const EventParam& param : EventParam::All()) {
    if (!param.IsPlain()) continue;
    const Json value = param.Read(event);
    if (value.IsNumber()) {
      SetIfPossible(event, param.Name(), number);
    } else if (value.IsNull()) {
      SetIfPossible(event, param.Name(), fmt::format("@{}", param.Name()));
    } else if (value.IsBool()) {
      SetIfPossible(event, param.Name(), flag);
    }
  }
  return event;
}

}  // namespace

LuaTrial TryLuaScripts(const std::vector<std::pair<std::string, std::string_view>>& sourcesById) {
  Trial trial(sourcesById);
  std::vector<EventParams> events;
  for (const int number : {0, 1, 2}) {
    for (const bool flag : {false, true}) events.push_back(MakeUpEvent(number, flag));
  }
  std::vector<LuaScriptNames> scripts;
  for (const auto& [id, source] : sourcesById) scripts.push_back(FindNamesInLua(source));
  for (const LuaScriptNames& script : scripts) {
    for (const auto& [param, text] : script.comparisons) {
      events.push_back(events.front());
      SetIfPossible(events.back(), param, text);
    }
  }
  for (const LuaScriptNames& script : scripts) {
    for (const std::string& handler : script.handlers) {
      std::ranges::all_of(events, [&](const EventParams& event) { return trial.Run(handler, event); });
    }
  }
  return trial.Take();
}

}  // namespace velkor::sequencer
