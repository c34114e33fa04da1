#pragma once

#include "engine/math.h"
#include "network/models/inventory.h"
#include "ui/navigation/i_view_controller.h"
#include "ui/sound/sound_manager.h"

#include <array>
#include <string_view>

namespace velkor::ui {

/// How the HUD shows a currency.
struct HudCurrency {
  network::MetaCurrencyTypes type;
  std::array<std::string_view, 3> names = {};  // in the sequence action "ClaimCurrency", which refuses the others

  // The meter: an item of the document "HudMeta".
  MainViewHudItemType item;
  std::string_view itemId;
  std::string_view icon;  // its child, where tokens land
  std::string_view iconTag = {};
  Vector3 placeWithoutMeter;  // where tokens fly if the HUD has no such item
  SoundList countSound = SoundList::SFX_generic_chip_count_loop;
  SoundOptions countOptions = {.volume = 0.5f, .delay = 0.1, .loop = true};

  // The document "EffectsMeta" has the effects, and one more for tokens that land: "CreditsDooberHit".
  std::string_view fillEffect;
  std::string_view tokenEffect;
  SoundList launchSound;
};

/// README.md lists what another currency needs besides a row here.
inline constexpr HudCurrency kHudCurrencies[] = {
    {
        .type = network::MetaCurrencyTypes::Chips,
        .names = {"chips", "chip", "credits"},
        .item = MainViewHudItemType::CHIPS,
        .itemId = "ChipMeter",
        .icon = "ChipIcon",
        .iconTag = "ChipMeterIcon",
        .placeWithoutMeter = {1338, 1294, 146},
        .fillEffect = "ChipMeterFill",
        .tokenEffect = "CreditsDoober",
        .launchSound = SoundList::SFX_ui_doober_chips,
    },
    {
        .type = network::MetaCurrencyTypes::LocalChips,
        .item = MainViewHudItemType::LOCALCHIPS,
        .itemId = "LocalChipMeter",
        .icon = "ChipIcon",
        .placeWithoutMeter = {1338, 1294, 146},
        .fillEffect = "LocalChipMeterFill",
        .tokenEffect = "CreditsDoober",
        .launchSound = SoundList::SFX_ui_doober_chips,
    },
    {
        .type = network::MetaCurrencyTypes::Loyalty,
        .names = {"loyalty"},
        .item = MainViewHudItemType::LOYALTY,
        .itemId = "LoyaltyMeter",
        .icon = "LoyaltyIcon",
        .iconTag = "LoyaltyMeterIcon",
        .placeWithoutMeter = {962, 1294, 146},
        .countSound = SoundList::SFX_generic_coin_count_loop_V2,
        .countOptions = {.volume = 0.5f},
        .fillEffect = "LoyaltyMeterFill",
        .tokenEffect = "LoyaltyDoober",
        .launchSound = SoundList::SFX_ui_doober_loyalty,
    },
    {
        .type = network::MetaCurrencyTypes::Premium,
        .names = {"premium", "ticket", "tickets"},
        .item = MainViewHudItemType::PREMIUM,
        .itemId = "PremiumMeter",
        .icon = "PremiumIcon",
        .iconTag = "PremiumMeterIcon",
        .placeWithoutMeter = {635, 1294, 146},
        .fillEffect = "PremiumMeterFill",
        .tokenEffect = "PremiumDoober",
        .launchSound = SoundList::SFX_ui_doober_premium,
    },
};

}  // namespace velkor::ui
