/*
 * Registers the settings dialog, its language card and the dialog that clears the cache, each
 * under the name of its class.
 */
#include "meta/settings/settings_feature.h"

#include "framework/feature_registry.h"
#include "meta/settings/clear_cache_dialog.h"
#include "meta/settings/language_card.h"
#include "meta/settings/settings_dialog.h"

namespace velkor::meta {

void AddSettings(FeatureRegistry& features) {
  features.AddComponent<SettingsDialog>("SettingsDialog");
  features.AddComponent<LanguageCard>("LanguageCard");
  features.AddComponent<ClearCacheDialog>("ClearCacheDialog");
}

}  // namespace velkor::meta
