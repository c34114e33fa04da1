/*
 * Serves assets straight from the program's resources and reports each requested download as done
 * at once.
 */
#include "config/assets/local_asset_bundle_loader.h"

#include "base/log/log.h"
#include "engine/resources.h"

namespace velkor::config {

Task<bool> LocalAssetBundleLoader::CoDownloadBundles(std::vector<std::string>, BundleOptions options) {
  if (options.onProgress) options.onProgress(100);
  co_return true;
}

Task<Shared<RefCounted>> LocalAssetBundleLoader::CoGetAsset(TypeKey type, AssetData asset, AssetOptions options) {
  // The asset is looked up by type and name alone; the bundle's name only serves the error
  // message.
  Shared<RefCounted> found = resources_.Load(type, asset.asset);
  if (!found && options.logMissingAssetError) {
    log_.Error("The program's resources have no {} \"{}\", which should be in the bundle {}.", type->name, asset.asset,
               asset.bundle);
  }
  co_return found;
}

}  // namespace velkor::config
