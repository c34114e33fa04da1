/*
 * Runs the event handlers of scripts against made-up events and gathers their errors and the
 * actions they ask for. All scripts share one Lua state, in which the functions of `Ombr` only
 * check and record their arguments, while those of `Params` still do their work but have each
 * outcome noted. Most errors are judged at the end: a handler's error counts if no event let it
 * finish, and a refused call if no event made it acceptable. So every run must come before `Take`,
 * which empties the trial.
 */
#include "sequencer/lua/lua_script_trial.h"

#include "base/containers/collections.h"
#include "base/text/text.h"
#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_script_names.h"
#include "sequencer/lua/lua_state.h"
#include "sequencer/lua/lua_values.h"
#include "sequencer/params/event_param.h"

#include <lauxlib.h>

#include <map>
#include <set>

namespace velkor::sequencer {
namespace {

/// Stands for an event's lists, dictionaries and counts, whose items only the game knows.
constexpr std::string_view kItems = R"(
local function one() return "1" end
local methods = { GetValueForIndex = one, GetValueForKey = one, Clear = one }
local function find(_, key) return methods[key] or (type(key) == "string" and "1" or nil) end
_G["?items"] = setmetatable({ "1", "1", "1" }, { __index = find })
_G["?counts"] = { { Group = "1", Value = 1 } }
)";

/// An event that is made up, and what its texts are.
struct TrialEvent {
  EventParams params;
  bool hasNumbers;  // rather than expressions, whose value is open
};

// Must stay at one address, since the closures in the Lua state hold a plain pointer to it.
class Trial {
 public:
  explicit Trial(const std::vector<std::pair<std::string, std::string_view>>& sources) {
    OpenParamsLibrary(state_.Main());
    OpenOmbrLibrary(state_.Main());
    // Replaced before the scripts run, because a script may keep a function in a local while it
    // loads and would otherwise hold the original.
    Replace("Ombr", &LuaState::Export<&RecordAction>);
    Replace("Params", &LuaState::Export<&TryFunction>);
    ReplaceEventIndex();
    for (const auto& [id, source] : sources) {
      if (const auto error = state_.Run(id, source)) AddError(*error);
    }
  }

  void Run(const std::string& handler, const TrialEvent& event) {
    // Makes an entry even if no such function turns up below. Its error is then empty, and
    // `AddError` drops it.
    Outcome& outcome = outcomes_[handler];
    // Another run would use up the whole step limit again.
    if (outcome.isEndless) return;
    const LuaState::Thread thread = state_.NewThread();
    {
      const LuaState::HostAccess access(state_);
      if (state_.PushGlobal(thread.get(), handler) != LUA_TFUNCTION) return;
      // A copy, so that nothing a handler changes in its event reaches the next handler.
      PushEventParams(thread.get(), std::make_shared<EventParams>(event.params));
    }
    hasNumbers_ = event.hasNumbers;
    canSleep_ = !handler.ends_with("_Instant");
    const auto [status, error] = state_.Resume(thread, 1, nullptr);
    outcome.isEndless = status == LuaState::Status::OverLimit;
    // One run without an error is enough; `Take` then ignores the errors from other events.
    outcome.hasWorked |= error.empty();
    if (!error.empty()) outcome.error = error;
    // Recognized by its wording, so this text must match the message. Such an error is reported
    // even if the handler works with other events, as is an endless run.
    const bool isUnknown = error.find("there is no event parameter") != error.npos;
    if (outcome.isEndless || isUnknown) AddError(error);
  }

  LuaTrial Take() {
    for (const auto& [handler, outcome] : outcomes_) {
      if (!outcome.hasWorked) AddError(outcome.error);
    }
    for (const auto& [call, error] : refused_) {
      const auto line = std::ranges::find_if(
          call.lines, [&, name = call.function](const auto& at) { return !accepted_.contains({name, at}); });
      if (line != call.lines.end())
        AddError(fmt::format("{}:{}: {}: {}", line->script, line->number, call.function, error));
    }
    return std::move(found_);
  }

 private:
  struct Outcome {
    bool isEndless = false, hasWorked = false;
    std::string error = {};  // the last one
  };

  /// "Script:12: attempt to …". Once, although another event may lead to it, too.
  void AddError(const std::string& error) {
    // In "Spin:12: attempt", `line` is 4 and `message` is 7, which leaves "12" between them and
    // the message from 9 on. A number that can't be parsed becomes 0.
    const size_t line = error.find(':'), message = error.find(": ", line);
    if (message == error.npos) return;
    const int number = ParseInteger<int>(error.substr(line + 1, message - line - 1)).value_or(0);
    AddDistinct(found_.errors, std::pair(LuaTrial::Line{error.substr(0, line), number}, error.substr(message + 2)));
  }

