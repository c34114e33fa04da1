/*
 * Lists, tab by tab, the services that the cheat panel looks up, and joins them into
 * CheatPanelServices. The lists name types without using their members, so most are just declared
 * here, which spares those who include this header the headers of many features. A service that a
 * tab newly looks up belongs in that tab's list, and reaches the joined list through it.
 */
#pragma once

#include "devtools/cheats/cheat_message_widget.h"

namespace velkor {
// Code that calls members of these types still has to include their own headers.
class ConfigManager;
class Device;
class EventManager;
class PlayerPrefs;
class ServerTime;
}  // namespace velkor
namespace velkor::config {
class AssetBundleCache;
class ConfigsMap;
class IAssetBundleLoader;
class LanguageLoader;
class Localizer;
class YendraActiveCache;
class YendraDeviceCache;
}  // namespace velkor::config
namespace velkor::games {
class ViewSpecificCheats;
}  // namespace velkor::games
namespace velkor::meta {
class CollectionDataModel;
// Declared as a struct, like QuessaSignals and CheatPanelMemory below. The keyword should match
// the definition: the language accepts a mix, but some compilers warn about it, and the Microsoft
// ABI puts the difference into symbol names.
struct GachaCheatData;
class QuessaCheatApiController;
struct QuessaSignals;
class SagaMapMetaModel;
}  // namespace velkor::meta
namespace velkor::network {
class DeviceProfile;
}  // namespace velkor::network
namespace velkor::platform {
class NotificationManager;
class QualityManager;
}  // namespace velkor::platform
namespace velkor::player {
class PlayerProgressManager;
}  // namespace velkor::player
namespace velkor::sequencer {
// Named in the General and Saga lists and again in the panel's own, since CheatPanel::StartAction
// uses it for the tabs.
class IActionRouter;
class PresetEventActionLoader;
}  // namespace velkor::sequencer
namespace velkor::social {
class GiftingApiController;
class ICrossPromoController;
class ISocialAuthFlowController;
class ISocialRequestController;
}  // namespace velkor::social
namespace velkor::ui {
class ILegacyDialogFactory;
class IMainController;
class IRootElements;
class ISlotsTutorialManager;
// Needed by the panel for its window, and also part of CheatMessageWidgetServices, which comes
// complete from the included header because an alias can't be declared ahead.
class ViewportManager;
}  // namespace velkor::ui

namespace velkor::devtools {

class BalanceCheats;
// In the lists of five tabs. Its Run starts a task in the manager's own scope, so the task goes on
// when the panel is closed.
class CheatManager;
struct CheatPanelMemory;
class DebugOverlays;
// The one service of the Developer tab. The cheats registered in it capture what they need in
// their callbacks, so their services don't appear in these lists.
class DeveloperCheat;
class SagaCheats;

// What the cheats of each tab look up.
using GeneralTabServices =
    Uses<BalanceCheats, BalancesCheatApiController, CheatManager, CheatPanelMemory, DebugOverlays,
         HourlyBonusCheatApiController, ResetApiController, config::AssetBundleCache, config::IAssetBundleLoader,
         config::YendraActiveCache, config::YendraDeviceCache, Device, EventManager, PlayerPrefs,
         network::DeviceProfile, platform::NotificationManager, platform::QualityManager, player::PlayerProgressManager,
         sequencer::IActionRouter, social::ISocialAuthFlowController, ui::ILegacyDialogFactory, ui::IMainController,
         ui::IRootElements, ui::ISlotsTutorialManager>;
using SlotsTabServices = Uses<games::ViewSpecificCheats>;
using CurrencyTabServices = Uses<BalanceCheats>;
using DialogTabServices = Uses<config::ConfigsMap, sequencer::PresetEventActionLoader>;
using GachaTabServices = Uses<meta::GachaCheatData>;
using SocialTabServices =
    Uses<CheatManager, social::GiftingApiController, social::ICrossPromoController, social::ISocialRequestController>;
using QuestTabServices = Uses<CheatManager, QuestsCheatApiController, ServerCheatApiController, ServerTime>;
using SagaTabServices = Uses<CheatManager, SagaCheats, meta::SagaMapMetaModel, sequencer::IActionRouter>;
using BoosterTabServices = Uses<CheatManager, CollectionsCheatApiController, meta::CollectionDataModel,
                                meta::QuessaCheatApiController, meta::QuessaSignals>;
using CounterTabServices = Uses<CheatMessageWidgetServices, meta::QuessaCheatApiController>;
using LanguageTabServices = Uses<EventManager, config::LanguageLoader, config::Localizer>;
using DeveloperTabServices = Uses<DeveloperCheat>;

/// What the panel and its tabs look up.
using CheatPanelServices =
    Uses<ConfigManager, CheatPanelMemory, sequencer::IActionRouter, ui::IMainController, ui::ViewportManager,
         GeneralTabServices, SlotsTabServices, CurrencyTabServices, DialogTabServices, GachaTabServices,
         SocialTabServices, QuestTabServices, SagaTabServices, BoosterTabServices, CounterTabServices,
         LanguageTabServices, DeveloperTabServices>;

}  // namespace velkor::devtools
