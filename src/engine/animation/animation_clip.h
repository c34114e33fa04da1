#pragma once

#include "base/json/json.h"
#include "base/ref_counted.h"
#include "engine/animation/curve.h"
#include "engine/forward.h"
#include "engine/scene/component.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace velkor {

/// Up to four numbers: a scale, a place, a colour.
struct AnimatedNumbers {
  std::array<float, 4> at{};
  friend AnimatedNumbers operator+(AnimatedNumbers a, const AnimatedNumbers& b) {
    for (size_t i = 0; i < 4; ++i) a.at[i] += b.at[i];
    return a;
  }
  friend AnimatedNumbers operator-(AnimatedNumbers a, const AnimatedNumbers& b) {
    for (size_t i = 0; i < 4; ++i) a.at[i] -= b.at[i];
    return a;
  }
  friend AnimatedNumbers operator*(AnimatedNumbers a, float b) {
    for (float& number : a.at) number *= b;
    return a;
  }
};

/// What a track changes: the place or activity of an object, or a field that its component lists. Fields of numbers
/// change smoothly, all others step by step.
struct AnimatedField {
  enum class Kind : uint8_t {
    Position,
    PositionXY,  // leaves the depth alone
    Rotation,
    Scale,
    Active,
    Enabled,
    Float,
    Int,
    Vector2,
    OptionalVector2,
    Vector3,
    Color,
    Other
  };
  Kind kind = Kind::Position;
  const ComponentType* component = nullptr;
  ptrdiff_t offset = 0;  // of the field within the component
  const FieldType* type = nullptr;

  bool HasSteps() const { return kind == Kind::Active || kind == Kind::Enabled || kind == Kind::Other; }
  // Of an object's place, or of the field of a component at `field`; without steps.
  AnimatedNumbers Get(const GameObject& object) const;
  AnimatedNumbers Get(void* field) const;
  void Set(GameObject& object, const AnimatedNumbers& numbers) const;
  void Set(void* field, const AnimatedNumbers& numbers) const;
};

/// Changes the fields of a tree of objects over time.
struct AnimationClip final : RefCounted {
  struct Track {
    std::string object;  // by path; empty is the one that is animated
    AnimatedField field;
    Curve<AnimatedNumbers> curve;
    /// For fields of kind `Other`: by key, a spare component whose field has the value.
    std::vector<std::unique_ptr<Component>> values;
  };
  /// Sent to the animated object.
  struct Event {
    float time = 0;
    std::string message;
    Json argument;
  };

  std::string name;
  float length = 0;
  bool isLooping = false;
  std::vector<Track> tracks;
  std::vector<Event> events;

  /// Where it is when it has been playing for so long.
  float PlaceAt(double time) const;
};

/// What the clip would change at or below an object and that isn't there: "velkor::Text \"Title\"".
std::vector<std::string> FindMissing(const AnimationClip& clip, GameObject& animated);

/// Sends the events of a clip that come after `from` and up to `to`, both times since it began, while `goesOn` answers
/// true.
void SendEvents(Shared<AnimationClip> clip, GameObject& animated, double from, double to,
                const std::function<bool()>& goesOn);

/// A clip with the objects that it changes. Those that are missing or have gone are left out.
class BoundClip final : public RefCounted {
 public:
  BoundClip(Shared<AnimationClip> clip, GameObject& animated);

  /// Keeps the present values, so that the clip can take over from them bit by bit.
  void Remember();
  /// May run hooks, so keep it meanwhile. `weight`: from 0, what was remembered, to 1, the clip.
  void Apply(float time, float weight = 1);

 private:
  struct Target {
    const AnimationClip::Track* track;
    Ref<GameObject> object;
    Ref<Component> component;
    AnimatedNumbers remembered;

    bool IsGone() const { return !object || component.IsGone(); }
    void* Field() const;
    AnimatedNumbers Get() const;
    void Set(const AnimatedNumbers& numbers) const;
    void SetStep(const Curve<AnimatedNumbers>::Key& key) const;
  };
  Shared<AnimationClip> clip_;
  std::vector<Target> targets_;
};

}  // namespace velkor
