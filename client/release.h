#pragma once

#include <string>

namespace velkor {

/// Which release this is, and from which commit it was built: "1.0.0.1 (80893048a5)".
std::string ReleaseName();

}  // namespace velkor
