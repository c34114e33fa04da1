#pragma once

#include "base/color.h"
#include "engine/scene/component.h"
#include "ui/effects/motion/easing.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

enum class RandomizerType : uint8_t {
  FullRange,      // each run ends anywhere between the minimum and the maximum
  PingPong,       // runs end near the minimum and near the maximum in turn
  Single,         // one run each time the component is enabled
  SingleRepeater  // every run starts from the original value
};
ENUM_NAMES(RandomizerType, FullRange, PingPong, Single, SingleRepeater)

/// `Point` and `Range` say where the single types end; the others what an animator run does.
enum class Randomness : uint8_t { Point, Range, Animation, ParameterPoint, ParameterRange };
ENUM_NAMES(Randomness, Point, Range, Animation, ParameterPoint, ParameterRange)

/// The settings of one property, shared by all objects. Times are seconds of game time.
struct RandomizerData {
  bool use = false;
  RandomizerType type = RandomizerType::FullRange;
  Randomness randomness = Randomness::Point;
  EaseType easeType = EaseType::Linear;
  float startDelay = 0, minDuration = 1, maxDuration = 3, minDelayBetween = 0, maxDelayBetween = 0;
  Vector3 vec3Min, vec3Max;  // offsets from the original
  float vec3Variation = 0;
  Color colorMin{1, 1, 1, 0}, colorMax;
  float colorVariation = 0;
  bool useClipDuration = true;
};

/// An animator parameter that a run may set.
struct RandomizerParameter {
  enum class Kind : uint8_t { Trigger, Bool, Float, Int };
  std::string name;
  Kind kind = Kind::Trigger;
  bool isOn = true;
  float value = 0, maxValue = 0;
};
ENUM_NAMES(RandomizerParameter::Kind, Trigger, Bool, Float, Int)

struct RandomizerTarget {
  Ref<GameObject> object;
  std::vector<std::string> animations;  // states of its animator
  std::vector<RandomizerParameter> parameters;
};

/// Keeps moving the position, rotation, scale, sprite colour and animator of its objects to random values, each on its
/// own timer. Switching a property off, or disabling the component, restores the original value.
class Randomizer final : public Component {
 public:
  enum Modifier : uint8_t { kPosition, kRotation, kScale, kColor, kAnimator, kModifierCount };

  // Both may be changed at any time.
  RandomizerData& Settings(Modifier modifier) { return settings_.at(modifier); }
  std::vector<RandomizerTarget>& Targets() { return targets_; }

  void OnUpdate() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, Randomizer& randomizer);

  /// A modifier uses one of the two.
  struct Value {
    Vector3 vector;
    Color color;
  };
  /// One modifier of one object.
  struct Track {
    enum class Phase : uint8_t { Waiting, Running, Done };
    Phase phase = Phase::Waiting;
    bool wasUsed = false, isMinSideNext = true;
    float wait = 0, duration = 0, elapsed = 0;
    Value original, start, end;
    std::optional<Vector3> lastRotation;  // runs continue from it: angles that are read back wrap at 360
  };
  struct Tracked {
    Ref<GameObject> object;
    std::array<Track, kModifierCount> tracks;
  };

  static Value ValueOf(const GameObject& object, Modifier modifier);
  static void SetValue(GameObject& object, Modifier modifier, const Value& value);
  static void Restore(const Tracked& tracked);
  Tracked Record(const Ref<GameObject>& object) const;
  void Advance(const RandomizerTarget& target, Modifier modifier, Track& track);
  void StartRun(const RandomizerTarget& target, Modifier modifier, Track& track);

  std::vector<RandomizerTarget> targets_;
  std::array<RandomizerData, kModifierCount> settings_;
  std::vector<Tracked> tracked_;  // parallel to the targets
};

}  // namespace velkor::ui
