/*
 * Answers questions about a list of values by a selector's name: PassesSelector hands values to
 * the caller's test, GetSelected gives a text. Both go through FirstOf and SumOf, so an empty list
 * throws for "First" and "Last" alike. An unknown selector throws too.
 */
#include "sequencer/params/requirement_selector.h"

#include "base/text/number_format.h"
#include "sequencer/params/expressions.h"
#include "sequencer/params/param_values.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::sequencer {

namespace {

std::string TextOf(const Json& value) { return value ? ParamToText(value) : ""; }

const Json& FirstOf(std::span<const Json> values) {
  if (values.empty()) throw InvalidEventParamsException("An empty list has no first and no last item.");
  return values.front();
}

// Booleans count as 1 or 0, so true, false, true gives 2. One value that can't be read as a number
// fails the whole sum.
Decimal SumOf(std::span<const Json> values) {
  Decimal sum;
  for (const Json& value : values) {
    const auto number = value.IsBool() ? Decimal(value.AsBool() ? 1 : 0) : ParseNumber(TextOf(value));
    if (!number) throw InvalidEventParamsException(fmt::format("Cannot convert '{}' to a number.", TextOf(value)));
    sum += *number;
  }
  return sum;
}

}  // namespace

bool PassesSelector(std::string_view selector, std::span<const Json> values,
                    const std::function<bool(const Json& value)>& passes) {
  if (selector == "First") return passes(FirstOf(values));
  // Asking an empty span for its last item is undefined, hence the limit: three values give a span
  // of the third, none gives an empty span, for which FirstOf throws.
  if (selector == "Last") return passes(FirstOf(values.last(std::min<size_t>(values.size(), 1))));
  // Stops at the first value that passes; an empty list fails here but passes "All".
  if (selector == "Any") return std::ranges::any_of(values, passes);
  if (selector == "All") return std::ranges::all_of(values, passes);
  if (selector == "Sum") return passes(SumOf(values));
  throw InvalidEventParamsException(
      fmt::format("Unknown pass selector '{}'. Can only use 'First', 'Last', 'All', or 'Any'.", selector));
}

std::string GetSelected(std::string_view selector, std::span<const Json> values) {
  if (selector == "First") return TextOf(FirstOf(values));
  if (selector == "Last") return TextOf(FirstOf(values.last(std::min<size_t>(values.size(), 1))));
  if (selector == "Sum") return SumOf(values).ToText();
  throw InvalidEventParamsException(
      fmt::format("Unknown get selector '{}'. Can only use 'First', 'Last' or 'Sum'.", selector));
}

}  // namespace velkor::sequencer
