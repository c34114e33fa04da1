#pragma once

#include "base/color.h"
#include "base/json/json.h"
#include "config/asset_data.h"
#include "engine/math.h"
#include "sequencer/playback/event_sequence.h"

#include <optional>
#include <string>
#include <vector>

/// The controls around the reels.
namespace velkor::slots {

/// The spin button during one free-spin mode.
struct SpinModeButtonStateOverride {
  std::string id;
  Color activationColor{0, 0, 0, 0};
  std::string pluralKey, singularKey, lastKey;
};
void Describe(Fields& f, SpinModeButtonStateOverride& c);

/// An empty text key leaves the label to the button.
struct SpinButtonConfig {
  std::string gameObjectName;  // a view path
  std::optional<config::AssetData> idlePrefab;
  Vector3 idleOffset;
  int idleTime = 0;  // milliseconds without input until the slot is idle; 0 is never
  std::optional<sequencer::EventSequence> onDown, onUp, onPress;
  std::string normalKey, autoOnKey, autoStopKey, stopKey, skipKey;
  Color defaultActivationColor{0, 0, 0, 0}, freeSpinActivationColor{0, 0, 0, 0};
  Color inactiveColor{200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 1};
  std::vector<SpinModeButtonStateOverride> freeSpins;
};
void Describe(Fields& f, SpinButtonConfig& c);

/// The bet bar.
struct PopsicleConfig {
  std::optional<config::AssetData> prefab;
  std::string linePaysMessageKey, multipliedLinePaysMessageKey;
  std::optional<config::AssetData> plusButtonSound, minusButtonSound, autoSpinButtonSound, maxButtonSound,
      lockedButtonSound;

  // Accepted only: the bar shows none of these messages.
  Json idleMessageKeyArgs;
  float loopIdleMessageTime = 0;
  int freeSpinsMultiplier = 0;
  std::string spinMessageKey, freeSpinsMessageKey, totalWinMessageKey, totalWinWithScatterPayMessageKey;
};
void Describe(Fields& f, PopsicleConfig& c);

struct PaylineCardConfig {
  std::optional<config::AssetData> prefab;  // required
  Json paylineDisplay;                      // accepted only
};
void Describe(Fields& f, PaylineCardConfig& c);

/// A pay table that is a prefab; see `BasicSlotsConfig::paytableId` for one that is an element.
struct PaytableConfig {
  std::optional<config::AssetData> prefab;  // required
  std::optional<PaylineCardConfig> paylineCard;
  Json jackpotCard;  // accepted only
};
void Describe(Fields& f, PaytableConfig& c);

}  // namespace velkor::slots
