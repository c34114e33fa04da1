/*
 * Writes keyed values onto a tree of objects. `BoundClip` resolves the tracks of a shared
 * `AnimationClip` once, to an object and perhaps a component; `Apply` then reads the curves and
 * writes through `AnimatedField`, which converts between four plain floats and the real type.
 * Number fields can be blended with what `Remember` stored beforehand, while fields with steps
 * take a key's value whole through `SetStep`. `SendEvents` needs no binding and takes times that
 * run on over the loops, whereas `Apply` expects a place within the clip, as `PlaceAt` works it
 * out.
 */
#include "engine/animation/animation_clip.h"

#include "base/log/log.h"
#include "engine/templates/fields.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

namespace velkor {
namespace {

using Kind = AnimatedField::Kind;

template <class T>
T& As(void* place) {
  return *static_cast<T*>(place);
}
Vector3 ToVector(const AnimatedNumbers& numbers) { return {numbers.at[0], numbers.at[1], numbers.at[2]}; }
AnimatedNumbers ToNumbers(Vector3 vector) { return {{vector.x, vector.y, vector.z}}; }

/// The object that a track changes, and its component of exactly the track's type.
std::pair<GameObject*, Component*> FindTarget(const AnimationClip::Track& track, GameObject& animated) {
  GameObject* object = track.object.empty() ? &animated : animated.Find(track.object);
  if (!object) return {};
  for (const auto& component : object->Components()) {
    if (&component->Type() == track.field.component) return {object, component.get()};
  }
  // Also the result for a track without a component type, since no component's type has a null
  // address. Callers tell the two cases apart by `track.field.component`.
  return {object, nullptr};
}

}  // namespace

AnimatedNumbers AnimatedField::Get(const GameObject& object) const {
  switch (kind) {
    case Kind::Rotation:
      return ToNumbers(object.LocalRotation());
    case Kind::Scale:
      return ToNumbers(object.LocalScale());
    default:
      return ToNumbers(object.LocalPosition());
  }
}

void AnimatedField::Set(GameObject& object, const AnimatedNumbers& numbers) const {
  const Vector3 vector = ToVector(numbers);
  switch (kind) {
    case Kind::Rotation:
      return object.SetLocalRotation(vector);
    case Kind::Scale:
      return object.SetLocalScale(vector);
    case Kind::PositionXY:
      // The depth is read at the moment of writing, so a change of z made elsewhere during the
      // animation survives.
      return object.SetLocalPosition({vector.XY(), object.LocalPosition().z});
    default:
      return object.SetLocalPosition(vector);
  }
}

AnimatedNumbers AnimatedField::Get(void* field) const {
  switch (kind) {
    case Kind::Float:
      return {{As<float>(field)}};
    case Kind::Int:
      return {{static_cast<float>(As<int>(field))}};
    case Kind::Vector2:
      return ToNumbers(As<Vector2>(field));
    case Kind::OptionalVector2:
      // An empty optional counts as (0, 0), so a blend from it begins there.
      return ToNumbers(As<std::optional<Vector2>>(field).value_or(Vector2()));
    case Kind::Vector3:
      return ToNumbers(As<Vector3>(field));
    case Kind::Color: {
      const auto& color = As<Color>(field);
      return {{color.r, color.g, color.b, color.a}};
    }
    // `Remember` gets here for component fields with steps. The zeros do no harm, because `Apply`
    // sends such fields to `SetStep` and never looks at what was remembered.
    default:
      return {};
  }
}

void AnimatedField::Set(void* field, const AnimatedNumbers& numbers) const {
  const Vector3 vector = ToVector(numbers);
  switch (kind) {
    case Kind::Float:
      As<float>(field) = vector.x;
      break;
    case Kind::Int:
      // Rounds to the nearest, halves away from zero: halfway between 1 and 4 is 2.5 and gives 3,
      // where a plain cast would give 2.
      As<int>(field) = static_cast<int>(std::lround(vector.x));
      break;
    case Kind::Vector2:
      As<Vector2>(field) = vector.XY();
      break;
    case Kind::OptionalVector2:
      As<std::optional<Vector2>>(field) = vector.XY();
      break;
    case Kind::Vector3:
      As<Vector3>(field) = vector;
      break;
    case Kind::Color:
      // The alpha is the fourth number, which `vector` doesn't hold.
      As<Color>(field) = {vector.x, vector.y, vector.z, numbers.at[3]};
      break;
    default:
      break;
  }
}

BoundClip::BoundClip(Shared<AnimationClip> clip, GameObject& animated) : clip_(std::move(clip)) {
  targets_.reserve(clip_->tracks.size());
  for (const AnimationClip::Track& track : clip_->tracks) {
    const auto [object, component] = FindTarget(track, animated);
    // The target points into the clip's own list of tracks. `clip_` keeps that list alive, and it
    // must not be changed while the clip is bound.
    if (object && (component || !track.field.component)) targets_.push_back({&track, *object, component, {}});
  }
  if (targets_.size() == clip_->tracks.size()) return;
  for (const std::string& missing : FindMissing(*clip_, animated)) {
    Logger::Get("ENGINE").Warn("Animation \"{}\" of {} finds no {}", clip_->name, animated.Path(), missing);
  }
}

std::vector<std::string> FindMissing(const AnimationClip& clip, GameObject& animated) {
  std::vector<std::string> missing;
  for (const AnimationClip::Track& track : clip.tracks) {
    const auto [object, component] = FindTarget(track, animated);
    if (object && (component || !track.field.component)) continue;
    // The component type can't be null here: with an object found and no type wanted, the loop has
    // already gone on.
    missing.push_back(fmt::format("{} \"{}\"", object ? track.field.component->key->name : "object", track.object));
  }
  return missing;
}

void* BoundClip::Target::Field() const { return reinterpret_cast<char*>(component.Get()) + track->field.offset; }

AnimatedNumbers BoundClip::Target::Get() const {
  return component ? track->field.Get(Field()) : track->field.Get(*object);
}

void BoundClip::Target::Set(const AnimatedNumbers& numbers) const {
  component ? track->field.Set(Field(), numbers) : track->field.Set(*object, numbers);
}

void BoundClip::Remember() {
  for (Target& target : targets_) {
    if (!target.IsGone()) target.remembered = target.Get();
  }
}

void BoundClip::Apply(float time, float weight) {
  for (Target& target : targets_) {
    // Asked for each target in turn, since a hook run by an earlier one may have destroyed this
    // one's object.
    if (target.IsGone()) continue;
    const AnimationClip::Track& track = *target.track;
    if (track.field.HasSteps()) {
      // Ignores `weight`: during a blend, a step shows at once.
      target.SetStep(track.curve.Reached(time));
      continue;
    }
    AnimatedNumbers numbers = track.curve.At(time);
    if (weight < 1) {
      // Always blends from the remembered values, not from the present ones, so the result depends
      // only on `time` and `weight`, not on how often this is called.
      AnimatedNumbers from = target.remembered;
      if (track.field.kind == Kind::Rotation) {  // the shorter way round
        // `remainder` gives a difference between -180 and 180. From 350 to 10 the difference of
        // -340 becomes 20, so `from` becomes -10, and half the weight gives 0 instead of 180.
        for (size_t i = 0; i < 3; ++i) from.at[i] = numbers.at[i] - std::remainder(numbers.at[i] - from.at[i], 360.0f);
      }
      numbers = Lerp(from, numbers, weight);
    }
    target.Set(numbers);
  }
}

void BoundClip::Target::SetStep(const Curve<AnimatedNumbers>::Key& key) const {
  const bool isOn = key.value.at[0] != 0;
  switch (track->field.kind) {
    case Kind::Active:
      return object->SetActive(isOn);
    case Kind::Enabled:
      return component->SetEnabled(isOn);
    default:
      break;
  }
  FieldContext context;
  // `key` has to be the element in this track's own curve, not a copy: its position in `keys` is
  // the index into `values`.
  const Component& from = *track->values[static_cast<size_t>(&key - track->curve.keys.data())];
  track->field.type->Copy(context, reinterpret_cast<const char*>(&from) + track->field.offset, Field());
}

// Times below 0 give 0, and a clip without length stays at 0. With a length of 2, the time 5 gives
// 1 if it loops and 2 if it doesn't; exactly 2 is already the start of the next loop.
float AnimationClip::PlaceAt(double time) const {
  if (time < length || length <= 0) return static_cast<float>(std::clamp<double>(time, 0, length));
  return isLooping ? static_cast<float>(std::fmod(time, length)) : length;
}

// Takes the clip by value, so that it outlives a receiver that drops the controller which owned
// it.
void SendEvents(Shared<AnimationClip> clip, GameObject& animated, double from, double to,
                const std::function<bool()>& goesOn) {
  if (clip->events.empty()) return;
  const bool repeats = clip->isLooping && clip->length > 0;
  // The start of the loop that contains `from`. With a length of 2 and an event at 0.5, going from
  // 3 to 6.6 starts at 2: 2.5 is skipped as already past, then 4.5 and 6.5 are sent.
  double begin = repeats && from > 0 ? std::floor(from / clip->length) * clip->length : 0;
  int loopsLeft = 100;  // in one frame; a clip can be too short for its length to add up
  do {
    for (const AnimationClip::Event& event : clip->events) {
      const double time = begin + event.time;
      // Leaving out `from` but including `to` lets calls follow one another without sending an
      // event twice. When time runs backwards, nothing matches.
      if (time <= from || time > to) continue;
      if (!animated.Send(event.message, event.argument)) {
        Logger::Get("ENGINE").Warn("Nobody on {} takes the event \"{}\" of animation \"{}\"", animated.Path(),
                                   event.message, clip->name);
      }
      // Asked after each event, because its receiver may have changed the state or switched the
      // animation off; the remaining events are then dropped.
      if (!goesOn()) return;
    }
    begin += clip->length;
  } while (repeats && begin <= to && --loopsLeft > 0);
}

}  // namespace velkor