  /// Puts `function` in the place of each function of the library. Its upvalues are this, the name and the original.
  void Replace(const char* library, lua_CFunction function) {
    lua_State* lua = state_.Main();
    lua_getglobal(lua, library);
    // Lua allows a traversal to assign to fields that exist, but not to add any, so each closure
    // goes under the key of its original.
    for (lua_pushnil(lua); lua_next(lua, -2) != 0; lua_pop(lua, 1)) {
      lua_pushvalue(lua, -2);
      lua_pushlightuserdata(lua, this);
      lua_pushvalue(lua, -2);
      lua_pushvalue(lua, -4);
      lua_pushcclosure(lua, function, 3);
      lua_rawset(lua, -5);
    }
    lua_pop(lua, 1);
  }

  /// Events answer whatever is asked of them.
  void ReplaceEventIndex() {
    state_.Run("?", kItems);
    lua_State* lua = state_.Main();
    // An empty event serves only to reach the metatable. The change works for later events because
    // they share it.
    PushEventParams(lua, std::make_shared<EventParams>());
    lua_getmetatable(lua, -1);
    lua_pushlightuserdata(lua, this);
    lua_getfield(lua, -2, "__index");
    lua_pushcclosure(lua, &LuaState::Export<&IndexEvent>, 2);
    lua_setfield(lua, -2, "__index");
    lua_pop(lua, 2);
  }

  // Works only inside a closure whose first upvalue is the trial, so every closure made here puts
  // it first.
  static Trial& Of(lua_State* lua) { return *static_cast<Trial*>(lua_touserdata(lua, lua_upvalueindex(1))); }

  static int IndexEvent(lua_State* lua) {
    const std::string_view name = luaL_checkstring(lua, 2);
    const EventParam* param = EventParam::Find(name);
    // The comma discards the type that `lua_getglobal` returns; the 1 is the number of results.
    if (param && !param->IsPlain()) return lua_getglobal(lua, name.ends_with("GroupCount") ? "?counts" : "?items"), 1;
    if (name == "GetGroupCountValue") {
      lua_pushvalue(lua, lua_upvalueindex(1));
      lua_pushcclosure(lua, &LuaState::Export<&RecordGroup>, 1);
      return 1;
    }
    // Puts the original `__index` below the event and the name, which become its two arguments.
    lua_pushvalue(lua, lua_upvalueindex(2));
    lua_insert(lua, 1);
    lua_call(lua, 2, 1);
    return 1;
  }

  /// event:GetGroupCountValue("CurrentReelGroupCount", "Scatter")
  static int RecordGroup(lua_State* lua) {
    // The last argument is the group, whether or not the script passes the event before it.
    const std::string group = luaL_optstring(lua, lua_gettop(lua), "");
    if (const auto lines = LinesOf(lua); !lines.empty()) Of(lua).found_.groups.emplace_back(lines.front(), group);
    lua_pushinteger(lua, 3);
    return 1;
  }

  /// Those of scripts that are running, the innermost first.
  static std::vector<LuaTrial::Line> LinesOf(lua_State* lua) {
    // Level 0 is the C function that is running, so the search starts at 1. Other C functions have
    // no current line and are skipped. The first character of `source` only marks the kind of
    // chunk, hence the `+ 1`.
    std::vector<LuaTrial::Line> lines;
    lua_Debug frame;
    for (int level = 1; lua_getstack(lua, level, &frame) != 0; ++level) {
      lua_getinfo(lua, "Sl", &frame);
      if (frame.currentline > 0) lines.push_back({frame.source + 1, frame.currentline});
    }
    return lines;
  }

  /// Arguments are wrong only if the function refuses them whatever the event.
  void Note(const LuaTrial::Call& call, const std::string& error) {
    if (!error.empty()) {
      refused_.emplace_back(call, error);
    } else {
      for (const LuaTrial::Line& line : call.lines) accepted_.emplace(call.function, line);
    }
  }

  static int RecordAction(lua_State* lua) {
    Trial& trial = Of(lua);
    const std::string_view function = lua_tostring(lua, lua_upvalueindex(2));
    constexpr int kMostActions = 1000;  // of one event
    // Each action uses a thousandth of the step limit, so a loop that does little but act soon
    // counts as endless.
    LuaState::Of(lua).Charge(LuaState::kMaxSteps / kMostActions);
    if (function == "DontWait") return CallAtOnce(lua);
    LuaTrial::Call call{std::string(function), {}, LinesOf(lua)};
    // A refusal is kept, not raised, so the handler goes on and its later calls are tried as well.
    std::string error;
    try {
      call.params = ReadArguments(lua, ArgumentsOfOmbr(function));
      if (function == "Sleep") ReadArgument(lua, 1, {"Milliseconds", LuaKind::Number});
      if (function == "Sleep" && !trial.canSleep_) throw std::invalid_argument("an instant handler can't wait");
    } catch (const std::invalid_argument& refusal) {
      error = refusal.what();
    }
    trial.Note(call, error);
    // Only events with texts such as "@Symbol" are recorded, as these show which parameter an
    // argument comes from; a "1" would not. `Note` has to come first, because the call is moved
    // away here.
    if (error.empty() && !trial.hasNumbers_) trial.found_.calls.push_back(std::move(call));
    return 0;
  }

