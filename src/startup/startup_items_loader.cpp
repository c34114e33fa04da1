/*
 * Runs the loading stage of the boot: the PreloadItems document, the documents it lists, the
 * shared services, the texts, two lists of bundles and a last batch of documents.
 * CoLoadStartupItems repeats CoTryLoad until one pass succeeds. Failed batches arrive through a
 * signal that sets hasBatchFailed_, which CoCheckDocuments reads after the stages that may load
 * documents. A pass that fails for want of a download returns false after the player has answered
 * a dialog, while other errors leave as exceptions.
 */
#include "startup/startup_items_loader.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/async/answer.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/cache_recovery.h"
#include "config/configs_map.h"
#include "config/documents/config_events.h"
#include "config/texts/language_loader.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "network/session_controller.h"
#include "startup/root_context_loader.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

#include <algorithm>
#include <utility>

namespace velkor::startup {

using analytics::BIEventsList::LanguageSourceInitialized;
using analytics::BIEventsList::StartupBundlesDownloaded;
using analytics::BIEventsList::StartupBundlesDownloadStart;
using analytics::BIEventsList::StartupConfigsDownloaded;
using enum BootstrapProgressState;

void Describe(Fields& f, PreloadItemsConfig& c) {
  f("PreloadConfigs", c.preloadConfigs)("PreloadBundles", c.preloadBundles);
  f("PersistentBundles", c.persistentBundles)("GameDownloadBundles", c.gameDownloadBundles);
}

// The listener on batchFailedSignal lives as long as this object, so it also catches batches that
// other services load.
StartupItemsLoader::StartupItemsLoader(const CoroutineRunner& runner, EventManager& events, config::ConfigsMap& configs,
                                       config::IYendraConfigLoader& loader, config::ConfigEvents& documents,
                                       config::IAssetBundleLoader& bundles, config::LanguageLoader& texts,
                                       config::CacheRecovery& caches, RootContextLoader& services,
                                       LoadingProgressModel& progress, analytics::IEventTracker& tracker,
                                       ui::ILegacyDialogFactory& dialogs, const network::SessionController& session,
                                       Named<Logger, "STARTUP"> log)
    : clock_(runner.Loop().Clock()),
      events_(events),
      configs_(configs),
      loader_(loader),
      bundles_(bundles),
      texts_(texts),
      caches_(caches),
      services_(services),
      progress_(progress),
      tracker_(tracker),
      dialogs_(dialogs),
      session_(session),
      log_(log),
      batchFailed_(documents.batchFailedSignal.AddListener([this] { hasBatchFailed_ = true; })) {}

// There is no limit to the passes, but a failed one has waited for the player's answer, so this
// doesn't spin.
Task<> StartupItemsLoader::CoLoadStartupItems() {
  // Drops a listener left from an earlier load, so a screen that opens during this one doesn't
  // call MarkTrusted.
  screenOpened_.End();
  do {
    caches_.BeginLoad();
  } while (!co_await CoTryLoad());
  screenOpened_ = events_.subViewOpenedSignal.AddOnce([this](ui::ISubViewController&) { caches_.MarkTrusted(); });
}

/// False when documents or a bundle can't be downloaded, which may be the fault of a manifest. The player knows.
Task<bool> StartupItemsLoader::CoTryLoad() {
  // Reset only here: a failure at any point of the pass stays noted until the next.
  hasBatchFailed_ = false;
  progress_.SetBootstrapLoadingProgressState(PreloadingItems, 0);
  const auto config = co_await configs_.GetYendraConfig<PreloadItemsConfig>(config::ConfigKeys::StartupLoadingItems);
  if (!config) throw ConfigException("What to load at the start isn't known: there is no document \"PreloadItems\".");
  // The getters return references into this document, so a reference taken before a load may not
  // outlive it.
  config_ = config;
  progress_.SetBootstrapLoadingProgressState(PreloadingItems, 0.1f);
  co_await CoLoadBatch(config->preloadConfigs);
  if (!co_await CoCheckDocuments()) co_return false;

  progress_.SetBootstrapLoadingProgressState(PreloadingItems, 0.2f);
  progress_.SetBootstrapLoadingProgressState(LoadingMetaItems, 0);
  co_await services_.CoLoad();
  // The services may have loaded documents of their own, and a failed batch among them ends the
  // pass too.
  if (!co_await CoCheckDocuments()) co_return false;
  events_.assetManifestUpdatedSignal.Dispatch();  // it is among these services
  co_await texts_.InitLanguageSource();
  tracker_.LogEvent(LanguageSourceInitialized);
  progress_.SetBootstrapLoadingProgressState(LoadingMetaItems, 1);

  // Before the downloads, because afterwards the bundles would be cached and nothing would be
  // missing.
  LogMissingBundles();
  // Maps a download's 0 to 100 percent onto a slice of the bar: with show(0.2f, 0.5f), 50 percent
  // gives 0.2 + 0.3 * 50 / 100 = 0.35.
  const auto show = [this](float from, float to) {
    return [this, from, to](int percent) {
      progress_.SetBootstrapLoadingProgressState(PreloadingItems,
                                                 from + (to - from) * static_cast<float>(percent) / 100);
    };
  };
  using enum config::AssetBundleLoadPriority;
  const config::BundleOptions cached{.priority = Startup, .loadAfterDownload = false, .onProgress = show(0.2f, 0.5f)};
  const config::BundleOptions loaded{.priority = Startup, .persistent = true, .onProgress = show(0.5f, 1)};
  if (!co_await CoDownload(config->preloadBundles, cached)) co_return false;
  if (!co_await CoDownload(config->persistentBundles, loaded)) co_return false;
  co_await CoLoadBatch(configs_.GetPreloadConfigIds());
  if (!co_await CoCheckDocuments()) co_return false;
  tracker_.LogEvent(StartupBundlesDownloaded);
  progress_.SetBootstrapLoadingProgressState(PreloadingItems, 1);
  co_return true;
}

Task<> StartupItemsLoader::CoLoadBatch(std::vector<std::string> configIds) {
  co_await loader_.BatchLoadConfigs(std::move(configIds));
  tracker_.LogEvent(StartupConfigsDownloaded);
}

/// Without a whole batch, features would be missing. False when the player has been told.
Task<bool> StartupItemsLoader::CoCheckDocuments() {
  // The listener keeps no more than the fact of a failure, so the dialog names the list and not
  // the document that failed.
  if (hasBatchFailed_) co_await CoTellOfMissing("PreloadItems");
  co_return !hasBatchFailed_;
}

void StartupItemsLoader::LogMissingBundles() const {
  std::vector<std::string> missing;
  for (const auto* bundles : {&config_->preloadBundles, &config_->persistentBundles}) {
    std::ranges::copy_if(*bundles, std::back_inserter(missing),
                         [this](const std::string& id) { return !bundles_.IsBundleCached(id); });
  }
  if (missing.empty()) return;
  analytics::AWSBIEventDetails details;
  details.bundleList = std::move(missing);
  tracker_.LogEvent(StartupBundlesDownloadStart, details);
}

/// Retries a few times, then tells the player and gives up.
Task<bool> StartupItemsLoader::CoDownload(std::vector<std::string> bundleIds, config::BundleOptions options) {
  constexpr int kAttempts = 5;
  constexpr double kSecondsOfRetrying = 15;
  // Unknown ids are logged and left out, since no retry could fetch them.
  std::erase_if(bundleIds, [this](const std::string& id) {
    if (bundles_.IsBundleValid(id)) return false;
    log_.Error("PreloadItems lists a bundle that there isn't: {}", id);
    return true;
  });
  const double end = clock_.RealTime() + kSecondsOfRetrying;
  // Whichever limit comes first ends the loop, and the time is checked only between attempts. If
  // each download fails after 6 seconds, attempts begin at about 0 and 8 seconds; at 16 the 15 are
  // over, so there is no third.
  for (int attempt = 0; attempt < kAttempts && clock_.RealTime() < end; ++attempt) {
    if (co_await bundles_.CoDownloadBundles(bundleIds, options)) co_return true;
    log_.Error("Retrying bundles in 2 seconds");
    co_await Seconds(2);
  }
  const auto missing = std::ranges::find_if(bundleIds, [this](auto& id) { return !bundles_.IsBundleCached(id); });
  co_await CoTellOfMissing(missing == bundleIds.end() ? bundleIds.front() : *missing);
  co_return false;
}

// Waits for the player's answer, so the caller's next pass doesn't begin behind the open dialog.
Task<> StartupItemsLoader::CoTellOfMissing(std::string id) {
  Answer<> read;
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/ASSET_ERROR_TITLE";
  dialog.message = "DIALOG/ASSET_ERROR_CONTENT";
  dialog.messageParams = {id, "", session_.Session().accountSupportCode};
  dialog.ok = "DIALOG/ASSET_ERROR_BUTTON";
  dialog.hideCloseButton = true;
  dialog.okPressed = [giver = read.Giver()](ui::Dialog&) { giver(); };
  dialogs_.ShowDialog(ui::DialogPriority::ERROR, dialog);
  dialog = {};  // so that the answer is dropped with the dialog
  co_await read;
}

}  // namespace velkor::startup
