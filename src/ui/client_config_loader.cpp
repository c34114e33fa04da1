/*
 * Loads four configuration documents one after another and keeps them for readers. Each starts as
 * an empty object, so the getters have something to return before loading.
 */
#include "ui/client_config_loader.h"

#include "config/configs_map.h"
#include "sequencer/ombr_config.h"
#include "ui/hud/hud_meta_config.h"

namespace velkor::ui {

ClientConfigLoader::ClientConfigLoader(config::ConfigsMap& configs)
    : configs_(configs),
      hud_(std::make_shared<HudMetaConfig>()),
      clientMeta_(std::make_shared<config::ClientMetaConfig>()),
      dialogMeta_(std::make_shared<sequencer::DialogMetaConfig>()),
      localNotification_(std::make_shared<Json>(Json::Object())) {}

Task<> ClientConfigLoader::CoLoad() {
  using config::ConfigKeys;
  co_await configs_.CoLoadInto(ConfigKeys::HudMeta, hud_);
  // Copies into the existing object; when nothing was loaded, the earlier values stay.
  if (const auto loaded = co_await configs_.GetYendraConfig<config::ClientMetaConfig>(ConfigKeys::ClientMeta))
    *clientMeta_ = *loaded;
  co_await configs_.CoLoadInto(ConfigKeys::DialogMeta, dialogMeta_);
  co_await configs_.CoLoadInto(ConfigKeys::LocalNotification, localNotification_);
}

void ClientConfigLoader::SetRequiredParamOptimization(bool isEnabled) {
  // Lasts until a later load overwrites the whole record.
  clientMeta_->requiredParamOptimizationEnabled = isEnabled;
}

}  // namespace velkor::ui
