#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// A part of a script's text: for the content check.
struct LuaToken {
  enum Kind : uint8_t { Name, Text, Other, End } kind = End;
  std::string_view text = {};  // of a string without its quotes; escapes stay as they are
  int line = 0;

  bool Is(std::string_view symbol) const { return kind != Text && text == symbol; }
};

/// Splits a script that compiles. Comments are left out, and numbers count as names.
std::vector<LuaToken> ReadLuaTokens(std::string_view source);

}  // namespace velkor::sequencer
