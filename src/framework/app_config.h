#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "framework/edition_traits.h"
#include "framework/forward.h"

#include <string>

namespace velkor {

enum class StoreType { Unknown, Apple, GooglePlay, Facebook, Tevash, BraskGooglePlay, BraskApple, BraskFacebook };
ENUM_NAMES(StoreType, Unknown, Apple, GooglePlay, Facebook, Tevash, BraskGooglePlay, BraskApple, BraskFacebook)

/// Which executors run the events of elements: sequences from JSON, scripts, or both with one of them first.
enum class EventExecutorType { JsonOnly, Unique, LuaPreferred, JsonPreferred, LuaOnly };
ENUM_NAMES(EventExecutorType, JsonOnly, Unique, LuaPreferred, JsonPreferred, LuaOnly)

enum class BackendEnvironmentType {
  PROD,
  STAGE,
  QA,
  QA2,
  TRUNK,
  DEV01,
  DEV02,
  DEV03,
  DEV04,
  DEV05,
  DEV06,
  DEV07,
  DEV08,
  DEV09,
  LT,
};
ENUM_NAMES(BackendEnvironmentType, PROD, STAGE, QA, QA2, TRUNK, DEV01, DEV02, DEV03, DEV04, DEV05, DEV06, DEV07, DEV08,
           DEV09, LT)

/// Several sets of remote configuration can lie side by side on one server.
enum class YendraTubType { Tub0, Tub1, Tub2 };
ENUM_NAMES(YendraTubType, Tub0, Tub1, Tub2)

enum class SocialAuthProvider { Unknown, Facebook, Tevash, Brask };
ENUM_NAMES(SocialAuthProvider, Unknown, Facebook, Tevash, Brask)

enum class SocialAuthStrategy { Optional, Forced, AlwaysConnected };
ENUM_NAMES(SocialAuthStrategy, Optional, Forced, AlwaysConnected)

/// What sets one edition and environment of the client apart from another: "AppConfig.json" of the build. Everything
/// else that configures the game comes from the server. Durations are in seconds, widths in layout units.
struct AppConfig {
  std::string projectName;
  std::string appName;  // the edition: the project's name and, for a regional one, its ending, such as "KO"
  std::string productName;
  std::string bundleId;
  std::string resourcesEditorPath;
  std::string bundlesEditorPath;  // folders with ";" between them
  std::string bundleRootPath;     // the first part of the names of shared asset bundles

  float dialogScaleInterval = 0;
  float dialogTitleMaxWidth = 0;
  float alertDefaultWidth = 0;

  float masterAnimationTuningFactor = 0;
  // These durations pass through `MasterAnimationTuner` before use.
  float mainviewHudItemsCascadeInterval = 0;
  float subviewHudItemsCascadeInterval = 0;
  float mainMenuPopInterval = 0;
  float popsiclePopInterval = 0;
  float popsicleSymbolRotateInterval = 0;

  std::string propertiesFilePath;
  StoreType storeType = StoreType::Unknown;
  std::string storeEditorUrl, storeDeviceUrl;  // the store's page; may be relative to `networkEndpoint`
  std::string languagesEmbed;                  // texts built into the app, with "," between their names

  bool iapEnabled = false;
  bool otherlevelsEnabled = false;  // push and marketing service
  bool adjustEnabled = false;       // attribution service
  bool helpshiftEnabled = false;    // customer support
  bool assetbundlesEnabled = false;
  bool yendraLoadLocal = false;  // remote configuration comes from `yendraLocalPath` instead of the server
  std::string yendraLocalPath;
  EventExecutorType eventExecutorType = EventExecutorType::JsonOnly;
  bool luaDebuggerEnabled = false;
  bool remoteNotifEnabled = false;
  bool awsEnabled = false;  // analytics go to the cloud data stream too

  std::string networkEndpoint;
  OrderedMap<std::string, std::string> networkHeaders;  // go with every request to the game server
  BackendEnvironmentType environment = BackendEnvironmentType::PROD;
  YendraTubType yendraTub = YendraTubType::Tub0;
  std::string crashReportsUrl;  // where they go; may be relative to `networkEndpoint`. Without one, nowhere
  bool hasCheats = false;       // a developer build

  SocialAuthProvider socialAuthProvider = SocialAuthProvider::Unknown;
  SocialAuthStrategy socialAuthStrategy = SocialAuthStrategy::Optional;
  bool offlineEnabled = false;
  bool sagaEnabled = false;
  bool gachaEnabled = false;
  std::string orvaneDebugEndpoint;

  EditionTraits edition;  // derived from the settings above

  /// The ending of a regional edition: "KO" of "DunmarrowKO".
  std::string AppRegion() const;
  const std::string& AppStoreUrl() const { return storeDeviceUrl; }
  float MasterAnimationTuner(float time) const { return masterAnimationTuningFactor * time; }
};

void Describe(Fields& f, AppConfig& c);

}  // namespace velkor
