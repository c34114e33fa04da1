#pragma once

#include "base/forward.h"

#include <string>
#include <vector>

namespace velkor {

/// What breaks the schema, a message for each place; empty when all is well. Knows the JSON Schema keywords that the
/// project's own schemas use; another one in the schema is a `JsonError`, so that no rule goes unchecked.
std::vector<std::string> CheckSchema(const Json& schema, const Json& value);

}  // namespace velkor
