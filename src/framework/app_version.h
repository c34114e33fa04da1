#pragma once

namespace velkor {

/// Which release this is. Servers and players know it as "1.0.0.1".
inline constexpr const char* kAppVersion = "1.0.0";
inline constexpr int kAppBuildNumber = 1;

}  // namespace velkor
