/*
 * Finds the global variables in a list of Lua tokens in one pass, without building a syntax tree.
 * `Find` moves `at_` forward and hands keywords and names to readers, which may move it further
 * but leave it on the last token they used, since the loop steps on. `blocks_` holds the open
 * scopes; a name that is local in none of them is recorded by its token index, once for each use.
 * Variables of a "local" or "for" wait in `declared` until they can be used.
 */
#include "sequencer/lua/lua_globals.h"

#include "base/containers/collections.h"

#include <cctype>
#include <set>
#include <string>
#include <string_view>
#include <utility>

namespace velkor::sequencer {
namespace {

constexpr std::string_view kKeywords[] = {"and",      "break",  "do",   "else", "elseif", "end",  "false", "for",
                                          "function", "goto",   "if",   "in",   "local",  "nil",  "not",   "or",
                                          "repeat",   "return", "then", "true", "until",  "while"};

/// Follows the blocks of a script, and the local variables in them.
class GlobalFinder {
 public:
  explicit GlobalFinder(const std::vector<LuaToken>& tokens) : tokens_(tokens) {}

  std::vector<LuaGlobal> Find() {
    for (; at_ < tokens_.size(); ++at_) {
      // In `local x = x` the second `x` is still global; the new one becomes local only here, at
      // the first word of the next statement.
      if (IsStatementStart()) block().locals.merge(block().declared);
      const LuaToken& token = tokens_[at_];
      if (token.kind == LuaToken::Other) {
        ReadBracket(token.text[0]);
      } else if (token.kind == LuaToken::Name && !std::isdigit(static_cast<unsigned char>(token.text[0]))) {
        Contains(kKeywords, token.text) ? ReadKeyword(token) : ReadName();
      }
    }
    return std::move(globals_);
  }

 private:
  using Names = std::set<std::string_view>;
  struct Block {
    Names locals = {};
    Names declared = {};        // by a "local" or a "for" whose variables can't be used yet
    std::string brackets = {};  // that are open
  };

  Block& block() { return blocks_.back(); }
  // Before the first token, `at_ - 1` wraps round to the largest index and gives the empty token
  // as well.
  const LuaToken& At(size_t index) const {
    static constexpr LuaToken kNone;
    return index < tokens_.size() ? tokens_[index] : kNone;
  }
  bool IsName(size_t index) const { return At(index).kind == LuaToken::Name && !Contains(kKeywords, At(index).text); }

  /// After the end of an expression, a word that can't continue it.
  bool IsStatementStart() const {
    const LuaToken &before = At(at_ - 1), &token = At(at_);
    const bool endsValue = before.kind == LuaToken::Text || IsName(at_ - 1) || before.Is(")") || before.Is("]") ||
                           before.Is("}") || before.Is("end") || before.Is("nil") || before.Is("true") ||
                           before.Is("false") || before.Is("...");
    // "in" and "do" belong to the header of a loop: a new statement there would make its variables
    // local to the outer block.
    const bool continues = token.Is("and") || token.Is("or") || token.Is("in") || token.Is("do");
    return blocks_.back().brackets.empty() &&
           ((endsValue && token.kind == LuaToken::Name && !continues) || token.Is(";"));
  }

  // Open brackets are kept per block: the body of `f(function() ... end)` starts with none, so its
  // statements are told apart even inside the call.
  void ReadBracket(char bracket) {
    std::string& open = block().brackets;
    if (bracket == '(' || bracket == '{' || bracket == '[') open += bracket;
    if ((bracket == ')' || bracket == '}' || bracket == ']') && !open.empty()) open.pop_back();
  }

  void ReadKeyword(const LuaToken& keyword) {
    if (keyword.Is("function")) return ReadFunction();
    if (keyword.Is("local") && !At(at_ + 1).Is("function")) return Declare();
    if (keyword.Is("for")) return Declare();
    // The label isn't a variable.
    if (keyword.Is("goto")) ++at_;
    if (keyword.Is("end") || keyword.Is("else") || keyword.Is("elseif") || keyword.Is("until")) Close(keyword);
    if (keyword.Is("do") || keyword.Is("then") || keyword.Is("else") || keyword.Is("repeat")) {
      Names variables = std::exchange(block().declared, {});  // of a loop
      blocks_.push_back({std::move(variables)});
    }
  }

  /// The condition after "until" still sees the variables of its block.
  void Close(const LuaToken& keyword) {
    Names locals = std::move(block().locals);
    // An extra "end" leaves the outermost block in place, as `block()` needs one.
    if (blocks_.size() > 1) blocks_.pop_back();
    if (keyword.Is("until")) block().locals.merge(locals);
  }

  /// "local a <const>, b" or "for a, b"
  void Declare() {
    do {
      block().declared.insert(At(++at_).text);
      // Past the three tokens of `<const>`.
      if (At(at_ + 1).Is("<")) at_ += 3;
    } while (At(++at_).Is(","));
    --at_;
  }

  void ReadFunction() {
    Names parameters;
    if (IsName(at_ + 1)) {
      const bool isLocal = At(at_ - 1).Is("local");
      ++at_;
      const bool isField = At(at_ + 1).Is(".") || At(at_ + 1).Is(":");
      if (isLocal) {
        // Local at once, unlike other variables, so that the body can call the function itself.
        block().locals.insert(At(at_).text);
      } else {
        // `function f()` assigns `f`, but `function m.f()` only reads `m`.
        Add(!isField);
      }
    }
    for (; at_ < tokens_.size() && !tokens_[at_].Is("("); ++at_) {
      if (tokens_[at_].Is(":")) parameters.insert("self");
    }
    // Commas and the opening bracket get in too, without effect, as only names are looked up.
    for (; at_ < tokens_.size() && !tokens_[at_].Is(")"); ++at_) parameters.insert(tokens_[at_].text);
    blocks_.push_back({std::move(parameters)});
  }

  void ReadName() {
    const bool isInTable = block().brackets.ends_with('{');
    // Two "=" tokens in a row are a comparison, as in `a == 1`.
    const bool isFollowedByValue = At(at_ + 1).Is("=") && !At(at_ + 2).Is("=");
    const bool isMember = At(at_ - 1).Is(".") || At(at_ - 1).Is(":");
    // No variable is assigned within brackets: in `{a, b = 1}`, `a` is followed by `, b =` but is
    // only read.
    if (!isMember && !(isInTable && isFollowedByValue)) Add(block().brackets.empty() && IsAssigned());
  }

  /// "a = 1", or "a, b = 1, 2"
  bool IsAssigned() const {
    size_t next = at_ + 1;
    while (At(next).Is(",") && IsName(next + 1)) next += 2;
    return At(next).Is("=") && !At(next + 1).Is("=");
  }

  void Add(bool isAssigned) {
    const std::string_view name = At(at_).text;
    if (std::ranges::none_of(blocks_, [&](const Block& outer) { return outer.locals.contains(name); }))
      globals_.push_back({at_, isAssigned});
  }

  const std::vector<LuaToken>& tokens_;
  size_t at_ = 0;
  std::vector<Block> blocks_{Block()};  // the innermost last
  std::vector<LuaGlobal> globals_;
};

}  // namespace

std::vector<LuaGlobal> FindLuaGlobals(const std::vector<LuaToken>& tokens) { return GlobalFinder(tokens).Find(); }

}  // namespace velkor::sequencer
