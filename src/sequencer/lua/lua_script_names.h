#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// What a script names, found in its text without running it: for the content check.
struct LuaScriptNames {
  struct Name {
    std::string text;
    int line;
  };

  struct Global : Name {
    bool isAssigned;  // rather than read
  };
  struct Comparison {
    std::string param, text;  // `event.Symbol == "Bell"`
    int line;
  };

  std::vector<Name> events;             // that it handles
  std::vector<std::string> handlers;    // the functions that do
  std::vector<Name> views;              // paths that it gives to functions of `Ombr`
  std::vector<Name> otherTexts;         // whole strings; some may be paths
  std::vector<std::string> addedViews;  // the names of those that it makes
  std::vector<Comparison> comparisons;
  std::vector<Global> globals;   // without the libraries
  bool usesGlobalTable = false;  // so that it may use others, too
  std::set<std::string> words;   // all names
  std::vector<Name> mistakes;    // messages about what the libraries don't have, and about handlers that replace others
};

LuaScriptNames FindNamesInLua(std::string_view source);

}  // namespace velkor::sequencer
