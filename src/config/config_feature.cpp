#include "config/config_feature.h"

#include "config/assets/asset_manifest_loader.h"
#include "config/config_bindings.h"
#include "config/texts/localized_text.h"
#include "framework/feature_registry.h"

namespace velkor::config {

void AddConfig(FeatureRegistry& features) {
  features.AddRootModule<ConfigBindings>();
  features.AddLoadable<AssetManifestLoader>();
  features.AddComponent<LocalizedText>("LocalizedText");
}

}  // namespace velkor::config
