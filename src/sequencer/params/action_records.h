#pragma once

#include "engine/animation/ease.h"
#include "engine/math.h"
#include "sequencer/forward.h"
#include "sequencer/params/action_params.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// Groups of parameters that many actions have in common, as they are in an item's "MethodParams".
namespace velkor::sequencer {

/// Texts whose meaning the action defines.
struct ArgsParams {
  std::vector<std::string> args;
};
void Describe(Fields& f, ArgsParams& p);

/// `args` are the paths of the texts, one for each winner.
struct RecentWinnersParams : ArgsParams {
  std::string id;  // of the jackpot pool
};
void Describe(Fields& f, RecentWinnersParams& p);

/// Where to put something new.
struct ParentParams {
  TargetGameObject parent;
};
void Describe(Fields& f, ParentParams& p);

/// A movement from one value to another. Without a start value it begins where the object is.
struct TweenProperties {
  std::optional<Vector3> startValue;
  Vector3 targetValue;
  Ease easeType = Ease::Linear;
  bool isRelative = false;
  bool useLocalPosition = true, useLocalRotation = true;
};
void Describe(Fields& f, TweenProperties& p);

/// A place beside the straight line of a movement: how far along it, and how far off.
struct ParametricOffset {
  float parameter = 0;
  Vector3 offset;
};
void Describe(Fields& f, ParametricOffset& p);

struct SplineProperties {
  std::optional<ParametricOffset> startControlPoint, endControlPoint;
  std::vector<ParametricOffset> controlPoints;
  bool isRelativeToMagnitude = false;  // offsets are parts of the line's length
};
void Describe(Fields& f, SplineProperties& p);

struct PositionTweenProperties : TweenProperties {
  std::optional<float> speed;  // units a second, instead of a duration
  std::optional<SplineProperties> spline;
  TargetGameObject startTransform, targetTransform;  // ignored when there are no such objects
};
void Describe(Fields& f, PositionTweenProperties& p);

enum class DampingEase : uint8_t { None, Linear, ExpOut };
ENUM_NAMES(DampingEase, None, Linear, ExpOut)

struct ShakeProperties {
  Vector3 amplitude, rotation;
  float frequency = 0;
  int randomness = 0;
  DampingEase damping = DampingEase::None;
};
void Describe(Fields& f, ShakeProperties& p);

/// One wording: the key of a localised text, or the text itself.
struct TextProperties {
  std::optional<std::string> key, text;
  std::vector<std::string> args;
};
void Describe(Fields& f, TextProperties& p);

/// A parameter of an animator, and the state whose end ends the action.
struct MecanimProperties {
  std::string id;
  std::optional<std::string> value;
  std::optional<std::string> completeState;

  // 0 and false without a value; throw when it is of another type.
  int GetIntValue() const;
  bool GetBoolValue() const;
  float GetFloatValue() const;
};
void Describe(Fields& f, MecanimProperties& p);

/// [2] is 2, [1, 3] something from 1 to 3.
struct RandomFloat {
  std::vector<float> range;
  float GetValue(Random& random) const;
  bool operator==(const RandomFloat&) const = default;
};

struct ParticleSystemProperties {
  std::optional<float> emissionRate;
  std::optional<RandomFloat> startDelay;
};
void Describe(Fields& f, ParticleSystemProperties& p);

}  // namespace velkor::sequencer

namespace velkor {

template <>
struct JsonForm<sequencer::RandomFloat> {
  static void Read(FieldContext& context, const Json& json, sequencer::RandomFloat& value);
  static Json Write(FieldContext& context, const sequencer::RandomFloat& value);
};

}  // namespace velkor
