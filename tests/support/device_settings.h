#pragma once

#include <cstdlib>
#include <ctime>

namespace velkor {

/// Puts the device into English and UTC, which tests count on. They are also run directly and by debuggers, on systems
/// with other settings.
inline void SetLanguageAndTimeZone() {
  setenv("LANG", "en_US.UTF-8", 1);
  unsetenv("LANGUAGE");
  setenv("TZ", "UTC0", 1);
  tzset();
}

}  // namespace velkor
