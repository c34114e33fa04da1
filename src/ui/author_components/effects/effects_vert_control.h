#pragma once

#include "engine/draw/mesh_renderer.h"

#include <vector>

namespace velkor::ui {

/// Shows a sprite on a grid mesh whose vertices follow handles, for bending a banner. The handles are the children
/// "Mesh/Vert0", "Mesh/Vert1" and so on, in rows from the top. A template may place them itself; if their number
/// doesn't fit the density, the flat grid is built.
class EffectsVertControl final : public Component {
 public:
  /// A change of these at run time rebuilds the flat grid.
  struct Plane {
    Shared<Sprite> texture;
    int vertexDensity = 1;  // quads a side, 1 to 10
    Blend blend = Blend::Normal;
    SortingLayer sortingLayer = SortingLayer::Default;
    int orderInLayer = 0;
    bool operator==(const Plane&) const = default;
  };
  Plane& Settings() { return plane_; }

  void OnEnabled() override { Build(true); }
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, EffectsVertControl& control);
  void Build(bool keepsHandles);

  Plane plane_, built_;
  bool editMode_ = true;  // handles show red markers
  Shared<Material> material_;
  Color startColor_;

  Vector2 size_{1, 1};
  Ref<MeshRenderer> renderer_;
  std::vector<Ref<MeshRenderer>> markers_;  // one on each handle
};

}  // namespace velkor::ui
