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
class ClearCacheDialog final : public ui::Dialog {
 public:
  using Dependencies =
      Uses<ui::Dialog::Dependencies, config::AssetBundleCache*, config::IAssetBundleLoader, EventManager>;

  void Inject(Dependencies services) {
    ui::Dialog::Inject(services);
    services_ = services;
  }
  void OnCreated() override;

 private:
  Dependencies services_;
};

}  // namespace velkor::meta
