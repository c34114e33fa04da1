#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::sequencer {

/// What a script names, found in its text without running it: for the content check.
struct LuaScriptNames {
  struct Name {
    std::string text;
    int line;
  };

  std::vector<Name> events;                                      // that it handles
  std::vector<std::string> handlers;                             // the functions that do
  std::vector<Name> views;                                       // paths that it gives to functions of `Ombr`
  std::vector<Name> otherTexts;                                  // whole strings; some may be paths
  std::vector<std::string> addedViews;                           // the names of those that it makes
  std::vector<std::pair<std::string, std::string>> comparisons;  // `event.Symbol == "Bell"`
  std::vector<Name> mistakes;  // messages about what the libraries don't have, and about handlers that replace others
};

LuaScriptNames FindNamesInLua(std::string_view source);

}  // namespace velkor::sequencer
