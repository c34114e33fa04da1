#pragma once

#include "base/reflect/inject.h"
#include "config/forward.h"
#include "framework/i_loadable.h"

#include <string>

namespace velkor::config {

class AssetManifestApiController;

/// Finds out which manifest of asset bundles belongs to this version of the program, and gets it.
class AssetManifestLoader final : public ILoadable {
 public:
  INJECT(AssetManifestLoader(ConfigManager& config, ConfigsMap& configs, AssetManifestApiController& api,
                             AssetManifestModel& model, ConfigEvents& reports, const network::INativeBridge& bridge,
                             const Device& device, Named<Logger, "ASSETBUNDLES"> log));

  /// At the start of the program and at each restart, before bundles are asked for. Without the server, the manifest of
  /// the last time will do. Throws a `ConfigException` when there is none, or no document says where it is.
  Task<> CoLoad() override;
  /// The next load downloads the manifest again.
  void Invalidate();

 private:
  Task<bool> CoLoadAssetManifest(std::string assetManifestUrl);

  ConfigManager& config_;
  ConfigsMap& configs_;
  AssetManifestApiController& api_;
  AssetManifestModel& model_;
  ConfigEvents& reports_;
  const network::INativeBridge& bridge_;
  const Device& device_;
  Logger& log_;
  std::string hash_;  // of the manifest that the model has
};

}  // namespace velkor::config
