/*
 * Draws lines in two ways. `MeshLineRenderer` builds a flat ribbon of triangles around its control
 * points, with two vertices for each point; the texture coordinates and triangles rely on that
 * pairing. The builders sample a straight line or an arc into the points of a `LineRenderer` on
 * the same object, and do nothing if there is none.
 */
#include "ui/effects/line_builders.h"

#include "engine/draw/line_renderer.h"
#include "engine/templates/fields.h"

namespace velkor::ui {
namespace {

constexpr int kMaxSegments = 1024;

/// `pointAt` takes 0 to 1.
template <class Function>
void Sample(LineRenderer* line, int segments, Function pointAt) {
  if (!line) return;
  // At least one segment avoids a division by zero below. Both ends are sampled, so 4 segments
  // give 5 points.
  segments = std::clamp(segments, 1, kMaxSegments);
  std::vector<Vector3> points;
  points.reserve(segments + 1);
  for (int i = 0; i <= segments; ++i) points.push_back(pointAt(static_cast<float>(i) / static_cast<float>(segments)));
  line->SetPoints(std::move(points));
}

}  // namespace

void MeshLineRenderer::SetMaterial(Shared<Material> material) {
  Object().GetOrAddComponent<MeshRenderer>().SetSharedMaterial(std::move(material));
}

void MeshLineRenderer::DrawLine(std::vector<Vector3> points) {
  controlPoints_ = std::move(points);
  // One segment is the least that the calculations below can work with.
  if (controlPoints_.size() < 2) return;
  Mesh mesh;
  mesh.vertices = CalculateVerts();
  mesh.uvs = CalculateUV(mesh.vertices);
  mesh.triangles = CalculateTriangles(mesh.vertices);
  Object().GetOrAddComponent<MeshRenderer>().SetMesh(std::move(mesh));
}

std::vector<Vector3> MeshLineRenderer::CalculateVerts() const {
  const auto normalOf = [this](size_t segment) {
    const Vector3 way = controlPoints_[segment + 1] - controlPoints_[segment];
    return Normalized(Vector3(way.y, -way.x));
  };
  std::vector<Vector3> vertices;
  for (size_t i = 0; i < controlPoints_.size(); ++i) {
    const Vector3 before = normalOf(i > 0 ? i - 1 : 0);
    // At both ends the only neighbouring segment counts twice. Dividing the sum by its squared
    // length gives a mitre that keeps the ribbon's width: at width 10, a straight run has offsets
    // of 5 and a right angle has about 7.07.
    const Vector3 sum = before + normalOf(std::min(i, controlPoints_.size() - 2));
    // A line that turns straight back has no mitre.
    const Vector3 offset = (Length(sum) < 0.01f ? before / 2 : sum / Dot(sum, sum)) * lineWidth_;
    vertices.push_back(controlPoints_[i] + offset);
    vertices.push_back(controlPoints_[i] - offset);
  }
  return vertices;
}

std::vector<Vector2> MeshLineRenderer::CalculateUV(const std::vector<Vector3>& vertices) const {
  const float left = controlPoints_.front().x, extent = std::abs(controlPoints_.back().x - left);
  std::vector<Vector2> uvs;
  uvs.reserve(vertices.size());
  for (size_t i = 0; i < vertices.size(); ++i) {
    // The first coordinate follows x alone: between 100 and 300, a vertex at 150 gets 0.25. A line
    // without horizontal extent gets 0. The second tells the two sides of the ribbon apart.
    uvs.push_back({extent > 0 ? std::abs(vertices[i].x - left) / extent : 0, static_cast<float>(i % 2)});
  }
  return uvs;
}

std::vector<uint32_t> MeshLineRenderer::CalculateTriangles(const std::vector<Vector3>& vertices) {
  std::vector<uint32_t> triangles;
  for (uint32_t first = 0; first + 3 < vertices.size(); first += 2) {
    // Corners 0 and 1 belong to this point, 2 and 3 to the next. Both triangles share the diagonal
    // from 0 to 3. Four points have 8 vertices and give 3 quads, or 18 indices.
    for (uint32_t corner : {0, 1, 3, 3, 2, 0}) triangles.push_back(first + corner);
  }
  return triangles;
}

void Describe(Fields& f, MeshLineRenderer& line) {
  f("ControlPoints", line.controlPoints_)("LineWidth", line.lineWidth_);
}

Color LineBuilder::GetColor() const { return Object().Require<LineRenderer>().StartColor(); }
void LineBuilder::SetColor(Color color) { Object().Require<LineRenderer>().SetColors(color, color); }
float LineBuilder::Width() const { return Object().Require<LineRenderer>().Width(); }
void LineBuilder::SetWidth(float width) { Object().Require<LineRenderer>().SetWidth(width); }

void LineBuilder::BuildStraight(Vector3 end) const {
  Sample(GetComponent<LineRenderer>(), points_, [end](float t) { return end * t; });
}

void LineBuilder::BuildArc(float degrees) const {
  Sample(GetComponent<LineRenderer>(), points_, [&](float t) {
    // The arc is centred on the upward axis: 90 degrees run from -45 to 45, and angle 0 lies at
    // (0, radius).
    const float angle = (t - 0.5f) * degrees * kDegreesToRadians;
    return Vector3(std::sin(angle), std::cos(angle)) * radius_;
  });
}

void Describe(Fields& f, LineBuilder& builder) { f("Radius", builder.radius_)("Points", builder.points_); }

void FillLineRenderer::Build() {
  // The points are computed around the object's own origin, so they have to move with it.
  if (auto* line = GetComponent<LineRenderer>()) line->SetInWorldSpace(false);
  // A quarter filled gives an arc of 90 degrees that grows to both sides from the top.
  if (direction_ == FillDirection::Radial360) return BuildArc(fillAmount_ * 360);
  // A horizontal fill of 0.5 with a width of 200 ends at x = 100.
  BuildStraight((direction_ == FillDirection::Horizontal ? Vector3(size_.x, 0) : Vector3(0, size_.y)) * fillAmount_);
}

void Describe(Fields& f, FillLineRenderer& fill) {
  Describe(f, static_cast<LineBuilder&>(fill));
  f("FillAmount", fill.fillAmount_)("Size", fill.size_)("FillDirection", fill.direction_);
}

void Describe(Fields& f, SpriteWheelWedge& wedge) {
  // The base's fields go first, so templates can set the radius and the points here too.
  Describe(f, static_cast<LineBuilder&>(wedge));
  f("Angle", wedge.angle_);
}

}  // namespace velkor::ui
