#pragma once

#include "engine/draw/mesh_renderer.h"

#include <cstdint>
#include <vector>

namespace velkor::ui {

/// Turns points into a flat ribbon with mitred joints, on its object's `MeshRenderer`.
class MeshLineRenderer : public Component {
 public:
  void SetMaterial(Shared<Material> material);
  /// For the next `DrawLine`.
  void SetLineWidth(float width) { lineWidth_ = width; }
  /// With fewer than two points the previous mesh stays.
  virtual void DrawLine(std::vector<Vector3> points);

  void OnCreated() override { DrawLine(controlPoints_); }

 protected:
  friend void Describe(Fields& f, MeshLineRenderer& line);
  // These need two or more control points.
  std::vector<Vector3> CalculateVerts() const;
  std::vector<Vector2> CalculateUV(const std::vector<Vector3>& vertices) const;
  static std::vector<uint32_t> CalculateTriangles(const std::vector<Vector3>& vertices);

  std::vector<Vector3> controlPoints_;
  float lineWidth_ = 3;
};

enum class FillDirection : uint8_t { Horizontal, Vertical, Radial360 };
ENUM_NAMES(FillDirection, Horizontal, Vertical, Radial360)

/// Base of the components that give their object's `LineRenderer` its points.
class LineBuilder : public Component {
 public:
  virtual void Build() = 0;
  float Radius() const { return radius_; }
  void SetRadius(float radius) { Change(radius_, radius); }
  /// The number of segments.
  int Points() const { return points_; }
  void SetPoints(int points) { Change(points_, points); }
  Color GetColor() const;
  void SetColor(Color color);
  float Width() const;
  void SetWidth(float width);

  void OnCreated() override { Build(); }

 protected:
  friend void Describe(Fields& f, LineBuilder& builder);
  template <class T>
  void Change(T& setting, T value) {
    setting = value;
    Build();
  }
  /// From the origin.
  void BuildStraight(Vector3 end) const;
  /// Symmetric about the up axis.
  void BuildArc(float degrees) const;

 private:
  float radius_ = 0;
  int points_ = 1;
};

/// A straight line or an arc that grows with a fill amount from 0 to 1.
class FillLineRenderer final : public LineBuilder {
 public:
  float FillAmount() const { return fillAmount_; }
  void SetFillAmount(float amount) { Change(fillAmount_, amount); }
  Vector2 Size() const { return size_; }
  void SetSize(Vector2 size) { Change(size_, size); }
  FillDirection GetFillDirection() const { return direction_; }
  void SetFillDirection(FillDirection direction) { Change(direction_, direction); }
  void Build() override;

 private:
  friend void Describe(Fields& f, FillLineRenderer& fill);
  float fillAmount_ = 0;
  Vector2 size_;
  FillDirection direction_ = FillDirection::Horizontal;
};

/// The arc of a wheel's wedge, whose angle follows a meter.
class SpriteWheelWedge final : public LineBuilder {
 public:
  float Angle() const { return angle_; }
  void SetAngle(float degrees) { Change(angle_, degrees); }
  void Build() override { BuildArc(angle_); }

 private:
  friend void Describe(Fields& f, SpriteWheelWedge& wedge);
  float angle_ = 0;
};

}  // namespace velkor::ui
