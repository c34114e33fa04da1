#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"
#include "config/documents/yendra_manifest.h"

#include <optional>
#include <string>

namespace velkor::config {

/// What becomes of downloaded documents.
enum class ConfigEvent { ConfigDownloaded, ConfigDownloadError, AssetManifestSuccess, AssetManifestFailure };
ENUM_NAMES(ConfigEvent, ConfigDownloaded, ConfigDownloadError, AssetManifestSuccess, AssetManifestFailure)

struct ConfigEventDetails {
  std::string configInAppId = {};
  std::optional<YendraManifestItem> item = {};
  std::string errorString = {};
  std::string errorCode = {};
  std::optional<int> loadTime = {};  // milliseconds
};

struct ConfigEvents {
  Signal<ConfigEvent, ConfigEventDetails> reportSignal;
  /// A batch of documents was given up, because none of the server's replies could be read.
  Signal<> batchFailedSignal;
};

}  // namespace velkor::config
