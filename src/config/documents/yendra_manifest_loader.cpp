/*
 * Fetches the manifest, puts it into the model and stores it on the device. Both public methods
 * start CoLoadManifest, which passes a good reply to Refresh and otherwise keeps the model's
 * manifest or falls back on the stored one. Coroutines waiting in the model are let go by a new
 * manifest or by the missing flag, so that flag has to be right whenever a request fails or a load
 * ends.
 */
#include "config/documents/yendra_manifest_loader.h"

#include "base/log/log.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_device_cache.h"
#include "config/documents/yendra_model.h"
#include "config/yendra_settings.h"

namespace velkor::config {

namespace {

/// For the manifest's successor, while a loading screen covers the game.
constexpr double kLongestWait = 5;  // seconds

}  // namespace

YendraManifestLoader::YendraManifestLoader(network::ApiDependencies& api, CoroutineRunner& runner, YendraModel& model,
                                           YendraActiveCache& active, YendraDeviceCache& device,
                                           const YendraSettings& settings, Named<Logger, "YENDRA"> log)
    : ApiController(api, api.endPoints.yendraManifest),
      model_(model),
      active_(active),
      device_(device),
      settings_(settings),
      log_(log),
      clock_(runner.Loop().Clock()),
      tasks_(runner) {}

TaskHandle YendraManifestLoader::LoadManifest(OnRefresh onRefresh) {
  return tasks_.Start(CoLoadManifest(std::move(onRefresh)));
}

TaskHandle YendraManifestLoader::TryManualRefresh(OnRefresh onRefresh) {
  const double minimum = settings_.manifestRefreshMinimumSeconds;
  // A minimum of 0 or less turns manual refreshes off. With a minimum of 60, a call 59 seconds
  // after the last load began gets an empty handle. Loads through LoadManifest count as well, and
  // so do failed ones.
  if (minimum <= 0 || refreshing_.IsRunning() || clock_.RealTime() - lastUpdate_ < minimum) return {};
  return refreshing_ = LoadManifest(std::move(onRefresh));
}

Task<> YendraManifestLoader::CoLoadManifest(OnRefresh onRefresh) {
  // Takes back an earlier failure, so that documents wait for this request instead of giving up at
  // once.
  model_.SetManifestMissing(false);
  lastUpdate_ = clock_.RealTime();
  // Recovery processes a start-up reply, which may wait for documents and so for a manifest.
  const auto stopWaiting = [this](const network::Transaction& failed) {
    if (failed.ErrorCode()) model_.SetManifestMissing(!model_.Manifest());
    return false;
  };
  network::Request request = network::Request::Post(GetPath());
  network::CallOptions options{.onFailure = stopWaiting};
  // The device is asked only if the model has no manifest. The stored text is merely looked for
  // here; UseStoredManifest parses it if the request brings nothing.
  const bool hasOldOne = model_.Manifest() || device_.ReadManifest();  // which will do
  if (hasOldOne) {
    request.longestWait = kLongestWait;
    options.recovery = network::RecoveryStrategy::NoRecovery;
  }
  const network::ApiReply<network::HttpReply> reply =
      co_await Send<network::HttpReply>(hasOldOne ? Background : Essential, std::move(request), std::move(options));
  bool isOutdated = false;
  try {
    if (reply) {
      // Parsing comes before storing: a broken reply throws here, and the manifest on the device
      // isn't overwritten.
      isOutdated = Refresh(YendraManifest::FromReply(Json::Parse(reply->body)));
      device_.WriteManifest(reply->body);
    }
  } catch (const std::exception& error) {
    log_.Error(error, "The manifest of the configuration documents is broken.");
  }
  if (!model_.Manifest()) UseStoredManifest();
  model_.SetManifestMissing(!model_.Manifest());
  // Comes after the flag and the manifest are set, since the task may load documents that wait for
  // them. A manifest taken from the device never leads here, as isOutdated is set only by a reply.
  if (isOutdated && onRefresh) co_await onRefresh();
}

/// So that what this device has can be used without the server.
void YendraManifestLoader::UseStoredManifest() {
  try {
    if (const auto text = device_.ReadManifest()) model_.SetManifest(YendraManifest::FromReply(Json::Parse(*text)));
  } catch (const std::exception& error) {
    log_.Warn(error, "The stored manifest is broken.");
  }
}

/// Whether anything that was loaded has changed.
bool YendraManifestLoader::Refresh(YendraManifest manifest) {
  // With the first manifest there is no earlier one to compare with, so nothing counts as changed.
  if (!model_.Manifest()) {
    model_.SetManifest(std::move(manifest));
    return false;
  }
  log_.Info("Refreshing Manifest");
  // Has to be compared before SetManifest, which replaces the old address and moves the new one
  // away.
  const bool hasMoved = model_.Manifest()->yendraConfigUrl != manifest.yendraConfigUrl;
  model_.SetManifest(std::move(manifest));
  log_.Info("Manifest refreshed, checking if we have to unload any configs.");
  // Gets the model, so the new manifest must already be in it.
  const bool hasChanges = active_.ClearOutdated(model_);
  log_.Info("Refresh manifest is complete.");
  return hasMoved || hasChanges;
}

}  // namespace velkor::config
