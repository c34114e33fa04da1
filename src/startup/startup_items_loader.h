#pragma once

#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "config/i_asset_bundle_loader.h"
#include "lobby/i_game_download_bundles.h"
#include "startup/forward.h"

#include <memory>
#include <string>
#include <vector>

namespace velkor::startup {

class RootContextLoader;

/// What the document "PreloadItems" lists.
struct PreloadItemsConfig {
  std::vector<std::string> preloadConfigs;
  std::vector<std::string> preloadBundles;     // only brought to the device
  std::vector<std::string> persistentBundles;  // also loaded, and kept so
  std::vector<std::string> gameDownloadBundles;
};
void Describe(Fields& f, PreloadItemsConfig& c);

/// Brings what everything else needs: documents, the services of the whole program, texts, bundles.
class StartupItemsLoader final : public lobby::IGameDownloadBundles {
 public:
  INJECT(StartupItemsLoader(const CoroutineRunner& runner, EventManager& events, config::ConfigsMap& configs,
                            config::IYendraConfigLoader& loader, config::ConfigEvents& documents,
                            config::IAssetBundleLoader& bundles, config::LanguageLoader& texts,
                            config::CacheRecovery& caches, RootContextLoader& services, LoadingProgressModel& progress,
                            analytics::IEventTracker& tracker, ui::ILegacyDialogFactory& dialogs,
                            const network::SessionController& session, Named<Logger, "STARTUP"> log));

  /// Throws what a retry can't fix.
  Task<> CoLoadStartupItems();

  // Nothing before the first load.
  const std::vector<std::string>& GetPersistentBundleDependencies() const { return config_->persistentBundles; }
  /// Those that game cards count as part of a game's download.
  const std::vector<std::string>& GetGameDownloadBundles() const override { return config_->gameDownloadBundles; }

 private:
  Task<bool> CoTryLoad();
  Task<> CoLoadBatch(std::vector<std::string> configIds);
  Task<bool> CoCheckDocuments();
  Task<bool> CoDownload(std::vector<std::string> bundleIds, config::BundleOptions options);
  Task<> CoTellOfMissing(std::string id);
  void LogMissingBundles() const;

  const FrameClock& clock_;
  EventManager& events_;
  config::ConfigsMap& configs_;
  config::IYendraConfigLoader& loader_;
  config::IAssetBundleLoader& bundles_;
  config::LanguageLoader& texts_;
  config::CacheRecovery& caches_;
  RootContextLoader& services_;
  LoadingProgressModel& progress_;
  analytics::IEventTracker& tracker_;
  ui::ILegacyDialogFactory& dialogs_;
  const network::SessionController& session_;
  Logger& log_;
  std::shared_ptr<const PreloadItemsConfig> config_ = std::make_shared<PreloadItemsConfig>();
  bool hasBatchFailed_ = false;
  Subscription batchFailed_, screenOpened_;
};

}  // namespace velkor::startup
