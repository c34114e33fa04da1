#pragma once

#include <string>

namespace velkor::network {

/// 32 digits that nobody else draws.
std::string MakeRandomId();

}  // namespace velkor::network
