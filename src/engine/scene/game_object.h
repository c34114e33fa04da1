#pragma once

#include "engine/forward.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/scene/render_layer.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

namespace detail {
class SceneHooks;
/// Only while a tree is copied: the copy of one of its objects.
GameObject* CopyOf(const GameObject& original);
GameObject* FindIn(std::span<GameObject* const> objects, std::string_view path, bool onlyActive);
GameObject* FindDeepIn(std::span<GameObject* const> objects, std::string_view name, bool onlyActive);
}  // namespace detail

/// A node of the scene: a name, a place, ordered children, components. Made by `Scene`, which owns it.
class GameObject final : public Entity {
 public:
  ~GameObject() override;

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag);
  RenderLayer Layer() const { return layer_; }
  void SetLayer(RenderLayer layer) { layer_ = layer; }
  void SetLayerRecursively(RenderLayer layer);
  /// Objects are numbered as they are made.
  uint32_t CreationNumber() const { return creationNumber_; }

  Scene& GetScene() const { return *scene_; }
  /// What components of this object are injected with; null when it was made without.
  Services* GetServices() const { return services_; }

  GameObject* Parent() const { return parent_; }
  std::span<GameObject* const> Children() const { return children_; }
  /// Keeps the place in the world, or the place within the parent. Null makes it a root.
  void SetParent(GameObject* parent, bool keepWorldPlace = true);
  int SiblingIndex() const;
  /// Indices outside the range mean the first or the last place.
  void SetSiblingIndex(int index);
  bool IsBelow(const GameObject& other) const;

  /// By slash path below this object, inactive ones too: "Body/Title". Null when there is none.
  GameObject* Find(std::string_view path) const;
  /// Like `Find`, but throws a `std::runtime_error` that names the path.
  GameObject& Require(std::string_view path) const;
  /// The component of the object at that path, or of this one. Throws when the object or the component is missing.
  template <class T>
  T& Require(std::string_view path = {}) const {
    const GameObject& object = path.empty() ? *this : Require(path);
    T* component = object.GetComponent<T>();
    if (!component) object.ThrowMissingComponent(KeyOf<T>());
    return *component;
  }
  /// The first of that name below this object, depth first.
  GameObject* FindDeep(std::string_view name) const;
  /// From the scene's root, or from an object above: "Root/Body/Title".
  std::string Path(const GameObject* above = nullptr) const;
  /// In the order of the tree: parents before children, first siblings first.
  bool ComesAfter(const GameObject& other) const;

  bool IsActive() const { return active_; }                        // its own flag
  bool IsActiveInHierarchy() const { return activeInHierarchy_; }  // and every parent's
  void SetActive(bool active);

  // Place. Rotation is in degrees, applied about z, x, y, and read back from 0 to 360.
  Vector3 LocalPosition() const { return position_; }
  void SetLocalPosition(Vector3 position);
  Vector3 Position() const { return ToWorld().Translation(); }
  void SetPosition(Vector3 position);
  Vector3 LocalRotation() const { return rotation_.ToEuler(); }
  void SetLocalRotation(Vector3 degrees) { SetLocalTurn(Quaternion::FromEuler(degrees)); }
  Vector3 Rotation() const { return Turn().ToEuler(); }
  void SetRotation(Vector3 degrees) { SetTurn(Quaternion::FromEuler(degrees)); }
  Vector3 LocalScale() const { return scale_; }
  void SetLocalScale(Vector3 scale);
  /// Exact as long as no turned object is in an unevenly scaled one.
  Vector3 WorldScale() const;
  // The same rotations as quaternions.
  Quaternion LocalTurn() const { return rotation_; }
  void SetLocalTurn(Quaternion rotation);
  Quaternion Turn() const;
  void SetTurn(Quaternion rotation);
  /// From this object's space to the world's.
  const Matrix& ToWorld() const {
    if (isPlaceStale_) UpdateToWorld();
    return toWorld_;
  }
  /// The inverse. Directions that are scaled to nothing count as scaled by 1.
  Matrix FromWorld() const;

  /// A component of that type, or one that implements that interface; null when there is none.
  template <class T>
  T* GetComponent() const {
    for (const auto& component : components_) {
      if (T* found = ComponentAs<T>(*component)) return found;
    }
    return nullptr;
  }
  /// Of this object and of all below it, parents first.
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
    std::vector<T*> all;
    VisitComponents<T>(includeInactive, [&all](T& component) { return all.push_back(&component), false; });
    return all;
  }
  template <class T>
  T* GetComponentInChildren(bool includeInactive = false) const {
    T* first = nullptr;
    VisitComponents<T>(includeInactive, [&first](T& component) { return first = &component, true; });
    return first;
  }
  /// Of this object or of the nearest one above it.
  template <class T>
  T* GetComponentInParent() const {
    for (const GameObject* object = this; object; object = object->parent_) {
      if (T* found = object->GetComponent<T>()) return found;
    }
    return nullptr;
  }
  std::span<const std::unique_ptr<Component>> Components() const { return components_; }

  /// Injects it with the services this object was made with, then runs its hooks if the object is active.
  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(kComponentType<T>));
  }
  Component& AddComponent(const ComponentType& type);
  template <class T>
  T& GetOrAddComponent() {
    T* present = GetComponent<T>();
    return present ? *present : AddComponent<T>();
  }

  /// Calls the method that components of this object list under that name, of each that has one; false when none has.
  /// What they throw is logged.
  bool Send(std::string_view message, const Json& argument);
  bool Send(std::string_view message);
  bool Takes(std::string_view message) const;

  /// Hooks run at once and lookups no longer find it from now on; its memory lasts to the end of the frame.
  void Destroy();
  /// After so many seconds of game time, before that frame is drawn; with 0, before this one is.
  void DestroyAfter(double seconds);

 private:
  [[noreturn]] void ThrowMissingComponent(TypeKey type) const;
  friend class Scene;
  friend class Component;
  friend class detail::ObjectCopier;
  friend class detail::SceneHooks;
  friend class TemplateReader;
  friend GameObject* detail::CopyOf(const GameObject& original);
  GameObject(Scene& scene, std::string name, Services* services);

  /// Visits until `visit` answers true.
  template <class T, class Visit>
  bool VisitComponents(bool includeInactive, Visit visit) const {
    if (!includeInactive && !activeInHierarchy_) return false;
    for (const auto& component : components_) {
      T* found = ComponentAs<T>(*component);
      if (found && visit(*found)) return true;
    }
    for (const GameObject* child : children_) {
      if (child->VisitComponents<T>(includeInactive, visit)) return true;
    }
    return false;
  }

  std::vector<GameObject*>& Siblings() const;
  void Attach(GameObject* parent);
  void Detach();
  /// Brings the subtree's activity in line with its flags, and runs the hooks that follow from that.
  void ApplyActivity();
  void SetActiveInHierarchy(bool active, detail::SceneHooks& hooks);
  /// Throws when this object has been destroyed.
  void CheckCanTake(std::string_view what) const;
  Component& MakeComponent(const ComponentType& type);
  void Inject(Component& component);
  void PrepareEnd(detail::SceneHooks& hooks);
  void Die();
  void ListForParentChanged(detail::SceneHooks& hooks) const;
  void TakePlaceWithin(const GameObject* parent);
  void MarkPlaceStale();
  void UpdateToWorld() const;

  Scene* scene_;
  GameObject* parent_ = nullptr;
  std::vector<GameObject*> children_;
  std::vector<std::unique_ptr<Component>> components_;
  Services* services_;
  mutable GameObject* copy_ = nullptr;  // while it is being copied

  mutable Matrix toWorld_;
  Vector3 position_, scale_{1, 1, 1};
  Quaternion rotation_;

  uint32_t creationNumber_;
  uint32_t ownerIndex_ = 0;           // in the scene's list
  mutable bool isPlaceStale_ = true;  // then it is for all below, too
  bool active_ = true;
  bool activeInHierarchy_ = false;
  bool isEnding_ = false;
  RenderLayer layer_ = RenderLayer::Default;
  std::string name_, tag_;
};

template <class T>
T* Component::GetComponent() const {
  return object_->GetComponent<T>();
}

}  // namespace velkor
