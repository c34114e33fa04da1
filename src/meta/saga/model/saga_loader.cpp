/*
 * Fetches the saga's documents, hands them to the map as one set and then asks for the player's
 * zone progress. The map document comes first because its zones name the others, which are
 * requested in one batch and then picked up singly. If the map is still unavailable afterwards,
 * PostLoad waits for the next screen and repeats the load.
 */
#include "meta/saga/model/saga_loader.h"

#include "base/containers/collections.h"
#include "config/configs_map.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_map.h"
#include "ui/elements/element_config.h"

namespace velkor::meta {

using config::ConfigKeys;

SagaLoader::SagaLoader(CoroutineRunner& runner, ConfigManager& app, config::ConfigsMap& configs,
                       config::IYendraConfigLoader& documents, EventManager& events, SagaMap& map,
                       SagaApiController& api)
    : isEnabled_(app.Config().edition.hasSaga),
      configs_(configs),
      documents_(documents),
      events_(events),
      map_(map),
      api_(api),
      tasks_(runner) {}

Task<> SagaLoader::CoLoad() {
  // A restart first drops the pending retry and stops a running one, or an older load could still
  // replace the documents of this one.
  nextScreen_.End();
  tasks_.StopAll();
  if (isEnabled_) co_await CoLoadSaga();
}

Task<> SagaLoader::CoLoadSaga() {
  // The map has to be set before the request, since the controller asks nothing without one.
  map_.SetDocuments(co_await CoLoadDocuments());
  co_await FetchAllZoneState();
}

void SagaLoader::PostLoad() {
  api_.GetSagaState();
  // The subscription fires once. CoRetry ends in PostLoad, which subscribes again if the map is
  // still unavailable, so there is one attempt per screen.
  if (isEnabled_ && !map_.IsAvailable())
    nextScreen_ = events_.subViewLoadSignal.AddOnce([this] { tasks_.Start(CoRetry()); });
}

Task<> SagaLoader::CoRetry() {
  // CoLoad would not do here: it stops the tasks in tasks_, and this is one of them.
  co_await CoLoadSaga();
  PostLoad();
}

TaskHandle SagaLoader::FetchAllZoneState() { return api_.FetchAllZoneState(); }

Task<SagaDocuments> SagaLoader::CoLoadDocuments() {
  SagaDocuments saga;
  saga.map = co_await configs_.GetYendraConfig<SagaMapClientConfig>(ConfigKeys::SagaMapClient);
  if (!saga.map) co_return saga;

  std::vector<std::string> ids{configs_.GetConfigIdByKey(ConfigKeys::SagaMapFrameContent.key),
                               configs_.GetConfigIdByKey(ConfigKeys::SagaClientOptions.key)};
  for (const SagaMapZoneConfig& zone : saga.map->zones) {
    for (const std::string& id : {zone.zoneChallengesInAppId, zone.zoneElementId}) {
      // Zones may share a document, which is then requested once.
      if (!id.empty()) AddDistinct(ids, id);
    }
  }
  co_await documents_.BatchLoadConfigs(std::move(ids));

  saga.frameContent = co_await configs_.GetYendraConfig<ui::ElementConfig>(ConfigKeys::SagaMapFrameContent);
  saga.options = co_await configs_.GetYendraConfig<SagaClientOptionsConfig>(ConfigKeys::SagaClientOptions);
  for (const SagaMapZoneConfig& zone : saga.map->zones) {
    if (const std::string& id = zone.zoneChallengesInAppId; !id.empty())
      saga.challenges[zone.zoneId] = co_await documents_.GetYendraConfig<SagaChallengeZoneConfig>(id);
    if (const std::string& id = zone.zoneElementId; !id.empty())
      saga.pages[zone.zoneId] = co_await documents_.GetYendraConfig<SagaMapPageConfig>(id);
  }
  co_return saga;
}

}  // namespace velkor::meta
