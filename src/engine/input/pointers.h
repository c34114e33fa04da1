#pragma once

#include "base/async/subscription.h"
#include "engine/forward.h"
#include "engine/scene/game_object.h"

#include <vector>

namespace velkor {

/// A finger or the mouse, as those see it whom it touches.
struct Pointer {
  int finger = 0;
  Vector2 position;         // on the screen, in pixels
  Vector3 start;            // the point of the collider that it first touched
  Vector3 world;            // the point below it now, as far from the camera as the start
  bool isCanceled = false;  // only in the last call: the finger was lost, or the object hidden
};

/// Components implement these two. A finger belongs to the collider that it hits first; the calls go to the nearest
/// enabled component at or above that collider's object.

class PressTarget {
 public:
  /// How far a finger may move, in units, before its press is a swipe and no longer a click.
  static constexpr float kSwipeDistance = 60;

  virtual ~PressTarget() = default;
  virtual void OnPress(const Pointer&) {}
  /// After each press, before the click; also when the press has become a drag of something else.
  virtual void OnRelease(const Pointer&) {}
  /// The finger was lifted where it had pressed.
  virtual void OnClick(const Pointer&) {}
};

class DragTarget {
 public:
  /// How far a finger moves before it drags, in units.
  static constexpr float kThreshold = 10;

  virtual ~DragTarget() = default;
  virtual void OnBeginDrag(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  /// After each begin.
  virtual void OnEndDrag(const Pointer&) {}
};

/// Tells components what fingers do to them. Works by itself in every scene with colliders.
class Pointers {
 public:
  explicit Pointers(Scene& scene);
  /// What a finger would touch there; null for nothing.
  GameObject* ObjectAt(Vector2 screenPoint) const { return FindHit(screenPoint).object; }

 private:
  struct Hit {
    Camera* camera = nullptr;
    GameObject* object = nullptr;
    Vector3 point;
  };
  struct Tracked {
    Pointer pointer;
    Ref<Camera> camera;
    float depth;  // of the start, seen from the camera
    Ref<PressTarget> pressed;
    Ref<DragTarget> draggable;
    bool isDragging = false;
  };

  Hit FindHit(Vector2 position) const;
  void Update();
  void Begin(const Touch& touch);
  /// False when there is nothing more to tell.
  bool Follow(Tracked& tracked);
  void EndPress(Tracked& tracked, bool isCanceled);
  void EndDrag(Tracked& tracked, bool isCanceled);

  Scene& scene_;
  Input& input_;
  InputGate& gate_;
  std::vector<Tracked> tracked_;
  Subscription frames_;
};

}  // namespace velkor
