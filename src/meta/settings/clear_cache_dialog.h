#pragma once

#include "ui/dialogs/dialog.h"

namespace velkor {
class EventManager;
}
namespace velkor::config {
class AssetBundleCache;
class IAssetBundleLoader;
}  // namespace velkor::config

namespace velkor::meta {

/// Its OK button deletes the downloaded asset bundles and restarts the app, which downloads what it needs again.
class ClearCacheDialog final
    : public With<ui::Dialog, config::AssetBundleCache*, config::IAssetBundleLoader, EventManager> {
 public:
  void OnCreated() override;
};

}  // namespace velkor::meta
