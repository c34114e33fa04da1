/*
 * Registers the configuration's bindings, its loadable, its text component and the types of its
 * documents.
 */
#include "config/config_feature.h"

#include "config/assets/asset_manifest_config.h"
#include "config/assets/asset_manifest_loader.h"
#include "config/config_bindings.h"
#include "config/document_types.h"
#include "config/texts/localization_config.h"
#include "config/texts/localized_text.h"
#include "config/yendra_config.h"
#include "framework/feature_registry.h"

namespace velkor::config {

void AddConfig(FeatureRegistry& features) {
  features.AddRootModule<ConfigBindings>();
  features.AddLoadable<AssetManifestLoader>();
  features.AddComponent<LocalizedText>("LocalizedText");

  auto& documents = features.Table<DocumentTypes>();
  // `AssetManifestLoader` asks for this name with this type, so the two must change together,
  // along with the constant in `ConfigKeys`.
  documents.Add<AssetManifestConfig>("AssetManifests");
  documents.Add<LanguageConfig>("Languages");
  documents.Add<LocalizationConfig>("Localization_*");
  documents.AddReference<YendraLuaConfig>("LuaScriptIds");
}

}  // namespace velkor::config
