#pragma once

#include "engine/forward.h"
#include "engine/input/ray.h"
#include "engine/scene/active_list.h"
#include "engine/scene/component.h"

#include <optional>

namespace velkor {

/// A box that touches can hit, in its object's space. Hidden and disabled ones can't be hit and cost nothing.
class BoxCollider final : public Component {
 public:
  Vector3 Center() const { return center_; }
  void SetCenter(Vector3 center) { center_ = center; }
  Vector3 Size() const { return size_; }
  void SetSize(Vector3 size) { size_ = size; }

  /// Tests this one only, whatever is in front of it.
  std::optional<RayHit> Raycast(const Ray& ray, float length = Ray::kEndless);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, BoxCollider& collider);

  Vector3 center_, size_{1, 1, 1};
  ListPlace place_;
};

/// Templates then know "BoxCollider".
void AddInputComponents(Components& components);

}  // namespace velkor
