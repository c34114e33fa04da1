#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

#include <cstdint>
#include <utility>
#include <vector>

namespace velkor {

/// Triangles with their own corners. UVs count from the texture's lower left corner; missing ones are 0, missing
/// colours white.
struct Mesh {
  std::vector<Vector3> vertices;
  std::vector<Vector2> uvs;
  std::vector<Color> colors;
  std::vector<uint32_t> triangles;  // three corners each; those with a corner that isn't there are left out
  bool operator==(const Mesh&) const = default;
};

/// Shows a mesh, with a sprite or with its material's texture.
class MeshRenderer final : public Renderer {
 public:
  const Mesh& GetMesh() const { return mesh_; }
  Mesh& GetMesh() { return mesh_; }
  void SetMesh(Mesh mesh) { mesh_ = std::move(mesh); }
  const Shared<Sprite>& GetSprite() const { return sprite_; }
  void SetSprite(Shared<Sprite> sprite) { sprite_ = std::move(sprite); }

  Bounds LocalBounds() const override;
  void Draw(DrawList& list, Paint& paint) override;

 private:
  friend void Describe(Fields& f, MeshRenderer& renderer);
  Mesh mesh_;
  Shared<Sprite> sprite_;
};

}  // namespace velkor
