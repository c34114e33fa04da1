#pragma once

#include "base/json/json.h"

#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace velkor::sequencer {

// For values of events that are lists of records. A condition or an index names which of them count; `values` are those
// of the member that is asked for.

/// "First", "Last", "Any", "All", or "Sum", which adds them up.
bool PassesSelector(std::string_view selector, std::span<const Json> values,
                    const std::function<bool(const Json& value)>& passes);

/// "First", "Last" or "Sum".
std::string GetSelected(std::string_view selector, std::span<const Json> values);

}  // namespace velkor::sequencer
