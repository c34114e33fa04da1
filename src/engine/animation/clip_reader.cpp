/*
 * Builds an `AnimationClip` from the JSON of a file. `MakeClip` goes through the tracks by object
 * and then by field, finds out what each field is, and has `MakeTrack` read its keys. Fields of an
 * object's place become plain numbers; fields of a component are first read into a component made
 * for the purpose, at the offset that `FindComponentField` has measured. Lengths come last, since
 * they depend on the finished tracks and events. A mistake anywhere is thrown as a `JsonError`, so
 * no half-read clip gets out.
 */
#include "engine/animation/clip_reader.h"

#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/templates/fields.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

using Kind = AnimatedField::Kind;

/// Lets the values of keys be resources.
class ClipContext final : public TemplateContext {
 public:
  explicit ClipContext(Resources& resources) : resources_(resources) {}
  GameObject& FindObject(std::string_view) override { throw JsonError("references can't be animated"); }
  Shared<RefCounted> LoadResource(TypeKey type, std::string_view path) override { return resources_.Load(type, path); }

 private:
  Resources& resources_;
};

// Handed to the `describe` of a component type, which shows it the fields one after another. It
// keeps the address and type of the one whose key matches, upper and lower case being the same,
// and `place` stays null if none does. The key is only a view, so its text must outlive the
// finder.
class FieldFinder final : public FieldVisitor {
 public:
  explicit FieldFinder(std::string_view key) : key_(key) {}
  void* place = nullptr;
  const FieldType* type = nullptr;

 private:
  void OnField(const Field& field) override {
    if (!EqualIgnoringCase(field.key, key_)) return;
    place = field.place;
    type = field.type;
  }
  std::string_view key_;
};

// Tells types apart by the address of their `kFieldType`, of which there is one for each type.
// What isn't listed becomes `Other`, and `MakeTrack` then keeps whole components as its values.
Kind KindOf(const FieldType& type) {
  if (&type == &kFieldType<float>) return Kind::Float;
  if (&type == &kFieldType<int>) return Kind::Int;
  if (&type == &kFieldType<Vector2>) return Kind::Vector2;
  if (&type == &kFieldType<std::optional<Vector2>>) return Kind::OptionalVector2;
  if (&type == &kFieldType<Vector3>) return Kind::Vector3;
  if (&type == &kFieldType<Color>) return Kind::Color;
  return Kind::Other;
}

/// "Position", "Rotation", "Scale", "Active"
AnimatedField FindPlaceField(std::string_view name, const Json& keys) {
  if (name == "Position") {
    // One key with a depth is enough to make the whole track move in depth: [[0, [1, 2]], [1, [3,
    // 4, 5]]] is a `Position`, not a `PositionXY`.
    const bool hasDepth = std::ranges::any_of(keys.Items(), [](const Json& key) { return key[1].Size() > 2; });
    return {hasDepth ? Kind::Position : Kind::PositionXY};
  }
  if (name == "Rotation") return {Kind::Rotation};
  if (name == "Scale") return {Kind::Scale};
  if (name == "Active") return {Kind::Active};
  throw JsonError("objects have no such field");
}

/// "Sprite.Color"
AnimatedField FindComponentField(std::string_view name, const Components& components) {
  // `MakeClip` comes here only with a name that has a dot. "Sprite.Color" has it at 6, which
  // leaves "Sprite" for the component and, once 7 characters are dropped, "Color" for the field.
  const size_t dot = name.find('.');
  const ComponentType* type = components.Find(name.substr(0, dot));
  if (!type) throw JsonError("there is no such component");
  name.remove_prefix(dot + 1);
  // Answered before the described fields are searched, and without a field type, so that
  // `MakeTrack` reads its keys with `ReadPlace`.
  if (name == "Enabled") return {Kind::Enabled, type};
  // Made only to be measured: the offset is the address of the field less that of this example,
  // which is gone on return. `MakeTrack` adds the offset to other components of the type, so a
  // described field must lie within the component itself.
  const std::unique_ptr<Component> example = type->make();
  FieldFinder finder(name);
  if (type->describe) type->describe(finder, *example);
  if (!finder.place) throw JsonError("the component has no such field");
  return {KindOf(*finder.type), type, static_cast<char*>(finder.place) - reinterpret_cast<char*>(example.get()),
          finder.type};
}

