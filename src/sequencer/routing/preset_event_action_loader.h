#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "sequencer/routing/event_action.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace velkor::config {
class ConfigsMap;
}

namespace velkor::sequencer {

/// Actions that code starts by name; configuration says where they lead.
enum class EventActionPreset : int32_t {
  None,
  Home,
  Games,
  MainPurchaseDialog,
  HighRollerDialog,
  LowFundsDialog,
  LowPremiumDialog,
  Wallet,
  Rewards,
  Tickets,
  CloseCurrentDialog,
  CleanDialogQueue,
  OpenFanUrl,
  OpenFaqUrl,
  OpenPrivacyUrl,
  OpenPolicyUrl,
  OpenTermsUrl,
  OpenNativeShare,
  OpenCustomerCenter,
  SagaMap,
  Collections,
  FastLevelUp,
  Inbox,
  TutorialHome,
  Pellaq,
  Coupon,
  AgeGateDialog,
  StaticMiniMap,
  MainPremiumGoldDialog,
  MainPremiumSilverDialog,
  MainPremiumDialog,
  SagaCompleteDialog,
  SagaFailedDialog,
  SagaMiniMapDialog,
  SagaZoneCompleteDialog,
  SagaZoneUnlockDialog,
  SagaCompleteAllDialog,
  SagaChallengeDialog,
  FelganStoreDialog,
  PurchaseBonusSpinDialog,
  PurchaseBonusProgressDialog
};
ENUM_NAMES(EventActionPreset, None, Home, Games, MainPurchaseDialog, HighRollerDialog, LowFundsDialog, LowPremiumDialog,
           Wallet, Rewards, Tickets, CloseCurrentDialog, CleanDialogQueue, OpenFanUrl, OpenFaqUrl, OpenPrivacyUrl,
           OpenPolicyUrl, OpenTermsUrl, OpenNativeShare, OpenCustomerCenter, SagaMap, Collections, FastLevelUp, Inbox,
           TutorialHome, Pellaq, Coupon, AgeGateDialog, StaticMiniMap, MainPremiumGoldDialog, MainPremiumSilverDialog,
           MainPremiumDialog, SagaCompleteDialog, SagaFailedDialog, SagaMiniMapDialog, SagaZoneCompleteDialog,
           SagaZoneUnlockDialog, SagaCompleteAllDialog, SagaChallengeDialog, FelganStoreDialog, PurchaseBonusSpinDialog,
           PurchaseBonusProgressDialog)

/// The document "EventActionPresets".
class PresetEventActionLoader final : public ILoadable {
 public:
  INJECT(PresetEventActionLoader(config::ConfigsMap& configs)) : configs_(configs) {}

  Task<> CoLoad() override;
  /// Throws a `ConfigException` when the document has no such preset.
  EventAction GetActionFromPreset(EventActionPreset preset) const { return GetActionFromPreset(EnumName(preset)); }
  EventAction GetActionFromPreset(std::string_view presetId) const;

 private:
  config::ConfigsMap& configs_;
  OrderedMap<std::string, EventActionConfig> presets_;
};

}  // namespace velkor::sequencer
