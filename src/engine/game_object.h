#pragma once

#include "engine/component.h"
#include "engine/math.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// A node of the scene: a name, a place, ordered children, components. Made by `Scene`, which owns it.
class GameObject final : public Entity {
 public:
  const std::string& Name() const;
  void SetName(std::string name);
  const std::string& Tag() const;
  void SetTag(std::string tag);
  /// The rendering layer, by number; see `Layers` for the names.
  int Layer() const;
  void SetLayer(int layer);
  void SetLayerRecursively(int layer);

  Scene& GetScene() const;
  GameObject* Parent() const;
  std::span<GameObject* const> Children() const;
  /// Keeps the place in the world, or the place within the parent.
  void SetParent(GameObject* parent, bool keepWorldPlace = true);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);

  /// By slash path below this object, inactive ones too: "Body/Title". Null when there is none.
  GameObject* Find(std::string_view path) const;
  /// The first of that name below this object, depth first.
  GameObject* FindDeep(std::string_view name) const;
  /// From the scene's root: "Root/Body/Title".
  std::string Path() const;

  bool IsActive() const;             // its own flag
  bool IsActiveInHierarchy() const;  // and every parent's
  void SetActive(bool active);

  // Place. Rotation is in degrees, applied about z, x, y, and read back from 0 to 360.
  Vector3 LocalPosition() const;
  void SetLocalPosition(Vector3 position);
  Vector3 Position() const;
  void SetPosition(Vector3 position);
  Vector3 LocalRotation() const;
  void SetLocalRotation(Vector3 degrees);
  Vector3 Rotation() const;
  void SetRotation(Vector3 degrees);
  Vector3 LocalScale() const;
  void SetLocalScale(Vector3 scale);
  Vector3 WorldScale() const;
  /// From this object's space to the world's.
  const Matrix& ToWorld() const;

  /// A component of that type, or one that implements that interface; null when there is none.
  template <class T>
  T* GetComponent() const;
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const;
  template <class T>
  T* GetComponentInChildren(bool includeInactive = false) const;
  template <class T>
  T* GetComponentInParent() const;
  /// Injects it with the services this object was made with, then runs its hooks if the object is active.
  template <class T>
  T& AddComponent();

  /// Hooks run and lookups no longer find it from now on; its memory lasts to the end of the frame.
  void Destroy();
  void DestroyAfter(double seconds);
};

}  // namespace velkor