// Turns a key of a field without a `FieldType` into three numbers. A switch uses the first, 1 for
// true. A single number scales all directions alike, and as a rotation it turns about z: 45
// becomes (0, 0, 45).
AnimatedNumbers ReadPlace(Kind kind, const Json& json) {
  if (kind == Kind::Active || kind == Kind::Enabled) return {{json.AsBool() ? 1.0f : 0.0f}};
  const float number = json.IsNumber() ? static_cast<float>(json.AsDouble()) : 0;
  if (json.IsNumber() && kind == Kind::Scale) return {{number, number, number}};
  if (json.IsNumber() && kind == Kind::Rotation) return {{0, 0, number}};
  // What the reader of vectors leaves alone keeps these values. A scale therefore begins with a z
  // of 1, as 0 would flatten the object.
  Vector3 vector(0, 0, kind == Kind::Scale ? 1.0f : 0.0f);
  FieldContext context;
  JsonForm<Vector3>::Read(context, json, vector);
  return {{vector.x, vector.y, vector.z}};
}

AnimationClip::Track MakeTrack(std::string_view object, AnimatedField field, const Json& keys, FieldContext& context) {
  // "." is the object that has the animation, written as an empty path.
  AnimationClip::Track track{object == "." ? std::string() : std::string(object), field, {}, {}};
  for (const Json& item : keys.Items()) {
    Curve<AnimatedNumbers>::Key key;
    // Needs the keys read so far, because it refuses one that is earlier than the last. `Curve`
    // searches by time and relies on that order.
    const Json& json = ReadKey(item, track.curve.keys, key);
    if (field.type) {
      // Each key gets a fresh component to read its value into, which is destroyed at the end of
      // the round unless the kind is `Other`. Then it is kept, one for each key, so that
      // `values[i]` belongs to `keys[i]`.
      std::unique_ptr<Component> holder = field.component->make();
      void* place = reinterpret_cast<char*>(holder.get()) + field.offset;
      field.type->Read(context, json, place);
      key.value = field.Get(place);
      if (field.kind == Kind::Other) track.values.push_back(std::move(holder));
    } else {
      key.value = ReadPlace(field.kind, json);
    }
    track.curve.keys.push_back(key);
  }
  // `MakeClip` takes the last key of every track for the length, so a track must have one.
  if (track.curve.keys.empty()) throw JsonError("has no keys");
  return track;
}

}  // namespace

void Describe(Fields& f, AnimationClip::Event& event) {
  f("Time", event.time)("Message", event.message)("Argument", event.argument);
}

void Describe(Fields& f, ClipRow& row) {
  f("Length", row.length)("Loop", row.isLooping)("Tracks", row.tracks)("Events", row.events);
}

Shared<AnimationClip> MakeClip(std::string name, const ClipRow& row, const Components& components,
                               Resources& resources) {
  Shared<AnimationClip> clip(new AnimationClip);
  clip->name = std::move(name);
  clip->isLooping = row.isLooping;
  clip->events = row.events;
  ClipContext context(resources);
  for (const auto& [object, fields] : row.tracks.Members()) {
    for (const auto& [field, keys] : fields.Members()) {
      try {
        const bool isOfComponent = field.find('.') != field.npos;
        clip->tracks.push_back(
            MakeTrack(object, isOfComponent ? FindComponentField(field, components) : FindPlaceField(field, keys), keys,
                      context));
      } catch (const JsonError& error) {
        // Wraps from the inside out, so the place reads from "Tracks" through the object to the
        // field.
        throw error.Within(field).Within(object).Within("Tracks");
      }
    }
  }
  // The last key of a track is its latest. With last keys at 0.3 and 0.5 and an event at 0.8 the
  // clip lasts 0.8 seconds; a `Length` in the file replaces that, even with a shorter time.
  for (const auto& track : clip->tracks) clip->length = std::max(clip->length, track.curve.keys.back().time);
  for (const auto& event : clip->events) clip->length = std::max(clip->length, event.time);
  clip->length = row.length.value_or(clip->length);
  if (clip->length < 0) throw JsonError("expected a length that isn't negative", "Length");
  return clip;
}

}  // namespace velkor
