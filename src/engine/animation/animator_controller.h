#pragma once

#include "base/reflect/enum_names.h"
#include "engine/animation/animation_clip.h"
#include "engine/forward.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// States that an `Animator` can be in, each with a clip, and what leads from one to another. Files end in .animation:
///
///   { "Parameters": { "IsOpen": false, "Result": -1, "Reset": "Trigger" },
///     "States": {
///       "Closed": { "Transitions": [ { "To": "Open", "When": { "IsOpen": true, "Result": "> 0" } } ] },
///       "Open": {
///         "Loop": true,
///         "Tracks": { ".": { "Scale": [[0, 0], [0.3, 1, "BackOut"]] },
///                     "Body/Glow": { "Sprite.Color": [[0, "#FFFFFF00"], [0.5, "#FFFFFFFF"]] } },
///         "Events": [ { "Time": 0.3, "Message": "OnOpen" } ],
///         "Transitions": [ { "To": "Closed", "After": 2, "Blend": 0.1 } ] } },
///     "FromAny": [ { "To": "Closed", "When": { "Reset": true } } ] }
///
/// It begins in the first state. `Tracks` name objects by path, and of each "Position", "Rotation", "Scale", "Active",
/// or fields and "Enabled" of a component; their keys are those of a `Curve`. A state is as long as its last key unless
/// it has a `Length`, all in seconds. Its `Speed` is multiplied by the parameter that `SpeedBy` names. A transition
/// waits until the clip has run `After` times, 0.5 being half of it, and until all conditions hold; without either, for
/// the end of the clip. `Blend` is how many seconds the old values take to become the new ones.
struct AnimatorController final : RefCounted {
  enum class ParameterKind : uint8_t { Bool, Number, Trigger };
  struct Parameter {
    std::string name;
    ParameterKind kind;
    float value;
  };
  enum class Comparison : uint8_t { Equal, Unequal, Less, LessOrEqual, Greater, GreaterOrEqual };
  struct Condition {
    size_t parameter;
    Comparison comparison;
    float value;
    bool Holds(float present) const;
  };
  struct Transition {
    size_t to = 0;
    std::optional<float> after;
    float blend = 0;
    std::vector<Condition> conditions;
  };
  struct State {
    std::string name;
    Shared<AnimationClip> clip;
    float speed = 1;
    std::optional<size_t> speedBy;  // a parameter
    std::vector<Transition> transitions;
  };

  std::vector<Parameter> parameters;
  std::vector<State> states;  // at least one
  std::vector<Transition> fromAny;

  std::optional<size_t> FindState(std::string_view name) const;
  std::optional<size_t> FindParameter(std::string_view name) const;
};

/// Throws a `JsonError` that names the place of a mistake.
Shared<AnimatorController> ReadAnimation(const Json& json, const Components& components, Resources& resources);

}  // namespace velkor
