/*
 * Turns typed text into numbers: the text is trimmed, parsed, and on failure quoted untrimmed in
 * the exception, so that the developer sees exactly what was entered.
 */
#include "devtools/cheats/tabs/cheat_tabs.h"

#include "base/text/text.h"

namespace velkor::devtools {
namespace {

template <class T>
T Require(std::optional<T> number, std::string_view text) {
  if (!number) throw std::invalid_argument(fmt::format("'{}' is not a number.", text));
  return *number;
}

}  // namespace

int ToInteger(std::string_view text) { return Require(ParseInteger<int>(Trim(text)), text); }
Decimal ToDecimal(std::string_view text) { return Require(Decimal::Parse(Trim(text)), text); }

}  // namespace velkor::devtools
