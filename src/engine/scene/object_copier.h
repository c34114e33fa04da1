#pragma once

#include "engine/scene/scene.h"

namespace velkor::detail {

/// Copies a tree of objects with their components and fields. No hook runs, nothing is injected.
class ObjectCopier {
 public:
  /// The copy has no place in the tree yet.
  static GameObject& Copy(const GameObject& original, Scene& scene, Services* services);
  static void InjectAll(GameObject& object);

 private:
  static GameObject& MakeObjects(const GameObject& original, Scene& scene, Services* services);
  static void CopyAllFields(const GameObject& original);
  static void ForgetCopies(const GameObject& original);
};

}  // namespace velkor::detail
