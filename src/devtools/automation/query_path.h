#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::devtools {

/// A path with which tests and developers choose something in the running program, and perhaps change it:
///
///   /scene//Card[2]                      the third of all objects "Card", at any depth
///   /scene//*[Text.Text=Collect].Text    the text component of whatever says "Collect"
///   /scene//Title.Text.Text=Welcome      sets a property
///   /scene//Menu.Open("Help")            calls something
struct QueryPath {
  struct Segment {
    char kind = '/';     // '/' chooses children, '.' an attribute
    std::string name;    // empty between two slashes, which reach to any depth
    std::string filter;  // what was in brackets
  };
  enum class Action { None, Set, Invoke };

  /// Throws `std::invalid_argument` for a text that is none, or that chooses nothing.
  static QueryPath Parse(std::string_view text);

  std::vector<Segment> selectors;
  Action action = Action::None;
  Segment target;  // of the action; it isn't among the selectors
  std::string value;
  std::vector<std::string> arguments;
};

}  // namespace velkor::devtools
