/*
 * Bends a sprite by drawing it on a grid mesh whose vertices follow child objects. Build makes the
 * flat mesh and, unless fitting handles are there to be kept, one handle for each vertex;
 * OnLateUpdate then copies the handles' local positions into the mesh. Handle, marker and vertex
 * are tied together by their index alone, so their order must stay the same. A change of the plane
 * settings leads to a rebuild that discards the handle positions.
 */
#include "ui/author_components/effects/effects_vert_control.h"

#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor::ui {
namespace {

constexpr int kMaxDensity = 10;
constexpr Vector2 kMarkerSize{6, 6};

/// Centred, in rows from the top.
Mesh MakeGrid(int quads, Vector2 size, Color color) {
  Mesh mesh;
  const auto side = static_cast<uint32_t>(quads + 1);
  for (uint32_t row = 0; row < side; ++row) {
    for (uint32_t column = 0; column < side; ++column) {
      const Vector2 uv =
          Vector2(static_cast<float>(column), static_cast<float>(side - 1 - row)) / static_cast<float>(quads);
      mesh.vertices.emplace_back(Scale(uv - Vector2(0.5f, 0.5f), size));
      mesh.uvs.push_back(uv);
      mesh.colors.push_back(color);
      // The last row and column have no neighbour to form a quad with. Elsewhere the vertex is the
      // quad's top left corner: with 2 quads a side, `side` is 3 and the first quad uses 0, 1, 3
      // and 3, 1, 4.
      if (row + 1 == side || column + 1 == side) continue;
      for (uint32_t corner : {0u, 1u, side, side, 1u, side + 1}) mesh.triangles.push_back(row * side + column + corner);
    }
  }
  return mesh;
}

}  // namespace

void EffectsVertControl::Build(bool keepsHandles) {
  built_ = plane_;
  if (plane_.texture) size_ = Scale(plane_.texture->size, Object().LocalScale().XY());
  // The clamp also keeps MakeGrid from dividing by zero quads.
  Mesh mesh = MakeGrid(std::clamp(plane_.vertexDensity, 1, kMaxDensity), size_, startColor_);

  GameObject* object = Object().Find("Mesh");
  // The count must be (density + 1) squared, so 9 handles for density 2. Kept handles bend the new
  // flat mesh at the next OnLateUpdate.
  if (!object || !keepsHandles || object->Children().size() != mesh.vertices.size()) {
    if (object) object->Destroy();
    object = &GetScene().Create("Mesh", &Object());
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
      GameObject& handle = GetScene().Create("Vert" + std::to_string(i), object);
      handle.SetLocalPosition(mesh.vertices[i]);
      handle.SetLocalScale({2, 2, 2});
    }
    object->SetLayerRecursively(Object().Layer());
  }

  renderer_ = object->GetOrAddComponent<MeshRenderer>();
  renderer_->SetMesh(std::move(mesh));
  renderer_->SetSprite(plane_.texture);
  renderer_->SetSharedMaterial(material_);
  // The blend is set only on the renderer's own material; a material given from outside keeps its
  // own blend.
  if (!material_ && plane_.blend != Blend::Normal) renderer_->OwnMaterial().SetBlend(plane_.blend);
  renderer_->SetSortingLayer(plane_.sortingLayer);
  renderer_->SetSortingOrder(plane_.orderInLayer);

  markers_.clear();
  for (GameObject* handle : object->Children()) {
    auto& marker = handle->GetOrAddComponent<MeshRenderer>();
    marker.SetMesh(MakeGrid(1, kMarkerSize, {1, 0, 0, 1}));
    marker.SetSortingLayer(SortingLayer::ToolTip);
    markers_.emplace_back(marker);
  }
}

void EffectsVertControl::OnLateUpdate() {
  if (plane_ != built_ || !renderer_) Build(false);
  // Fetched after the possible rebuild, which can replace both the renderer and its mesh.
  std::vector<Vector3>& vertices = renderer_->GetMesh().vertices;
  for (size_t i = 0; i < std::min(markers_.size(), vertices.size()); ++i) {
    // A vertex whose marker is gone stays where it was last.
    if (!markers_[i]) continue;
    markers_[i]->SetEnabled(editMode_);
    vertices[i] = markers_[i]->Object().LocalPosition();
  }
}

void Describe(Fields& f, EffectsVertControl& control) {
  EffectsVertControl::Plane& plane = control.plane_;
  f("Texture", plane.texture)("VertexDensity", plane.vertexDensity)("Blend", plane.blend);
  f("SortingLayer", plane.sortingLayer)("OrderInLayer", plane.orderInLayer);
  f("EditMode", control.editMode_)("Material", control.material_)("StartColor", control.startColor_);
}

}  // namespace velkor::ui
