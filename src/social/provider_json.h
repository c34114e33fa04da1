#pragma once

#include "social/forward.h"

#include <string>
#include <string_view>

namespace velkor::social {

/// For what a provider sends: missing when the text is malformed.
Json ParseOrMissing(std::string_view text);

/// Compact JSON in which every character outside ASCII is a \u escape.
std::string ToAsciiText(const Json& json);

}  // namespace velkor::social
