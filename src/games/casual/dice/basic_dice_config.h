#pragma once

#include "games/casual/premium/premium_game.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::casual {

enum class BasicDiceEvent { RollStart, RollStop, RollerStart, RollerStop, Reveal, Win, Reset, WinCelebration };
ENUM_NAMES(BasicDiceEvent, RollStart, RollStop, RollerStart, RollerStop, Reveal, Win, Reset, WinCelebration)

/// The document of a dice game. Times are in milliseconds.
struct BasicDiceConfig : PremiumGameConfig {
  struct RollButtonConfig {
    std::string target;
    float stopTime = 0;   // of holding, to fill the meter
    float resetTime = 0;  // before the dice are reset
    std::optional<config::AssetData> buttonDownSound, buttonUpSound;
    std::string gameObjectName;  // accepted only
  };
  struct RollMeterStatusConfig {
    std::string name;
    Color color;
    float min = 0;  // the band's upper end, in percent; that of the last releases the button
  };
  struct RollMeterConfig {
    std::string target;
    std::vector<RollMeterStatusConfig> status;
    std::string gameObjectName;  // accepted only
  };
  struct PaytableButtonConfig {
    std::string gameObjectName;
  };
  /// One die.
  struct RollerConfig {
    std::string name;
    std::optional<config::AssetData> background, content, selected;  // body, face and highlight
    Vector3 offset, scale{1, 1, 1};
    float rollStartDelay = 0, rollStopDelay = 0;
    int rollStopOrder = 0;
    int diceDirectionCount = 0;  // a face is shown in a direction from 1 to one less than this
    int diceFaceCount = 0;       // accepted only
  };
  struct TierConfig {
    std::string winTier;
  };
  struct WinTiersConfig {
    std::vector<TierConfig> tiers;
  };
  struct PaytableConfig {
    config::AssetData prefab;
  };

  RollButtonConfig rollButton;
  RollMeterConfig rollMeter;
  PaytableButtonConfig paytableButton;
  std::vector<RollerConfig> rollers;  // in the order of the server's faces
  WinTiersConfig winTiers;
  std::string paytableId;  // a dialog's document; without it, `paytable` is shown
  std::optional<PaytableConfig> paytable;

  std::set<std::string> GetRequiredBundles() const override;
};
void Describe(Fields& f, BasicDiceConfig& c);

}  // namespace velkor::casual
