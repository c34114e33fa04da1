#pragma once

#include "base/json/json.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// What happens when a script's handlers run: for the content check.
struct LuaTrial {
  struct Line {
    std::string script;
    int number;
    auto operator<=>(const Line&) const = default;
  };
  struct Call {
    std::string function;     // of `Ombr`
    Json params;              // under the keys of the sequence action
    std::vector<Line> lines;  // the innermost first
  };

  std::vector<Call> calls;
  std::vector<std::pair<Line, std::string>> groups;  // of symbols, whose count a script asks for
  std::vector<std::pair<Line, std::string>> errors;  // of what fails whatever the event
};

/// Runs the scripts of one context, and each of their event handlers with several events that are made up. Actions only
/// go into the list.
LuaTrial TryLuaScripts(const std::vector<std::pair<std::string, std::string_view>>& sourcesById);

}  // namespace velkor::sequencer
