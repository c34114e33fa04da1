#pragma once

#include "games/bonus/engine/bonus_game_config.h"
#include "games/core/indexed_event_choreographer.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

namespace velkor::bonus {

/// A wheel's events, besides those of every bonus game.
enum class BasicWheelEvent { PreSpin, OnSpin, PegHit, OnWin };
ENUM_NAMES(BasicWheelEvent, PreSpin, OnSpin, PegHit, OnWin)

enum class SpinDirection { Clockwise, CounterClockwise };
ENUM_NAMES(SpinDirection, Clockwise, CounterClockwise)

/// How the slices of one choice key look.
struct WheelChoiceKeyFormatConfig {
  std::string choiceKey;
  std::string textKey;  // its argument is the prize
  std::optional<ContentConfig> content;
  std::optional<DecorationConfig> background, icon;
  Color color;  // of the background
};
void Describe(Fields& f, WheelChoiceKeyFormatConfig& c);

/// The document of a round wheel or a drum. Angles are in degrees, times in seconds.
struct BasicWheelConfig : BonusGameConfig {
  struct SpinButtonConfig {
    std::string gameObjectName;
  };
  struct PegsConfig {
    std::string gameObjectNamePrefix;
    std::optional<config::AssetData> pegPrefab;
    int count = 0;
    float radius = 0;
    float minPegHitInterval = 0;
    float offsetY = 0;  // along a drum's axis
  };
  struct FlipperConfig {
    std::string gameObjectName;
    float maxAngle = 0;
  };
  struct WheelConfig {
    std::string gameObjectName;
    PegsConfig pegs;  // a wheel without pegs has no flipper
    FlipperConfig flipper;
    Vector3 scale{1, 1, 1};  // of each slice
    float radius = 0;        // from the centre to each slice

    /// The distance between two pegs; 0 without any.
    float GetDegreesBetweenNotches() const { return pegs.count > 0 ? 360.f / static_cast<float>(pegs.count) : 0; }
  };
  struct StopTypeConfig {
    float probabilityNormal = 0, probabilityReturnFrom = 0;
    float probabilityJustOver = 0;  // accepted only: it is what the other two leave
  };
  struct SpinConfig {
    SpinDirection spinDirection = SpinDirection::Clockwise;
    float backTime = 0, backDisplacement = 0;  // the wind-up
    float accelerateTime = 0, speed = 0, fullSpeedSpins = 0;
    float deccelerateTime = 0, coastSpeed = 0, additionalCoastDistance = 0;
    float flipperBackTime = 0;
    StopTypeConfig stopType;

    /// 1 when the angle grows, -1 when it falls.
    float Sign() const { return spinDirection == SpinDirection::CounterClockwise ? 1 : -1; }
  };
  struct LevelConfig {
    WheelConfig wheel;
    SpinConfig spin;
    games::IndexedEvent levelChange;  // the pace at which the slices change when this level is entered
  };

  SpinButtonConfig spinButton;
  std::vector<WheelChoiceKeyFormatConfig> choiceKeyFormats;
  std::vector<LevelConfig> levels;  // one for each of the server's stages

  std::set<std::string> GetRequiredBundles() const override;
};
void Describe(Fields& f, BasicWheelConfig::SpinButtonConfig& c);
void Describe(Fields& f, BasicWheelConfig::PegsConfig& c);
void Describe(Fields& f, BasicWheelConfig::FlipperConfig& c);
void Describe(Fields& f, BasicWheelConfig::WheelConfig& c);
void Describe(Fields& f, BasicWheelConfig::StopTypeConfig& c);
void Describe(Fields& f, BasicWheelConfig::SpinConfig& c);
void Describe(Fields& f, BasicWheelConfig::LevelConfig& c);
void Describe(Fields& f, BasicWheelConfig& c);

}  // namespace velkor::bonus
