/*
 * Cuts what renderers draw down to rectangles that sit on objects above them. Each side of a
 * rectangle becomes a plane in world space whose distance is zero or more on the inside.
 * `CollectEdges` gathers these planes from the nearest rectangle outwards, `Test` holds a bounding
 * box against them to tell whether cutting is needed, and `Clip` cuts triangle by triangle into
 * another list.
 */
#include "engine/draw/clip_rectangle.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor {
namespace {

using Edge = ClipRectangle::Edge;

float DistanceOf(Vector3 p, const Edge& edge) { return edge[0] * p.x + edge[1] * p.y + edge[2] * p.z + edge[3]; }

uint32_t MixColors(uint32_t a, uint32_t b, float share) {
  uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    float from = static_cast<float>(a >> shift & 255), to = static_cast<float>(b >> shift & 255);
    // The cast cuts off, so the half makes it round: a quarter of the way from 0 to 255 is 63.75
    // and becomes 64.
    mixed |= static_cast<uint32_t>(Lerp(from, to, share) + 0.5f) << shift;
  }
  return mixed;
}

Vertex Between(const Vertex& a, const Vertex& b, float share) {
  return {Lerp(a.position, b.position, share), Lerp(a.uv, b.uv, share), MixColors(a.color, b.color, share), 0};
}

/// A triangle from which sides have been cut. Each cut adds one corner at most.
class Polygon {
 public:
  void Start(const Vertex& a, const Vertex& b, const Vertex& c) { corners_.assign({a, b, c}); }

  void Cut(const Edge& edge) {
    cut_.clear();
    for (size_t i = 0; i < corners_.size(); ++i) {
      const Vertex &corner = corners_[i], &next = corners_[(i + 1) % corners_.size()];
      float here = DistanceOf(corner.position, edge), there = DistanceOf(next.position, edge);
      if (here >= 0) cut_.push_back(corner);
      // The side crosses the edge here. With distances of 3 and -1 the new corner lies 3 / 4 of
      // the way along. As the signs differ, the divisor can't be zero.
      if ((here >= 0) != (there >= 0)) cut_.push_back(Between(corner, next, here / (here - there)));
    }
    corners_.swap(cut_);
  }

  void AddTo(DrawList& list, const Paint& paint) const {
    if (corners_.size() < 3) return;
    DrawList::Room room = list.Add(paint, corners_.size(), (corners_.size() - 2) * 3);
    for (const Vertex& corner : corners_) (room.vertices++)->Set(corner.position, corner.uv, corner.color);
    for (uint32_t i = 2; i < corners_.size(); ++i) {
      // The corners stay in order around the shape, so a fan from the first one fills it: five
      // corners give 0 1 2, 0 2 3 and 0 3 4.
      for (uint32_t corner : {0u, i - 1, i}) *room.indices++ = room.firstVertex + corner;
    }
  }

 private:
  std::vector<Vertex> corners_, cut_;
};

}  // namespace

ClipRectangle* ClipAbove::Find(const GameObject* from, const Drawing& drawing) {
  // The version alone decides, so that finding nothing is remembered too. `Forget` sets it to 0,
  // which differs from the drawing's first version, 1, and so forces a new search.
  if (version_ == drawing.ClipVersion()) return clip_.Get();
  version_ = drawing.ClipVersion();
  clip_ = nullptr;
  for (; from && !clip_; from = from->Parent()) {
    auto* clip = from->GetComponent<ClipRectangle>();
    if (clip && clip->IsActiveAndEnabled()) clip_ = clip;
  }
  return clip_.Get();
}

void ClipRectangle::OnEnabled() { GetScene().System<Drawing>().ChangeClips(1); }
void ClipRectangle::OnDisabled() { GetScene().System<Drawing>().ChangeClips(-1); }

void ClipRectangle::CollectEdges(SortingLayer layer, std::vector<Edge>& edges) {
  // Beyond its last layer this rectangle adds no sides, but the ones around it are still asked, as
  // their last layer may be another.
  if (layer <= lastLayer_) {
    Matrix m = Object().ToWorld().Inverse();
    // These rows of the inverse turn a place in the world into the object's own x and y.
    Edge x{m.m[0], m.m[4], m.m[8], m.m[12]}, y{m.m[1], m.m[5], m.m[9], m.m[13]};
    auto add = [&edges](const Edge& axis, float sign, float from) {
      // The sign turns the axis so that the distance grows inwards: for a right side at 10 it is
      // 10 - x, which is 6 at x = 4.
      edges.push_back({axis[0] * sign, axis[1] * sign, axis[2] * sign, axis[3] * sign - from * sign});
    };
    add(x, 1, area_.x);
    add(x, -1, area_.Right());
    add(y, 1, area_.y);
    add(y, -1, area_.Top());
  }
  ClipRectangle* outer = outer_.Find(Object().Parent(), GetScene().System<Drawing>());
  if (outer) outer->CollectEdges(layer, edges);
}

void Describe(Fields& f, ClipRectangle& clip) { f("Area", clip.area_)("LastLayer", clip.lastLayer_); }

Visibility Test(const Bounds& bounds, std::span<const Edge> edges) {
  Vector3 center = bounds.Center(), half = bounds.Size() / 2;
  bool isWhole = true;
  for (const Edge& edge : edges) {
    float distance = DistanceOf(center, edge);
    // How far the box extends from its center towards the edge. The factors needn't have length 1,
    // since distance and reach are scaled alike.
    float reach = std::abs(edge[0]) * half.x + std::abs(edge[1]) * half.y + std::abs(edge[2]) * half.z;
    if (distance + reach <= 0) return Visibility::None;
    isWhole &= distance >= reach;
  }
  return isWhole ? Visibility::Whole : Visibility::Part;
}

// `to` has to be another list than `from`, since adding can move the arrays that are being read
// here.
void Clip(const DrawList& from, std::span<const Edge> edges, DrawList& to) {
  Polygon polygon;
  for (const DrawList::Call& call : from.Calls()) {
    // The paint's colour stays unset because the vertices already carry theirs, packed.
    Paint paint{.texture = call.textures[0], .shader = call.shader, .blend = call.blend};
    if (call.effect >= 0) paint.effect = &from.Effects()[call.effect];
    for (uint32_t i = call.firstIndex; i < call.firstIndex + call.indexCount; i += 3) {
      auto corner = [&](uint32_t which) -> const Vertex& { return from.Vertices()[from.Indices()[i + which]]; };
      polygon.Start(corner(0), corner(1), corner(2));
      for (const Edge& edge : edges) polygon.Cut(edge);
      polygon.AddTo(to, paint);
    }
  }
}

}  // namespace velkor
