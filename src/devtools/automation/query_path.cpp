/*
 * Parses query paths from left to right with a view that shrinks from the front as pieces are
 * taken. Segments become selectors until one is followed by "=" or "("; that one becomes the
 * action's target, and what follows is its value or its arguments. What is kept is copied into
 * strings, so the result doesn't depend on the caller's text.
 */
#include "devtools/automation/query_path.h"

#include <algorithm>

namespace velkor::devtools {
namespace {

class Parser {
 public:
  explicit Parser(std::string_view text) : rest_(text) {}

  QueryPath Parse() {
    QueryPath path;
    while (!rest_.empty()) {
      // In "/scene//Title.Text.Text=Welcome" the last ".Text" becomes the target; "scene", an
      // empty name, "Title" and the first ".Text" are the selectors.
      QueryPath::Segment segment = TakeSegment();
      if (Skip('=')) {
        path.action = QueryPath::Action::Set;
        path.value = rest_;
      } else if (Skip('(')) {
        path.action = QueryPath::Action::Invoke;
        path.arguments = TakeArguments();
      } else {
        path.selectors.push_back(std::move(segment));
        continue;
      }
      path.target = std::move(segment);
      break;
    }
    // Both "" and "/scene=1" end here, the second because its only segment became the target.
    if (path.selectors.empty()) throw std::invalid_argument("The path chooses nothing.");
    return path;
  }

 private:
  bool Skip(char c) {
    if (!rest_.starts_with(c)) return false;
    rest_.remove_prefix(1);
    return true;
  }

  std::string Take(size_t length) {
    // The searches give npos where nothing ends the piece; this turns it into the whole rest.
    length = std::min(length, rest_.size());
    std::string taken(rest_.substr(0, length));
    rest_.remove_prefix(length);
    return taken;
  }

  /// Up to that character, which is dropped.
  std::string TakeUntil(char end) {
    const size_t length = rest_.find(end);
    if (length == rest_.npos) throw std::invalid_argument(fmt::format("The path lacks a \"{}\".", end));
    std::string taken = Take(length);
    rest_.remove_prefix(1);
    return taken;
  }

  QueryPath::Segment TakeSegment() {
    if (rest_[0] != '/' && rest_[0] != '.') {
      throw std::invalid_argument(fmt::format("Expected \"/\" or \".\" before \"{}\".", rest_));
    }
    QueryPath::Segment segment;
    segment.kind = rest_[0];
    rest_.remove_prefix(1);
    // A "]" ends a name, too, so that a stray one makes the next TakeSegment throw.
    segment.name = Take(rest_.find_first_of("[]./=("));
    if (Skip('[')) segment.filter = TakeUntil(']');
    return segment;
  }

  std::vector<std::string> TakeArguments() {
    std::vector<std::string> arguments;
    while (true) {
      rest_.remove_prefix(std::min(rest_.find_first_not_of(", \t\r\n"), rest_.size()));
      if (rest_.empty()) throw std::invalid_argument("The path lacks a \")\".");
      if (Skip(')')) return arguments;
      if (const char first = rest_[0]; first == '"' || first == '\'') {
        rest_.remove_prefix(1);
        arguments.push_back(TakeUntil(first));
      } else if (first == '{') {
        arguments.push_back(Take(LengthOfJson()));
      } else {
        // Takes at least one character, since separators and ")" were handled above; so the loop
        // always moves on.
        arguments.push_back(Take(rest_.find_first_of(", \t\r\n)")));
      }
    }
  }

  /// To the bracket that closes the first one.
  size_t LengthOfJson() const {
    // For {"a":"}"} the result is 9: the brace at index 6 is inside quotes and doesn't count.
    int depth = 0;
    bool isText = false;
    for (size_t i = 0; i < rest_.size(); ++i) {
      const char c = rest_[i];
      if (isText && c == '\\') {
        ++i;
      } else if (c == '"') {
        isText = !isText;
      } else if (!isText && c == '{') {
        ++depth;
      } else if (!isText && c == '}' && --depth == 0) {
        return i + 1;
      }
    }
    throw std::invalid_argument("The path lacks a \"}\".");
  }

  std::string_view rest_;
};

}  // namespace

QueryPath QueryPath::Parse(std::string_view text) { return Parser(text).Parse(); }

}  // namespace velkor::devtools
