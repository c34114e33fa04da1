#pragma once

#include "base/reflect/inject.h"
#include "config/forward.h"

#include <cstddef>
#include <string>

namespace velkor::config {

/// How this edition gets its remote configuration.
struct YendraSettings {
  INJECT(YendraSettings(ConfigManager& config));

  std::string yendraLocalDirectory;
  bool yendraLocalModeEnabled;                 // documents that lie in that folder come from there
  std::string configsMapInAppId;               // the id of the document that names the others
  std::string cacheFileEnvironmentName;        // keeps apart what several servers publish under the same id
  double manifestRefreshMinimumSeconds = 300;  // between two checks for changes while the player plays

  static constexpr size_t kYendraBatchLoadMaximum = 10;  // documents in one request
};

}  // namespace velkor::config
