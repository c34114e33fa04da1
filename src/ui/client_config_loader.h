#pragma once

#include "base/reflect/inject.h"
#include "config/client_meta_config.h"
#include "framework/i_loadable.h"
#include "ui/forward.h"

#include <memory>

namespace velkor::ui {

struct HudMetaConfig;

/// The documents that tune the whole client. One that hasn't loaded reads as if it were empty; one that fails to load
/// again at a restart stays as it was. References are valid until the next restart.
class ClientConfigLoader final : public ILoadable {
 public:
  INJECT(ClientConfigLoader(config::ConfigsMap& configs));
  Task<> CoLoad() override;

  const HudMetaConfig& HudConfig() const { return *hud_; }
  const config::ClientMetaConfig& ClientMetaConfig() const { return *clientMeta_; }
  const sequencer::DialogMetaConfig& DialogMetaConfig() const { return *dialogMeta_; }
  /// As JSON: its record belongs to the notifications of the `platform` module.
  const Json& LocalNotificationConfig() const { return *localNotification_; }

  /// For developers, until the next restart.
  void SetRequiredParamOptimization(bool isEnabled);

 private:
  config::ConfigsMap& configs_;
  std::shared_ptr<const HudMetaConfig> hud_;
  std::shared_ptr<config::ClientMetaConfig> clientMeta_;
  std::shared_ptr<const sequencer::DialogMetaConfig> dialogMeta_;
  std::shared_ptr<const Json> localNotification_;
};

}  // namespace velkor::ui
