/*
 * Declares the configuration types by name only, so that headers which just refer to them needn't
 * include their definitions.
 */
#pragma once

#include "network/forward.h"

namespace velkor::config {
class AssetBundleCache;
struct AssetData;
class AssetManifestModel;
class CacheRecovery;
struct ConfigEvents;
class ConfigsMap;
class IAssetBundleLoader;
class IYendraConfigLoader;
struct LanguageData;
class LanguageLoader;
class Localizer;
class WWWImageGet;
class YendraActiveCache;
class YendraDeviceCache;
class YendraLocal;
class YendraManifestLoader;
class YendraModel;
struct YendraSettings;
}  // namespace velkor::config
