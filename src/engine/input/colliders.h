#pragma once

#include "engine/forward.h"
#include "engine/input/ray.h"
#include "engine/scene/active_list.h"
#include "engine/scene/render_layer.h"

#include <optional>

namespace velkor {

/// The colliders of a scene: `scene.System<Colliders>()`.
class Colliders {
 public:
  explicit Colliders(Scene& scene);

  /// The nearest one within that length. Of several at the same distance it is the last in the scene's tree, which is
  /// the one drawn on top.
  std::optional<RayHit> Raycast(const Ray& ray, float length = Ray::kEndless,
                                RenderLayers layers = RenderLayers::All());

 private:
  friend class BoxCollider;
  ActiveList<BoxCollider> colliders_;
};

}  // namespace velkor
