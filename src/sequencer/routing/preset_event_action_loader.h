#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "sequencer/forward.h"
#include "sequencer/routing/event_action.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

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

struct EventActionPresetConfig {
  std::string presetId;
  EventActionConfig action;
};
void Describe(Fields& f, EventActionPresetConfig& c);

/// The document "EventActionPresets".
struct EventActionPresetConfigs {
  std::vector<EventActionPresetConfig> presets;
};
void Describe(Fields& f, EventActionPresetConfigs& c);

/// Turns presets and configured actions into event actions. A preset may name another one.
class PresetEventActionLoader final : public ILoadable {
 public:
  INJECT(PresetEventActionLoader(config::ConfigsMap& configs, Named<Logger, "ACTIONROUTER"> log))
      : configs_(configs), log_(log) {}
  Task<> CoLoad() override;

  bool HasPreset(EventActionPreset preset) const { return HasPreset(EnumName(preset)); }
  bool HasPreset(std::string_view presetId) const { return presets_.Contains(presetId); }
  /// Throws a `ConfigException` when the document has no such preset.
  EventAction GetActionFromPreset(EventActionPreset preset) const { return GetActionFromPreset(EnumName(preset)); }
  EventAction GetActionFromPreset(std::string_view presetId) const;

  /// An unknown preset is logged and ignored; an unknown system is logged and becomes `None`. With neither, this is the
  /// action of the preset "None".
  EventAction CreateEventAction(const EventActionConfig& config) const;

 private:
  EventAction Resolve(std::string_view presetId, std::vector<std::string_view>& resolving) const;
  EventAction Create(const EventActionConfig& config, std::vector<std::string_view>& resolving) const;

  config::ConfigsMap& configs_;
  Logger& log_;
  OrderedMap<std::string, EventActionConfig> presets_;
};

}  // namespace velkor::sequencer
