#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "config/config_loader.h"
#include "config/documents/yendra_manifest.h"
#include "config/forward.h"
#include "network/call_kind.h"

#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

class ConfigDocument;
class YendraConfigApiController;

/// Takes each document from the nearest place that has it: memory, the developer's folder, the device, the server.
/// A document that doesn't read as its record is dropped everywhere and fetched once more. A single download is cached
/// after that check; a batch, whose records nobody has named yet, before it.
class YendraConfigLoader final : public IYendraConfigLoader {
 public:
  INJECT(YendraConfigLoader(CoroutineRunner& runner, Workers& workers, YendraModel& model, const YendraLocal& local,
                            YendraActiveCache& active, YendraDeviceCache& device, YendraConfigApiController& api,
                            EventManager& events, ConfigEvents& reports, Named<Logger, "YENDRA"> log));

  TaskHandle BatchLoadConfigs(std::vector<std::string> configIds) override;
  Task<std::shared_ptr<const void>> CoGetConfig(std::string configId, const ConfigType& type) override;
  ReadOnlySignal<std::vector<std::string>>& ConfigsUnloadedSignal() override;

 private:
  using Batch = std::vector<std::pair<std::string, YendraManifestItem>>;
  using Document = std::shared_ptr<ConfigDocument>;
  struct Download {
    TaskHandle task;
    bool isBatch = false;
  };

  Task<Document> CoFindDocument(std::string configId, bool trustsDevice);
  Document FindNearby(const std::string& configId);
  const Download* FindDownload(std::string_view configId) const;
  Download Start(const std::string& configId);
  TaskHandle Start(const Batch& batch);
  Task<> CoDownload(std::string configId);
  Task<> CoBatchLoad(std::vector<std::string> configIds);
  Task<> CoDownloadBatch(Batch batch);

  bool MayTry(int attempt) const;
  void LogMismatch(std::string_view configId);
  void ReportBroken(std::string_view configId, const YendraManifestItem* item, const std::exception& error,
                    std::string_view text);
  void ReportError(std::string_view configId, const YendraManifestItem* item, std::string_view error, int code);

  Workers& workers_;
  YendraModel& model_;
  const YendraLocal& local_;
  YendraActiveCache& active_;
  YendraDeviceCache& device_;
  YendraConfigApiController& api_;
  EventManager& events_;
  ConfigEvents& reports_;
  Logger& log_;
  const FrameClock& clock_;
  std::map<std::string, Download, std::less<>> downloads_;  // those that run, and the last one of each document
  std::set<std::string> uncached_;                          // downloaded, but not yet read as their record
  bool isServerBroken_ = false;                            // its latest replies couldn't be read: one attempt is enough
  network::CallKind kind_ = network::CallKind::Essential;  // until the game has started; it goes on without others
  TaskScope tasks_;
  Subscription loaded_;
};

}  // namespace velkor::config
