#pragma once

#include "base/color.h"
#include "engine/draw/screen.h"
#include "engine/scene/active_list.h"
#include "engine/scene/component.h"
#include "engine/scene/render_layer.h"

#include <cstdint>
#include <optional>

namespace velkor {

/// Looks from its object along z. A unit is `Screen::PixelsPerUnit` pixels; with perspective, so it is at the distance
/// where 1080 units fill the field of view.
///
/// Points of the screen: x and y in pixels from the lower left corner, z the distance from the camera.
class Camera final : public Component {
 public:
  /// Cameras draw in this order, each over the ones before.
  int Order() const { return order_; }
  void SetOrder(int order) { order_ = order; }
  /// What it sees.
  RenderLayers Layers() const { return layers_; }
  void SetLayers(RenderLayers layers) { layers_ = layers; }
  /// What it fills the screen with before it draws; empty keeps what is there.
  const std::optional<Color>& Background() const { return background_; }
  void SetBackground(std::optional<Color> color) { background_ = color; }

  /// Orthographic cameras have none.
  bool IsOrthographic() const { return !fieldOfView_; }
  std::optional<float> FieldOfView() const { return fieldOfView_; }
  /// Degrees from the lower to the upper edge of the design.
  void SetFieldOfView(std::optional<float> degrees) { fieldOfView_ = degrees; }
  /// 2 shows everything twice as large.
  float Zoom() const { return zoom_; }
  void SetZoom(float zoom) { zoom_ = zoom; }
  /// Only what is this far away is seen.
  float NearClip() const { return near_; }
  float FarClip() const { return far_; }
  void SetClip(float near, float far) {
    near_ = near;
    far_ = far;
  }

  /// The width and height that it shows, in units.
  Vector2 VisibleSize() const;
  Matrix WorldToClip() const;
  Vector3 WorldToScreen(Vector3 world) const;
  Vector3 ScreenToWorld(Vector3 screen) const;
  /// Like the screen's points, but from 0 to 1.
  Vector3 WorldToViewport(Vector3 world) const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, Camera& camera);
  Screen GetScreen() const;
  /// Half of what it shows at a distance, in units.
  Vector2 HalfSizeAt(float distance) const;

  int order_ = 0;
  RenderLayers layers_ = RenderLayers::All();
  std::optional<Color> background_;
  std::optional<float> fieldOfView_;
  float zoom_ = 1, near_ = 1, far_ = 10000;
  ListPlace place_;
};

}  // namespace velkor
