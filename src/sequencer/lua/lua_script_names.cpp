/*
 * Collects names from a script's tokens in two passes. The first looks at each token and its
 * neighbours for texts, comparisons and event handlers; the second takes the globals that
 * `FindLuaGlobals` reports and checks them against the libraries. What the libraries offer is read
 * from a real Lua state, so the check follows the functions that are registered there. For a known
 * function of `Ombr`, the plain strings among its arguments are then sorted by the key of the
 * argument.
 */
#include "sequencer/lua/lua_script_names.h"

#include "base/containers/collections.h"
#include "base/text/nearest_name.h"
#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_event_executor.h"
#include "sequencer/lua/lua_globals.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_state.h"
#include "sequencer/lua/lua_tokens.h"

#include <fmt/format.h>
#include <lauxlib.h>

#include <cctype>
#include <map>
#include <set>
#include <span>

namespace velkor::sequencer {
namespace {

/// What scripts can use, with the members of each library.
std::map<std::string, std::vector<std::string>> ReadLibraries() {
  LuaState state;
  lua_State* lua = state.Main();
  const LuaState::HostAccess access(state);
  OpenParamsLibrary(lua);
  OpenOmbrLibrary(lua);
  std::map<std::string, std::vector<std::string>> libraries;
  lua_pushglobaltable(lua);
  // `lua_next` needs the previous key, so each round pops the value alone. The keys must be
  // strings: `lua_tostring` would convert a number in place and upset the traversal.
  for (lua_pushnil(lua); lua_next(lua, -2) != 0; lua_pop(lua, 1)) {
    // The entry is made before the test for a table, so that a global function such as `print` is
    // known, too, with no members.
    std::vector<std::string>& members = libraries[lua_tostring(lua, -2)];
    if (!lua_istable(lua, -1)) continue;
    for (lua_pushnil(lua); lua_next(lua, -2) != 0; lua_pop(lua, 1)) members.emplace_back(lua_tostring(lua, -2));
  }
  return libraries;
}

/// Rather than a number.
bool IsVariable(const LuaToken& token) {
  return token.kind == LuaToken::Name && !std::isdigit(static_cast<unsigned char>(token.text[0]));
}

class NameFinder {
 public:
  explicit NameFinder(std::string_view source) : tokens_(ReadLuaTokens(source)) {}

  LuaScriptNames Find() {
    for (size_t i = 0; i < tokens_.size(); ++i) {
      const LuaToken& token = tokens_[i];
      if (token.kind == LuaToken::Text && IsWhole(i))
        found_.otherTexts.push_back({std::string(token.text), token.line});
      // Matches `event.Symbol == "Bell"` backwards from the text. `==` comes as two tokens, so the
      // parameter is three places before the text and the dot four.
      if (token.kind == LuaToken::Text && At(i - 4).Is(".") && At(i - 2).Is("=") && At(i - 1).Is("="))
        found_.comparisons.push_back({std::string(At(i - 3).text), std::string(token.text), token.line});
      // Comes before the line that skips members, so the words include names after a dot.
      if (IsVariable(token)) found_.words.emplace(token.text);
      if (token.kind != LuaToken::Name || At(i - 1).Is(".")) continue;
      const bool isDefined = At(i - 1).Is("function") || At(i + 1).Is("=");
      if (const std::string_view event = EventOfLuaHandler(token.text); isDefined && !event.empty()) {
        // The set is keyed by event, so two functions with different names clash as well if they
        // lead to the same event.
        if (At(i - 1).Is("function") && !functions_.insert(event).second)
          found_.mistakes.push_back({fmt::format("another function handles \"{}\", too", event), token.line});
        found_.events.push_back({std::string(event), token.line});
        found_.handlers.emplace_back(token.text);
      }
    }
    for (const auto& [index, isAssigned] : FindLuaGlobals(tokens_)) ReadGlobal(index, isAssigned);
    // Moves the result out, so a finder serves for one call.
    return std::move(found_);
  }

 private:
  // Outside the script, an empty token stands in. An index below zero wraps around to a huge one:
  // `i - 4` at `i` = 1 fails the same test, so callers need no checks of their own.
  const LuaToken& At(size_t index) const {
    static constexpr LuaToken kNone;
    return index < tokens_.size() ? tokens_[index] : kNone;
  }
  /// Not a part of a longer text.
  bool IsWhole(size_t index) const { return !At(index - 1).Is("..") && !At(index + 1).Is(".."); }

  void ReadGlobal(size_t index, bool isAssigned) {
    // Made when the first global is read and then shared by all finders, so only one Lua state is
    // opened for this.
    static const std::map<std::string, std::vector<std::string>> kLibraries = ReadLibraries();
    const LuaToken& name = At(index);
    const bool hasMember = At(index + 1).Is(".") && At(index + 2).kind == LuaToken::Name;
    const auto library = kLibraries.find(std::string(name.text));
    if (name.Is("_G")) {
      found_.usesGlobalTable = true;
    } else if (library == kLibraries.end()) {
      found_.globals.push_back({{std::string(name.text), name.line}, isAssigned});
    } else if (hasMember && RequireMember(name, At(index + 2), library->second) && name.Is("Ombr")) {
      ReadCall(index + 2);
    }
  }

  bool RequireMember(const LuaToken& library, const LuaToken& name, const std::vector<std::string>& known) {
    if (Contains(known, name.text)) return true;
    found_.mistakes.push_back({fmt::format("{} has no \"{}\"{}", library.text, name.text,
                                           SuggestName(name.text, {known.begin(), known.end()})),
                               name.line});
    return false;
  }

  /// Finds the arguments that are plain strings, or tables of them.
  void ReadCall(size_t function) {
    const std::span<const LuaArgument> arguments = ArgumentsOfOmbr(At(function).text);
    if (!At(function + 1).Is("(")) return;
    size_t argument = 0;
    int depth = 1;
    // In `({"a", "b"}, "c")`, the brace raises the depth to 2, where a comma doesn't advance
    // `argument`. Both "a" and "b" thus belong to argument 0, and "c" to argument 1. The loop ends
    // at the closing parenthesis, at the last known argument or at the end of an unfinished
    // script.
    for (size_t i = function + 2; depth > 0 && i < tokens_.size() && argument < arguments.size(); ++i) {
      const LuaToken& token = tokens_[i];
      if (token.Is("(") || token.Is("{") || token.Is("[")) ++depth;
      if (token.Is(")") || token.Is("}") || token.Is("]")) --depth;
      if (token.Is(",") && depth == 1) ++argument;
      const bool isItem = depth == 1 || (depth == 2 && (At(i - 1).Is("{") || At(i - 1).Is(",")));
      if (token.kind == LuaToken::Text && isItem && IsWhole(i)) ReadArgument(arguments[argument], token);
    }
  }

  // Texts for other keys are left out here, but the first pass has listed them in `otherTexts` if
  // they are whole.
  void ReadArgument(const LuaArgument& argument, const LuaToken& token) {
    const std::string_view key = argument.key;
    if (key == "Targets" || key == "Target" || key == "Parent")
      found_.views.push_back({std::string(token.text), token.line});
    if (key == "GameObjectName") found_.addedViews.emplace_back(token.text);
  }

  const std::vector<LuaToken> tokens_;
  std::set<std::string_view> functions_;  // by the event that they handle
  LuaScriptNames found_;
};

}  // namespace

// The result holds strings of its own, so the source is needed only during the call.
LuaScriptNames FindNamesInLua(std::string_view source) { return NameFinder(source).Find(); }

}  // namespace velkor::sequencer
