#pragma once

#include "base/json/json.h"

#include <string>
#include <vector>

namespace velkor::devtools {

/// The paths of the keys that a document loses when it is read into its record and written again.
std::vector<std::string> FindUnknownKeys(const Json& document, const Json& written);

}  // namespace velkor::devtools
