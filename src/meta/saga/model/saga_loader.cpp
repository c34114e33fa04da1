#include "meta/saga/model/saga_loader.h"

#include "base/containers/collections.h"
#include "config/configs_map.h"
#include "framework/config_manager.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_map.h"
#include "ui/elements/element_config.h"

namespace velkor::meta {

using config::ConfigKeys;

SagaLoader::SagaLoader(ConfigManager& app, config::ConfigsMap& configs, config::IYendraConfigLoader& documents,
                       SagaMap& map, SagaApiController& api)
    : isEnabled_(app.Config().edition.hasSaga), configs_(configs), documents_(documents), map_(map), api_(api) {}

Task<> SagaLoader::CoLoad() {
  if (!isEnabled_) co_return;
  map_.SetDocuments(co_await CoLoadDocuments());
  co_await FetchAllZoneState();
}

void SagaLoader::PostLoad() { api_.GetSagaState(); }

TaskHandle SagaLoader::FetchAllZoneState() { return api_.FetchAllZoneState(); }

Task<SagaDocuments> SagaLoader::CoLoadDocuments() {
  SagaDocuments saga;
  saga.map = co_await configs_.GetYendraConfig<SagaMapClientConfig>(ConfigKeys::SagaMapClient);
  if (!saga.map) co_return saga;

  std::vector<std::string> ids{configs_.GetConfigIdByKey(ConfigKeys::SagaMapFrameContent.key),
                               configs_.GetConfigIdByKey(ConfigKeys::SagaClientOptions.key)};
  for (const SagaMapZoneConfig& zone : saga.map->zones) {
    for (const std::string& id : {zone.zoneChallengesInAppId, zone.zoneElementId}) {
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
