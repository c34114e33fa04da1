#pragma once

#include "engine/scene/frame_loop.h"
#include "engine/scene/game_object.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace velkor {

/// Owns a tree of scene objects and drives their hooks.
///
/// Drawing, colliders, animators and so on keep per-scene state in systems: any class with a constructor that takes a
/// `Scene&` (or nothing). `System<T>()` makes it on first use. Their components enter lists there (see `ActiveList`)
/// in `OnEnabled` and leave in `OnDisabled`, so nobody searches the tree and hidden objects cost nothing.
class Scene {
 public:
  explicit Scene(FrameLoop& frames);
  Scene(const Scene&) = delete;
  Scene& operator=(const Scene&) = delete;
  /// Destroys all objects, hooks included, and what they left to the end of the frame. Not from inside a frame.
  ~Scene();

  /// An empty object. Components that it gets are injected with `services`, by default those of its parent.
  GameObject& Create(std::string name, GameObject* parent = nullptr, Services* services = nullptr);

  /// A copy of a template or of a live object, with its own references among its objects and components. Its hooks
  /// run in here, after injection; those of an inactive original wait until the copy is activated. `services` are by
  /// default those of the parent, or else the original's.
  GameObject& Instantiate(const GameObject& original, GameObject* parent = nullptr, Services* services = nullptr);
  /// The same, but no hook runs before you activate it.
  GameObject& InstantiateInactive(const GameObject& original, GameObject* parent = nullptr,
                                  Services* services = nullptr);

  std::span<GameObject* const> Roots() const { return roots_; }
  /// By slash path from the roots; active ones only.
  GameObject* Find(std::string_view path) const;
  /// The first active one of that name, depth first.
  GameObject* FindDeep(std::string_view name) const;
  GameObject* FindWithTag(std::string_view tag) const;

  template <class T>
  T& System() {
    for (const auto& [key, system] : systems_) {
      if (key == KeyOf<T>()) return *static_cast<T*>(system.get());
    }
    T* system;
    if constexpr (std::is_constructible_v<T, Scene&>) {
      system = new T(*this);
    } else {
      system = new T();
    }
    systems_.emplace_back(KeyOf<T>(), AnySystem(system, [](void* p) { delete static_cast<T*>(p); }));
    return *system;
  }

  /// Changes when objects enter or leave the tree, get another place in it, or get components.
  uint32_t TreeVersion() const { return treeVersion_; }

  /// Frees what has been destroyed, as each frame does at its end. Not from inside a frame.
  void Free();

  FrameLoop& Frames() const { return frames_; }
  const FrameClock& Clock() const { return frames_.Clock(); }

 private:
  friend class GameObject;
  friend class Component;
  friend class detail::ObjectCopier;
  friend class detail::SceneHooks;
  friend class TemplateReader;

  struct TimedEnd {
    double time;
    Ref<GameObject> object;
  };
  using AnySystem = std::unique_ptr<void, void (*)(void*)>;

  /// Without a place in the tree yet. No hook runs before `GameObject::ApplyActivity`.
  GameObject& MakeObject(std::string name, Services* services);
  void RunFirstFrames();
  void RunUpdates();
  void RunLateUpdates();
  void RunTimedEnds();

  FrameLoop& frames_;
  CoroutineRunner tasks_;
  std::vector<std::pair<TypeKey, AnySystem>> systems_;
  std::vector<std::unique_ptr<GameObject>> objects_;  // in no order
  std::vector<GameObject*> roots_, tagged_;
  ActiveList<Component> firstFrames_, updates_, lateUpdates_;
  std::vector<Component*> hooksToRun_;  // a stack: hooks may change the activity of other objects
  std::vector<TimedEnd> timedEnds_;
  std::vector<GameObject*> endedObjects_;  // their memory lasts to the end of the frame
  std::vector<std::unique_ptr<Component>> endedComponents_;
  uint32_t lastCreationNumber_ = 0, treeVersion_ = 0;
  Subscriptions steps_;
};

}  // namespace velkor
