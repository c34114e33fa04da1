#pragma once

#include "config/forward.h"
#include "network/controllers/api_controller.h"

#include <functional>

namespace velkor::config {

struct YendraManifest;

/// Asks the server which documents it publishes for this player.
class YendraManifestLoader : public network::ApiController {
 public:
  INJECT(YendraManifestLoader(network::ApiDependencies& api, CoroutineRunner& runner, YendraModel& model,
                              YendraActiveCache& active, YendraDeviceCache& device, const YendraSettings& settings,
                              Named<Logger, "YENDRA"> log));

  /// Called when documents that somebody has are outdated; the loading ends after the task that it starts.
  using OnRefresh = std::function<TaskHandle()>;
  TaskHandle LoadManifest(OnRefresh onRefresh);
  /// The same between two screens, unless the last time was a moment ago. An empty handle then.
  TaskHandle TryManualRefresh(OnRefresh onRefresh);

 private:
  Task<> CoLoadManifest(OnRefresh onRefresh);
  void UseStoredManifest();
  bool Refresh(YendraManifest manifest);

  YendraModel& model_;
  YendraActiveCache& active_;
  YendraDeviceCache& device_;
  const YendraSettings& settings_;
  Logger& log_;
  const FrameClock& clock_;
  double lastUpdate_ = 0;
  TaskHandle refreshing_;
  TaskScope tasks_;
};

}  // namespace velkor::config
