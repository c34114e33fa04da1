#pragma once

#include "analytics/bi_event.h"
#include "base/inject.h"
#include "base/ordered_map.h"

#include <string>

namespace velkor {
class Resources;
}

namespace velkor::analytics {

// Where this build's events go: the resources AWSSettings, AdjustSettings and OtherLevelsSettings. A service without
// them is off.

struct AWSSettings {
  INJECT(AWSSettings(Resources& resources));
  bool IsValid() const { return !url.empty() && !appStreamName.empty(); }

  std::string url;  // may be relative to the game server's
  std::string appStreamName;
};

struct AdjustSettings {
  INJECT(AdjustSettings(Resources& resources));
  bool IsValid() const { return !url.empty() && !appToken.empty(); }
  /// Empty when the partner doesn't count that.
  std::string TokenOf(AdjustToken event) const;

  std::string url, appToken;
  OrderedMap<std::string, std::string> tokens;  // by the names of `AdjustToken`
};

struct OtherLevelsSettings {
  INJECT(OtherLevelsSettings(Resources& resources));
  bool IsValid() const { return !url.empty() && !appKey.empty(); }

  std::string url, appKey;
};

}  // namespace velkor::analytics
