/*
 * Drives properties of the listed objects towards random values. Each frame `OnUpdate` matches its
 * records to the targets, then `Advance` takes each modifier of each object through its own cycle
 * of waiting, running and, for a single run, done. `StartRun` draws the duration and the end of a
 * run, and `Advance` blends from start to end. Position, rotation and scale end at offsets from
 * the recorded original, which is also written back when a property is switched off, a target goes
 * or the component is disabled.
 */
#include "ui/author_components/effects/randomizer.h"

#include "base/log/static_logger.h"
#include "engine/animation/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "ui/author_components/effects/transforms.h"

namespace velkor::ui {
namespace {

// The animator has to stay last. Entering its state may disable the component and empty
// `tracked_`, and the loop in `OnUpdate` would then read a missing track for a modifier that came
// after it.
constexpr std::array kModifiers = {Randomizer::kPosition, Randomizer::kRotation, Randomizer::kScale, Randomizer::kColor,
                                   Randomizer::kAnimator};

bool IsSingle(const RandomizerData& data) {
  return data.type == RandomizerType::Single || data.type == RandomizerType::SingleRepeater;
}

Vector3 DrawOffset(const RandomizerData& data, bool isMinSide, Random& random) {
  const auto around = [&](Vector3 center, Vector3 reach) {
    return RandomBetween(random, center - reach * data.vec3Variation, center + reach * data.vec3Variation);
  };
  // The variation is a share of half the range. From 0 to 10 with a variation of 0.2 the reach is
  // 5 * 0.2 = 1, so runs end between -1 and 1, then between 9 and 11.
  if (data.type == RandomizerType::PingPong) {
    return around(isMinSide ? data.vec3Min : data.vec3Max, (data.vec3Max - data.vec3Min) / 2);
  }
  // The variation is relative to the offset itself: 10 with a variation of 0.1 gives 9 to 11, and
  // an axis at 0 stays at 0.
  if (IsSingle(data) && data.randomness == Randomness::Point) return around(data.vec3Min, data.vec3Min);
  return RandomBetween(random, data.vec3Min, data.vec3Max);
}

Color DrawColor(const RandomizerData& data, Color start, bool isMinSide, Random& random) {
  const float t = random.Between(0.0f, 1.0f);
  if (data.type == RandomizerType::FullRange) return LerpHue(data.colorMin, data.colorMax, t);
  const Color center = IsSingle(data) || isMinSide ? data.colorMin : data.colorMax;
  // The reach is the mean of two colours times the variation: channels of 0.4 and 0.8 with a
  // variation of 0.5 give 0.3 to either side.
  const Color reach = (data.colorMin + (IsSingle(data) ? start : data.colorMax)) * (data.colorVariation / 2);
  return LerpHue(center - reach, center + reach, t);
}

/// There must be a candidate.
template <class T>
const T& Choose(const std::vector<T>& candidates, const RandomizerData& data, bool isMinSide, Random& random) {
  if (data.type == RandomizerType::FullRange) return random.Pick(candidates);
  // The modulo falls back to the first candidate when there is only one.
  return candidates[IsSingle(data) || isMinSide ? 0 : 1 % candidates.size()];
}

void SetParameter(Animator& animator, const RandomizerParameter& parameter, bool isRange, Random& random) {
  const float other = isRange ? parameter.maxValue : parameter.value;
  const float low = std::min(parameter.value, other), high = std::max(parameter.value, other);
  switch (parameter.kind) {
    case RandomizerParameter::Kind::Trigger:
      return animator.SetTrigger(parameter.name);
    case RandomizerParameter::Kind::Bool:
      return animator.SetBool(parameter.name, parameter.isOn);
    case RandomizerParameter::Kind::Float:
      return animator.SetFloat(parameter.name, random.Between(low, high));
    case RandomizerParameter::Kind::Int:
      // The draw runs to one past the top so that the top is as likely as the rest: for 2 to 4 it
      // draws from 2 to 5 and rounds down. The minimum catches a draw of exactly 5.
      return animator.SetFloat(parameter.name, std::min(std::floor(random.Between(low, high + 1)), high));
  }
}

/// Plays a state or sets a parameter. Returns the run's duration, unless it is to be drawn.
std::optional<float> Animate(const RandomizerTarget& target, const RandomizerData& data, bool isMinSide,
                             Random& random) {
  auto* animator = target.object->GetComponent<Animator>();
  if (!animator) {
    QvLog::Log("No Animator!");
    return std::nullopt;
  }
  const bool isRange = data.randomness == Randomness::ParameterRange;
  if (isRange || data.randomness == Randomness::ParameterPoint) {
    if (!target.parameters.empty()) {
      SetParameter(*animator, Choose(target.parameters, data, isMinSide, random), isRange, random);
    }
    // Setting a parameter takes no time: a duration of 0 ends the run in the frame in which it
    // starts.
    return 0;
  }
  if (target.animations.empty()) return std::nullopt;
  animator->Play(Choose(target.animations, data, isMinSide, random));
  return data.useClipDuration ? std::optional(animator->StateLength()) : std::nullopt;
}

}  // namespace

Randomizer::Value Randomizer::ValueOf(const GameObject& object, Modifier modifier) {
  Value value;
  if (modifier == kPosition) value.vector = object.LocalPosition();
  if (modifier == kRotation) value.vector = object.LocalRotation();
  if (modifier == kScale) value.vector = object.LocalScale();
  const auto* sprite = modifier == kColor ? object.GetComponent<SpriteRenderer>() : nullptr;
  if (sprite) value.color = sprite->GetColor();
  return value;
}

void Randomizer::SetValue(GameObject& object, Modifier modifier, const Value& value) {
  if (modifier == kPosition) object.SetLocalPosition(value.vector);
  if (modifier == kRotation) object.SetLocalRotation(value.vector);
  if (modifier == kScale) object.SetLocalScale(value.vector);
  auto* sprite = modifier == kColor ? object.GetComponent<SpriteRenderer>() : nullptr;
  if (sprite) sprite->SetColor(value.color);
}

Randomizer::Tracked Randomizer::Record(const Ref<GameObject>& object) const {
  Tracked tracked{object, {}};
  if (!object) return tracked;
  for (Modifier modifier : kModifiers) {
    tracked.tracks[modifier].original = ValueOf(*object, modifier);
    tracked.tracks[modifier].wait = settings_[modifier].startDelay;
  }
  return tracked;
}

void Randomizer::Restore(const Tracked& tracked) {
  for (Modifier modifier : kModifiers) {
    const Track& track = tracked.tracks[modifier];
    // A property that wasn't in use is left alone, since others may have changed it.
    if (tracked.object && track.wasUsed) SetValue(*tracked.object, modifier, track.original);
  }
}

void Randomizer::OnDisabled() {
  for (const Tracked& tracked : tracked_) Restore(tracked);
  // With the records gone, the next enabling starts afresh: start delays count again and single
  // runs happen once more.
  tracked_.clear();
}

void Randomizer::OnUpdate() {
  for (; tracked_.size() > targets_.size(); tracked_.pop_back()) Restore(tracked_.back());
  tracked_.resize(targets_.size());
  // Both sizes are read anew each time, because `Advance` can lead to `OnDisabled`, which empties
  // `tracked_`.
  for (size_t i = 0; i < std::min(tracked_.size(), targets_.size()); ++i) {
    if (tracked_[i].object.Get() != targets_[i].object.Get()) {
      Restore(tracked_[i]);
      tracked_[i] = Record(targets_[i].object);
    }
    if (!targets_[i].object) continue;
    for (Modifier modifier : kModifiers) {
      // A copy, because entering an animator's state may disable this component.
      Track track = tracked_[i].tracks[modifier];
      Advance(targets_[i], modifier, track);
      if (i < tracked_.size()) tracked_[i].tracks[modifier] = track;
    }
  }
}

void Randomizer::Advance(const RandomizerTarget& target, Modifier modifier, Track& track) {
  const RandomizerData& data = settings_[modifier];
  GameObject& object = *target.object;
  if (data.use != track.wasUsed) {
    track.wasUsed = data.use;
    if (data.use) {
      track.original = ValueOf(object, modifier);  // including what others have changed while it was off
    } else {
      SetValue(object, modifier, track.original);
      // A finished single run stays done, so switching the property off and on doesn't repeat it.
      if (track.phase == Track::Phase::Running) track.phase = Track::Phase::Waiting;
      track.elapsed = 0;
      // The object is back at its original rotation, so the next run must not continue from the
      // old end.
      track.lastRotation.reset();
    }
  }
  if (!data.use || track.phase == Track::Phase::Done) return;

  track.elapsed += GetScene().Clock().DeltaTime();
  if (track.phase == Track::Phase::Waiting) {
    if (track.elapsed < track.wait) return;
    StartRun(target, modifier, track);
  }
  // A duration of 0 counts as ended at once, which also avoids dividing by it.
  const bool hasEnded = track.elapsed >= track.duration;
  float t = hasEnded ? 1 : Evaluate(data.easeType, track.elapsed / track.duration);
  // Only a rotation is held between its ends; the other properties follow a curve that leaves 0 to
  // 1.
  if (modifier == kRotation) t = std::clamp(t, 0.0f, 1.0f);
  SetValue(object, modifier,
           {Lerp(track.start.vector, track.end.vector, t),
            modifier == kColor ? LerpHue(track.start.color, track.end.color, t) : Color()});
  if (!hasEnded) return;

  track.phase = data.type == RandomizerType::Single ? Track::Phase::Done : Track::Phase::Waiting;
  track.elapsed = 0;
  // Without delays between runs the start delay goes on spacing them.
  if (data.minDelayBetween > 0 || data.maxDelayBetween > 0) {
    track.wait = GetScene().System<Random>().Between(data.minDelayBetween, data.maxDelayBetween);
  }
}

void Randomizer::StartRun(const RandomizerTarget& target, Modifier modifier, Track& track) {
  const RandomizerData& data = settings_[modifier];
  Random& random = GetScene().System<Random>();
  const bool isMinSide = track.isMinSideNext;
  // The flag starts out true, so the first ping-pong run goes to the minimum.
  if (data.type == RandomizerType::PingPong) track.isMinSideNext = !isMinSide;
  track.phase = Track::Phase::Running;
  track.elapsed = 0;
  track.duration = random.Between(data.minDuration, data.maxDuration);

  const bool repeats = data.type == RandomizerType::SingleRepeater;
  track.start = repeats ? track.original : ValueOf(*target.object, modifier);
  if (modifier == kAnimator) {
    track.duration = Animate(target, data, isMinSide, random).value_or(track.duration);
  } else if (modifier == kColor) {
    track.end.color = DrawColor(data, track.start.color, isMinSide, random);
  } else {
    // Measured from the original and not from the current value, so that runs don't drift away:
    // around 100, offsets of -5 to 5 end between 95 and 105 every time.
    track.end.vector = track.original.vector + DrawOffset(data, isMinSide, random);
  }
  if (modifier == kRotation && !repeats) {
    // A run starts at the unwrapped end of the one before. After an end at 400 the object may read
    // 40: going on to 380 from 400 turns back by 20, but from 40 it would turn by 340.
    track.start.vector = std::exchange(track.lastRotation, track.end.vector).value_or(track.start.vector);
  }
}

void Describe(Fields& f, RandomizerData& data) {
  f("Use", data.use)("Type", data.type)("Randomness", data.randomness)("EaseType", data.easeType);
  f("StartDelay", data.startDelay)("MinDuration", data.minDuration)("MaxDuration", data.maxDuration);
  f("MinDelayBetween", data.minDelayBetween)("MaxDelayBetween", data.maxDelayBetween);
  f("Vec3Min", data.vec3Min)("Vec3Max", data.vec3Max)("Vec3Variation", data.vec3Variation);
  f("ColorMin", data.colorMin)("ColorMax", data.colorMax)("ColorVariation", data.colorVariation);
  f("UseClipDuration", data.useClipDuration);
}

void Describe(Fields& f, RandomizerParameter& parameter) {
  f("Name", parameter.name)("Kind", parameter.kind)("On", parameter.isOn);
  f("Value", parameter.value)("MaxValue", parameter.maxValue);
}

void Describe(Fields& f, RandomizerTarget& target) {
  f("Object", target.object)("Animations", target.animations)("Parameters", target.parameters);
}

void Describe(Fields& f, Randomizer& randomizer) {
  // The names are bound by position, so they must follow the order of `Modifier`.
  auto& [position, rotation, scale, color, animator] = randomizer.settings_;
  f("Targets", randomizer.targets_);
  f("Position", position)("Rotation", rotation)("Scale", scale)("Color", color)("Animator", animator);
}

}  // namespace velkor::ui
