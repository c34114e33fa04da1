/*
 * Finds, downloads and reads documents. A single request waits for the manifest, looks in the near
 * places, then joins a running download or starts one, and reads the result into its record. A
 * batch request sorts its ids: running downloads are awaited, near documents are prepared on a
 * worker, and the rest are fetched in groups. Downloads hand over their result through `active_`,
 * not as a return value, so whoever waited looks there afterwards. `downloads_` lets requests for
 * the same document share one task, and `isServerBroken_` cuts the retries of single and batch
 * downloads alike.
 */
#include "config/documents/yendra_config_loader.h"

#include "base/async/workers.h"
#include "base/log/log.h"
#include "config/documents/config_document.h"
#include "config/documents/config_events.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_config_api_controller.h"
#include "config/documents/yendra_device_cache.h"
#include "config/documents/yendra_local.h"
#include "config/documents/yendra_model.h"
#include "config/yendra_settings.h"
#include "framework/event_manager.h"

namespace velkor::config {

namespace {

// With waits of 1, 2, 3 and 4 seconds between them, five attempts spend 10 seconds waiting.
constexpr int kMostAttempts = 5;

}  // namespace

YendraConfigLoader::YendraConfigLoader(CoroutineRunner& runner, Workers& workers, YendraModel& model,
                                       const YendraLocal& local, YendraActiveCache& active, YendraDeviceCache& device,
                                       YendraConfigApiController& api, EventManager& events, ConfigEvents& reports,
                                       Named<Logger, "YENDRA"> log)
    : workers_(workers),
      model_(model),
      local_(local),
      active_(active),
      device_(device),
      api_(api),
      events_(events),
      reports_(reports),
      log_(log),
      clock_(runner.Loop().Clock()),
      tasks_(runner),
      loaded_(events.initialLoadCompleteSignal.AddOnce([this] { kind_ = network::CallKind::Interactive; })) {}

ReadOnlySignal<std::vector<std::string>>& YendraConfigLoader::ConfigsUnloadedSignal() {
  return active_.configsUnloadedSignal;
}

Task<std::shared_ptr<const void>> YendraConfigLoader::CoGetConfig(std::string configId, const ConfigType& type) {
  if (configId.empty()) {
    log_.Error("Get Config: Null Config Id");
    co_return nullptr;
  }
  // The first pass may use any near copy. When that can't be read, it is dropped, and the second
  // pass takes only memory or the server.
  for (const bool trustsDevice : {true, false}) {
    const Document document = co_await CoFindDocument(configId, trustsDevice);
    if (!document) co_return nullptr;
    try {
      std::shared_ptr<const void> record = document->Read(type);
      const YendraManifestItem* item = model_.GetManifestItem(configId);
      // `erase` answers 1 only for a single download that awaits its first successful reading, so
      // a text that doesn't fit its record isn't written here.
      if (uncached_.erase(configId) && item) device_.Write(configId, *item, document->Text());
      co_return record;
    } catch (const std::exception& error) {
      ReportBroken(configId, model_.GetManifestItem(configId), error, document->Text());
    }
    // A broken local file ends the request here; a second pass would put the server's document in
    // its place.
    if (local_.FindFile(configId)) {
      log_.Error("Error Loading Local config file: {}", configId);
      active_.Clear(configId);
      co_return nullptr;
    }
    device_.ClearSavedCache(configId);
    active_.Clear(configId);
  }
  co_return nullptr;
}

/// Null when no place has it.
Task<YendraConfigLoader::Document> YendraConfigLoader::CoFindDocument(std::string configId, bool trustsDevice) {
  co_await model_.CoWaitForManifest();
  // A batch may end without this document, so the loop looks again and can then start a single
  // download. After a single download the answer is final, found or not.
  while (true) {
    if (Document document = trustsDevice ? FindNearby(configId) : active_.Find(configId)) co_return document;
    if (!model_.GetManifestItem(configId)) {
      log_.Error("Couldn't load non-existent config: {}", configId);
      co_return nullptr;
    }
    const Download* running = FindDownload(configId);
    // A copy, since the entry in `downloads_` can be overwritten while this waits.
    const Download download = running ? *running : Start(configId);
    co_await download.task;
    if (!download.isBatch) co_return active_.Find(configId);
  }
}

/// Without the server.
YendraConfigLoader::Document YendraConfigLoader::FindNearby(const std::string& configId) {
  if (Document document = active_.Find(configId)) return document;
  if (const auto file = local_.FindFile(configId)) {
    log_.Debug("Loading local config: {}", configId);
    // Without an item, `ClearOutdated` leaves the document alone.
    return active_.Add(configId, std::nullopt, std::make_shared<ConfigDocument>(*file));
  }
  const YendraManifestItem* item = model_.GetManifestItem(configId);
  const auto file = item ? device_.FindFile(configId, *item) : std::nullopt;
  return file ? active_.Add(configId, *item, std::make_shared<ConfigDocument>(*file)) : nullptr;
}

// Finished tasks stay in the map, so an entry counts only while its task runs.
const YendraConfigLoader::Download* YendraConfigLoader::FindDownload(std::string_view configId) const {
  const auto download = downloads_.find(configId);
  return download != downloads_.end() && download->second.task.IsRunning() ? &download->second : nullptr;
}

YendraConfigLoader::Download YendraConfigLoader::Start(const std::string& configId) {
  return downloads_[configId] = {tasks_.Start(CoDownload(configId)), false};
}

TaskHandle YendraConfigLoader::Start(const Batch& batch) {
  const TaskHandle task = tasks_.Start(CoDownloadBatch(batch));
  // The ids of a batch share its task, so a request for one of them waits for the whole batch.
  for (const auto& [id, item] : batch) downloads_[id] = {task, true};
  return task;
}

Task<> YendraConfigLoader::CoDownload(std::string configId) {
  const double start = clock_.RealTime();
  int attempt = 0;
  for (; MayTry(attempt); ++attempt) {
    if (attempt > 0) co_await RealSeconds(attempt);
    const YendraManifestItem* now = model_.GetManifestItem(configId);
    if (!now) break;
    // Copied, because the manifest may change during the request; the copy shows below whether the
    // reply is still current.
    const YendraManifestItem item = *now;
    log_.Debug("Loading server config: {}, {}", configId, item.ToText());
    const network::ApiReply<network::HttpReply> reply = co_await api_.LoadConfig(kind_, configId, item);
    if (!reply) co_return;
    const std::string& text = reply->body;
    if (text.empty()) {
      ReportError(configId, &item, "Empty response", 4);
      continue;
    }
    Json tree;
    try {
      tree = Json::Parse(text);
    } catch (const std::exception& error) {
      ReportBroken(configId, &item, error, text);
      continue;
    }
    isServerBroken_ = false;
    now = model_.GetManifestItem(configId);
    if (!now) {
      log_.Error("Could not find config with name: {} in YendraManifest!", configId);
      ReportError(configId, nullptr, "Missing manifest item", 2);
      events_.fatalFailureSignal.Dispatch();
      co_return;
    }
    if (*now != item) {
      LogMismatch(configId);
      ReportError(configId, &item, "Version mismatch", 3);
      continue;
    }
    // The parsed tree goes along, so the first `Read` needn't parse the text again. `uncached_`
    // marks the document until that reading succeeds.
    active_.Add(configId, item, std::make_shared<ConfigDocument>(text, std::move(tree)));
    uncached_.insert(configId);
    // Counts from before the first attempt, waits included: 1.25 seconds become 1250.
    const auto loadTime = static_cast<int>((clock_.RealTime() - start) * 1000);
    reports_.reportSignal.Dispatch(ConfigEvent::ConfigDownloaded,
                                   {.configInAppId = configId, .item = item, .loadTime = loadTime});
    co_return;
  }
  // Using up all five attempts sets the flag, and `|=` keeps one that is already set. Leaving
  // early because the manifest has no such item doesn't set it.
  isServerBroken_ |= attempt == kMostAttempts;
  log_.Error("Failed to get config after {} retries: {}", attempt, configId);
}

// Asked before each attempt, so a flag set by one download also stops another that is already
// retrying: attempt 2 is refused once the limit is 1.
bool YendraConfigLoader::MayTry(int attempt) const { return attempt < (isServerBroken_ ? 1 : kMostAttempts); }

TaskHandle YendraConfigLoader::BatchLoadConfigs(std::vector<std::string> configIds) {
  return tasks_.Start(CoBatchLoad(std::move(configIds)));
}

Task<> YendraConfigLoader::CoBatchLoad(std::vector<std::string> configIds) {
  co_await model_.CoWaitForManifest();
  std::vector<TaskHandle> downloads;
  Batch batch;
  for (const std::string& id : configIds) {
    if (const Download* running = FindDownload(id)) {
      downloads.push_back(running->task);
    } else if (Document document = FindNearby(id)) {
      // Not awaited: a `Read` that comes sooner does the work itself or waits in `Prepare`. The
      // captured pointer keeps the document alive for the worker.
      workers_.Run([document = std::move(document)] { document->Prepare(); });
    } else if (const YendraManifestItem* item = model_.GetManifestItem(id)) {
      batch.emplace_back(id, *item);
    } else {
      log_.Error("Couldn't load non-existent config: {}", id);
    }
    // A full group leaves at once, and `exchange` starts an empty one; what remains after the loop
    // goes as a smaller group.
    if (batch.size() == YendraSettings::kYendraBatchLoadMaximum) downloads.push_back(Start(std::exchange(batch, {})));
  }
  if (!batch.empty()) downloads.push_back(Start(batch));
  co_await CoAll(std::move(downloads));
}

Task<> YendraConfigLoader::CoDownloadBatch(Batch batch) {
  log_.Info("Loading server BATCH configs)");
  for (const auto& [id, item] : batch) log_.Info("       Batch Config: {}, {}", id, item.ToText());
  Json documents;
  // A reply that parses to something other than an object, such as a list, counts as a failed
  // attempt too.
  for (int attempt = 0; !documents.IsObject(); ++attempt) {
    if (!MayTry(attempt)) {
      isServerBroken_ = true;
      co_return reports_.batchFailedSignal.Dispatch();
    }
    if (attempt > 0) co_await RealSeconds(attempt);
    const network::ApiReply<network::HttpReply> reply = co_await api_.LoadBatchConfig(kind_, batch);
    if (!reply) co_return;
    try {
      documents = Json::Parse(reply->body);
    } catch (const std::exception& error) {
      log_.Error(error, "The reply with {} documents is broken.", batch.size());
    }
  }
  isServerBroken_ = false;
  // What isn't there, or isn't current any more, is fetched on its own when somebody asks for it.
  for (const auto& [id, item] : batch) {
    const Json& document = documents[id];
    if (!document.IsObject() && !document.IsText()) continue;
    const YendraManifestItem* now = model_.GetManifestItem(id);
    if (!now) {
      log_.Error("Could not find config with name: {} in YendraManifest!", id);
    } else if (*now == item) {
      std::string text = document.ToText();
      // Saved before any record has checked it; if reading fails later, `CoGetConfig` clears it
      // and tries a single download.
      device_.Write(id, item, text);
      active_.Add(id, item, std::make_shared<ConfigDocument>(std::move(text), document));
    } else {
      LogMismatch(id);
    }
  }
}

void YendraConfigLoader::LogMismatch(std::string_view configId) {
  log_.Warn(
      "loaded Config: {} was discarded because version, segment overlay, or overlay did not match. This could have "
      "been caused by a manifest refresh",
      configId);
}

void YendraConfigLoader::ReportBroken(std::string_view configId, const YendraManifestItem* item,
                                      const std::exception& error, std::string_view text) {
  log_.Error(error, "Failed to Parse Config {}", configId);
  // Reports carry at most 200 bytes of the text. With a three-byte character at 199 to 201, byte
  // 200 continues it, so the cut moves back to 199.
  size_t end = std::min<size_t>(text.size(), 200);
  while (end > 0 && end < text.size() && (text[end] & 0xC0) == 0x80) --end;  // not within a character
  ReportError(configId, item, text.substr(0, end), 1);
}

void YendraConfigLoader::ReportError(std::string_view configId, const YendraManifestItem* item, std::string_view error,
                                     int code) {
  reports_.reportSignal.Dispatch(ConfigEvent::ConfigDownloadError, {.configInAppId = std::string(configId),
                                                                    .item = item ? std::optional(*item) : std::nullopt,
                                                                    .errorString = std::string(error),
                                                                    .errorCode = std::to_string(code)});
}

}  // namespace velkor::config
