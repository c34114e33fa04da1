#pragma once

#include "meta/forward.h"
#include "ui/dialogs/dialog.h"

namespace velkor::meta {

/// Its OK button deletes the downloaded asset bundles and restarts the app, which downloads what it needs again.
class ClearCacheDialog final
    : public With<ui::Dialog, config::AssetBundleCache*, config::IAssetBundleLoader, EventManager> {
 public:
  void OnCreated() override;
};

}  // namespace velkor::meta
