#pragma once

#include "engine/draw/renderer.h"

#include <utility>
#include <vector>

namespace velkor {

/// A polyline of even width and smooth edges in the object's plane, its colour changing from end to end. The material's
/// texture is stretched along it.
class LineRenderer final : public Renderer {
 public:
  const std::vector<Vector3>& Points() const { return points_; }
  void SetPoints(std::vector<Vector3> points) { points_ = std::move(points); }
  /// Whether the points are in the world's space instead of the object's.
  bool IsInWorldSpace() const { return isInWorldSpace_; }
  void SetInWorldSpace(bool isInWorldSpace) { isInWorldSpace_ = isInWorldSpace; }
  float Width() const { return width_; }
  void SetWidth(float width) { width_ = width; }
  Color StartColor() const { return startColor_; }
  Color EndColor() const { return endColor_; }
  void SetColors(Color start, Color end) {
    startColor_ = start;
    endColor_ = end;
  }

  Bounds LocalBounds() const override;
  void Draw(DrawList& list, Paint& paint) override;

 private:
  friend void Describe(Fields& f, LineRenderer& line);
  std::vector<Vector3> points_;
  bool isInWorldSpace_ = false;
  float width_ = 1;
  Color startColor_, endColor_;
};

}  // namespace velkor
