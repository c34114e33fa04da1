#include "sequencer/lua/lua_script_names.h"

#include "base/containers/collections.h"
#include "base/text/nearest_name.h"
#include "sequencer/lua/lua_arguments.h"
#include "sequencer/lua/lua_event_executor.h"
#include "sequencer/lua/lua_libraries.h"
#include "sequencer/lua/lua_state.h"

#include <fmt/format.h>
#include <lua.hpp>

#include <cctype>
#include <set>
#include <span>

namespace velkor::sequencer {
namespace {

struct Token {
  enum Kind { Name, Text, Other, End } kind = End;
  std::string_view text = {};  // of a string without its quotes; escapes stay as they are
  int line = 0;

  bool Is(std::string_view symbol) const { return kind != Text && text == symbol; }
};

bool IsNamePart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

/// Splits a script that compiles. Comments are left out, and numbers count as names.
class Tokenizer {
 public:
  explicit Tokenizer(std::string_view source) : rest_(source) {}

  std::vector<Token> ReadAll() {
    std::vector<Token> tokens;
    while (SkipBlanks()) tokens.push_back(Read());
    return tokens;
  }

 private:
  std::string_view Take(size_t size) {
    const std::string_view taken = rest_.substr(0, size);
    line_ += static_cast<int>(std::ranges::count(taken, '\n'));
    rest_.remove_prefix(taken.size());
    return taken;
  }

  /// The size of "[[" or "[==[" at this place, or 0.
  size_t LongBracketAt(size_t place) const {
    const size_t end = rest_.find_first_not_of('=', place + 1);
    return place < rest_.size() && rest_[place] == '[' && end != rest_.npos && rest_[end] == '[' ? end + 1 - place : 0;
  }

  /// The content up to the closing bracket.
  std::string_view TakeLongText(size_t bracket) {
    const std::string closing = "]" + std::string(bracket - 2, '=') + "]";
    Take(bracket);
    const std::string_view text = Take(rest_.find(closing));
    Take(closing.size());
    return text;
  }

  bool SkipBlanks() {
    while (!rest_.empty()) {
      if (std::isspace(static_cast<unsigned char>(rest_[0]))) {
        Take(1);
      } else if (rest_.starts_with("--")) {
        Take(2);
        const size_t bracket = LongBracketAt(0);
        bracket > 0 ? TakeLongText(bracket) : Take(rest_.find('\n'));
      } else {
        return true;
      }
    }
    return false;
  }

  Token Read() {
    const int line = line_;
    const char first = rest_[0];
    if (const size_t bracket = LongBracketAt(0)) return {Token::Text, TakeLongText(bracket), line};
    if (first == '"' || first == '\'') {
      size_t end = 1;
      while (end < rest_.size() && rest_[end] != first) end += rest_[end] == '\\' ? 2 : 1;
      return {Token::Text, Take(end + 1).substr(1, end - 1), line};
    }
    if (IsNamePart(first)) {
      const auto end = std::ranges::find_if_not(rest_, IsNamePart);
      return {Token::Name, Take(end - rest_.begin()), line};
    }
    return {Token::Other, Take(rest_.starts_with("..") ? 2 : 1), line};
  }

  std::string_view rest_;
  int line_ = 1;
};

/// What a library has, from the library itself.
std::vector<std::string> MembersOf(const char* library) {
  LuaState state;
  lua_State* lua = state.Main();
  const LuaState::HostAccess access(state);
  OpenParamsLibrary(lua);
  OpenOmbrLibrary(lua);
  lua_getglobal(lua, library);
  std::vector<std::string> names;
  for (lua_pushnil(lua); lua_next(lua, -2) != 0; lua_pop(lua, 1)) names.emplace_back(lua_tostring(lua, -2));
  return names;
}

class NameFinder {
 public:
  explicit NameFinder(std::string_view source) : tokens_(Tokenizer(source).ReadAll()) {}

  LuaScriptNames Find() {
    static const std::vector<std::string> kOmbr = MembersOf("Ombr"), kParams = MembersOf("Params"),
                                          kEases = MembersOf("TweenEaseType");
    for (size_t i = 0; i < tokens_.size(); ++i) {
      const Token& token = tokens_[i];
      if (token.kind == Token::Text && IsWhole(i)) found_.otherTexts.push_back({std::string(token.text), token.line});
      if (token.kind == Token::Text && At(i - 4).Is(".") && At(i - 2).Is("=") && At(i - 1).Is("="))
        found_.comparisons.emplace_back(At(i - 3).text, token.text);
      if (token.kind != Token::Name || At(i - 1).Is(".")) continue;
      const bool isDefined = At(i - 1).Is("function") || At(i + 1).Is("=");
      if (const std::string_view event = EventOfLuaHandler(token.text); isDefined && !event.empty()) {
        if (At(i - 1).Is("function") && !functions_.insert(event).second)
          found_.mistakes.push_back({fmt::format("another function handles \"{}\", too", event), token.line});
        found_.events.push_back({std::string(event), token.line});
        found_.handlers.emplace_back(token.text);
      }
      if (!At(i + 1).Is(".") || At(i + 2).kind != Token::Name) continue;
      if (token.text == "Ombr" && RequireMember(token, At(i + 2), kOmbr)) ReadCall(i + 2);
      if (token.text == "Params") RequireMember(token, At(i + 2), kParams);
      if (token.text == "TweenEaseType") RequireMember(token, At(i + 2), kEases);
    }
    return std::move(found_);
  }

 private:
  const Token& At(size_t index) const {
    static constexpr Token kNone;
    return index < tokens_.size() ? tokens_[index] : kNone;
  }
  /// Not a part of a longer text.
  bool IsWhole(size_t index) const { return !At(index - 1).Is("..") && !At(index + 1).Is(".."); }

  bool RequireMember(const Token& library, const Token& name, const std::vector<std::string>& known) {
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
    for (size_t i = function + 2; depth > 0 && i < tokens_.size() && argument < arguments.size(); ++i) {
      const Token& token = tokens_[i];
      if (token.Is("(") || token.Is("{") || token.Is("[")) ++depth;
      if (token.Is(")") || token.Is("}") || token.Is("]")) --depth;
      if (token.Is(",") && depth == 1) ++argument;
      const bool isItem = depth == 1 || (depth == 2 && (At(i - 1).Is("{") || At(i - 1).Is(",")));
      if (token.kind == Token::Text && isItem && IsWhole(i)) ReadArgument(arguments[argument], token);
    }
  }

  void ReadArgument(const LuaArgument& argument, const Token& token) {
    const std::string_view key = argument.key;
    if (key == "Targets" || key == "Target" || key == "Parent")
      found_.views.push_back({std::string(token.text), token.line});
    if (key == "GameObjectName") found_.addedViews.emplace_back(token.text);
  }

  const std::vector<Token> tokens_;
  std::set<std::string_view> functions_;  // by the event that they handle
  LuaScriptNames found_;
};

}  // namespace

LuaScriptNames FindNamesInLua(std::string_view source) { return NameFinder(source).Find(); }

}  // namespace velkor::sequencer
