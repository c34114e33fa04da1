#pragma once

#include "analytics/bi_event.h"
#include "analytics/forward.h"
#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"

#include <string>

namespace velkor::analytics {

// Where this build's events go: the resources AWSSettings, AdjustSettings and OtherLevelsSettings. A service without
// them is off, and so is one whose name or key is "0", as builds without an account with it have.

struct AWSSettings {
  INJECT(AWSSettings(Resources& resources));
  bool IsValid() const;

  std::string url;  // may be relative to the game server's
  std::string appStreamName;
};

struct AdjustSettings {
  INJECT(AdjustSettings(Resources& resources));
  bool IsValid() const;
  /// Empty when the partner doesn't count that.
  std::string TokenOf(AdjustToken event) const;

  std::string url, appToken;
  OrderedMap<std::string, std::string> tokens;  // by the names of `AdjustToken`
};

struct OtherLevelsSettings {
  INJECT(OtherLevelsSettings(Resources& resources));
  bool IsValid() const;

  std::string url, appKey;
};

}  // namespace velkor::analytics
