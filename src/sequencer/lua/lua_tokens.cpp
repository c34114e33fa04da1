/*
 * Cuts a Lua script into tokens in one pass. `SkipBlanks` drops spaces and comments, then `Read`
 * takes one token off the front; both advance through `Take`, which keeps the line number right.
 * The tokens are views into the source, which must outlive them.
 */
#include "sequencer/lua/lua_tokens.h"

#include <algorithm>
#include <cctype>
#include <string>

namespace velkor::sequencer {
namespace {

bool IsNamePart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

class Tokenizer {
 public:
  explicit Tokenizer(std::string_view source) : rest_(source) {}

  std::vector<LuaToken> ReadAll() {
    std::vector<LuaToken> tokens;
    while (SkipBlanks()) tokens.push_back(Read());
    return tokens;
  }

 private:
  std::string_view Take(size_t size) {
    // A size past the end, such as `npos` from a failed search, takes all that is left.
    const std::string_view taken = rest_.substr(0, size);
    line_ += static_cast<int>(std::ranges::count(taken, '\n'));
    rest_.remove_prefix(taken.size());
    return taken;
  }

  /// The size of "[[" or "[==[" at this place, or 0.
  size_t LongBracketAt(size_t place) const {
    const size_t end = rest_.find_first_not_of('=', place + 1);
    // "[==[" gives 4, while the bracket in "t[i]" gives 0.
    return place < rest_.size() && rest_[place] == '[' && end != rest_.npos && rest_[end] == '[' ? end + 1 - place : 0;
  }

  /// The content up to the closing bracket.
  std::string_view TakeLongText(size_t bracket) {
    // A bracket of 4 characters has two equal signs and is closed by "]==]".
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

  LuaToken Read() {
    // Read before taking anything, so a text of several lines gets the line where it starts.
    const int line = line_;
    const char first = rest_[0];
    if (const size_t bracket = LongBracketAt(0)) return {LuaToken::Text, TakeLongText(bracket), line};
    if (first == '"' || first == '\'') {
      // A backslash is skipped with the character after it, so an escaped quote doesn't end the
      // text.
      size_t end = 1;
      while (end < rest_.size() && rest_[end] != first) end += rest_[end] == '\\' ? 2 : 1;
      return {LuaToken::Text, Take(end + 1).substr(1, end - 1), line};
    }
    if (IsNamePart(first)) {
      // A point ends the name: "3.5" becomes "3", "." and "5".
      const auto end = std::ranges::find_if_not(rest_, IsNamePart);
      return {LuaToken::Name, Take(end - rest_.begin()), line};
    }
    // Other operators are split into characters, so "==" gives two tokens.
    return {LuaToken::Other, Take(rest_.starts_with("...") ? 3 : rest_.starts_with("..") ? 2 : 1), line};
  }

  std::string_view rest_;
  int line_ = 1;
};

}  // namespace

std::vector<LuaToken> ReadLuaTokens(std::string_view source) { return Tokenizer(source).ReadAll(); }

}  // namespace velkor::sequencer