  static int TryFunction(lua_State* lua) {
    const LuaTrial::Call call{lua_tostring(lua, lua_upvalueindex(2)), {}, LinesOf(lua)};
    lua_pushvalue(lua, lua_upvalueindex(3));
    lua_insert(lua, 1);
    // Unlike an action, the function has a result that the script needs. It is therefore really
    // called, and its error is raised again after it has been noted.
    const bool isAccepted = lua_pcall(lua, lua_gettop(lua) - 1, 1, 0) == LUA_OK;
    Of(lua).Note(call, isAccepted ? "" : lua_tostring(lua, -1));
    return isAccepted ? 1 : lua_error(lua);
  }

  /// Runs a function that the script gives to `DontWait`.
  static int CallAtOnce(lua_State* lua) {
    bool& canSleep = Of(lua).canSleep_;
    // What runs inside `DontWait` may sleep even if the handler itself is an instant one.
    const bool couldSleep = std::exchange(canSleep, true);
    if (lua_isnumber(lua, 1)) lua_remove(lua, 1);
    // The function gets an empty event as its first argument, ahead of those that the script
    // passed after it.
    PushEventParams(lua, std::make_shared<EventParams>());
    lua_insert(lua, 2);
    lua_call(lua, lua_gettop(lua) - 1, 0);
    canSleep = couldSleep;
    return 0;
  }

  LuaState state_;
  LuaTrial found_;
  bool canSleep_ = true;
  bool hasNumbers_ = false;                                      // the texts of the event
  std::map<std::string, Outcome> outcomes_;                      // by handler
  std::vector<std::pair<LuaTrial::Call, std::string>> refused_;  // with the reason
  std::set<std::pair<std::string, LuaTrial::Line>> accepted_;
};

/// Leaves a parameter that scripts can't write, or that has another type.
void SetIfPossible(EventParams& event, std::string_view name, const Json& value) {
  try {
    // The name may come from any comparison in a script, such as `item.kind == "x"`, and needn't
    // belong to an event at all. The event then stays as it was.
    SetEventParam(event, name, value);
  } catch (const std::exception&) {
    return;
  }
}

/// Numbers and flags are the same for all parameters.
TrialEvent MakeUpEvent(int number, bool flag, bool hasNumbers) {
  EventParams event;
  for (const EventParam& param : EventParam::All()) {
    // Lists and the like are answered by `IndexEvent`, so they need no value here.
    if (!param.IsPlain()) continue;
    // The value in an empty event tells the type: null stands for a text, and anything but a
    // number, a null or a flag is left alone.
    const Json value = param.Read(event);
    if (value.IsNumber()) {
      SetIfPossible(event, param.Name(), number);
    } else if (value.IsNull()) {
      SetIfPossible(event, param.Name(), hasNumbers ? "1" : fmt::format("@{}", param.Name()));
    } else if (value.IsBool()) {
      SetIfPossible(event, param.Name(), flag);
    }
  }
  return {event, hasNumbers};
}

}  // namespace

LuaTrial TryLuaScripts(const std::vector<std::pair<std::string, std::string_view>>& sourcesById) {
  Trial trial(sourcesById);
  std::vector<TrialEvent> events;
  // Three numbers, two flags and two kinds of text make twelve events. The first has 0, false and
  // "@" texts.
  for (const int number : {0, 1, 2}) {
    for (const bool flag : {false, true}) {
      for (const bool hasNumbers : {false, true}) events.push_back(MakeUpEvent(number, flag, hasNumbers));
    }
  }
  std::vector<LuaScriptNames> scripts;
  for (const auto& [id, source] : sourcesById) scripts.push_back(FindNamesInLua(source));
  for (const LuaScriptNames& script : scripts) {
    for (const auto& [param, text, line] : script.comparisons) {
      // Each comparison adds a copy of the first event with that one parameter changed, so that
      // the branch behind it has a chance to run.
      events.push_back(events.front());
      SetIfPossible(events.back().params, param, text);
    }
  }
  for (const TrialEvent& event : events) {
    for (const LuaScriptNames& script : scripts) {
      for (const std::string& handler : script.handlers) trial.Run(handler, event);
    }
  }
  return trial.Take();
}

}  // namespace velkor::sequencer
