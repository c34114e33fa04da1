/*
 * Writes a mesh into a draw list as world-space vertices and triples of indices. Draw reserves
 * room for both first and then fills all of it, taking the texture region from the sprite if there
 * is one.
 */
#include "engine/draw/mesh_renderer.h"

#include "engine/templates/fields.h"

namespace velkor {

Bounds MeshRenderer::LocalBounds() const {
  if (mesh_.vertices.empty()) return {};
  Bounds bounds{mesh_.vertices[0], mesh_.vertices[0]};
  for (Vector3 vertex : mesh_.vertices) bounds.Include(vertex);
  return bounds;
}

void MeshRenderer::Draw(DrawList& list, Paint& paint) {
  size_t count = mesh_.vertices.size();
  if (count == 0 || mesh_.triangles.size() < 3) return;
  if (sprite_) paint.texture = sprite_->texture.Get();
  Rectangle uv = sprite_ ? sprite_->uv : Rectangle{0, 0, 1, 1};
  const Matrix& place = Object().ToWorld();

  DrawList::Room room = list.Add(paint, count, mesh_.triangles.size() / 3 * 3);
  uint32_t white = paint.Pack();
  for (size_t i = 0; i < count; ++i) {
    Vector2 at = i < mesh_.uvs.size() ? mesh_.uvs[i] : Vector2();
    uint32_t color = i < mesh_.colors.size() ? paint.Pack(mesh_.colors[i]) : white;
    // Mesh UVs count upwards but the region's y counts down, so a y of 0 lands on Top() and a y of
    // 1 on uv.y.
    room.vertices[i].Set(place.Point(mesh_.vertices[i]), {uv.x + at.x * uv.width, uv.Top() - at.y * uv.height}, color);
  }
  for (size_t i = 0; i + 3 <= mesh_.triangles.size(); i += 3) {
    std::span corners(&mesh_.triangles[i], 3);
    bool isWhole = std::ranges::all_of(corners, [count](uint32_t corner) { return corner < count; });
    // A triangle with a corner out of range still uses its three reserved indices, all on the
    // first vertex. It then has no area, and the reserved room keeps no unwritten gap.
    for (uint32_t corner : corners) *room.indices++ = room.firstVertex + (isWhole ? corner : 0);
  }
}

void Describe(Fields& f, MeshRenderer& renderer) {
  Describe(f, static_cast<Renderer&>(renderer));
  Mesh& mesh = renderer.mesh_;
  f("Sprite", renderer.sprite_)("Vertices", mesh.vertices)("UVs", mesh.uvs)("Colors", mesh.colors);
  f("Triangles", mesh.triangles);
}

}  // namespace velkor
