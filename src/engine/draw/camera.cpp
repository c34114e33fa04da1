/*
 * Converts between world, viewport and screen, and builds the matrix for drawing. `HalfSizeAt` is
 * the common base: the matrix and the point conversions all take their extent from it, so a change
 * there keeps them in step. While enabled, a camera is in the list of the scene's `Drawing`, which
 * also supplies the screen size.
 */
#include "engine/draw/camera.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor {
namespace {

/// ["Main", "Dialog"]
struct AsLayerNames {
  static void Read(FieldContext&, const Json& json, RenderLayers& layers) {
    // The names replace the layers that the camera had, rather than adding to them.
    layers = {};
    for (const Json& item : json.Items()) {
      layers = RenderLayers::FromBits(layers.Bits() | RenderLayers{velkor::Read<RenderLayer>(item)}.Bits());
    }
  }
  static Json Write(FieldContext&, const RenderLayers& layers) {
    Json names = Json::Array();
    for (RenderLayer layer : EnumValues<RenderLayer>()) {
      if (layers.Contains(layer)) names.Append(EnumName(layer));
    }
    return names;
  }
};

}  // namespace

// `place_` is what `OnDisabled` needs to find the entry again.
void Camera::OnEnabled() { GetScene().System<Drawing>().cameras_.Add(*this, place_); }
void Camera::OnDisabled() { GetScene().System<Drawing>().cameras_.Remove(place_); }

Screen Camera::GetScreen() const { return GetScene().System<Drawing>().GetScreen(); }

Vector2 Camera::VisibleSize() const { return GetScreen().Size() / zoom_; }

Vector2 Camera::HalfSizeAt(float distance) const {
  Vector2 half = VisibleSize() / 2;
  if (!fieldOfView_) return half;
  Screen screen = GetScreen();
  float designHeight = screen.height > screen.width ? 1920 : 1080;
  // On a 1920 by 1080 view with 60 degrees, the factor at distance 100 is about 0.107, so half the
  // height is 57.7, which is 100 times the tangent of 30 degrees. Zoom works here too, through the
  // visible size.
  return half * (2 * distance * std::tan(*fieldOfView_ * kDegreesToRadians / 2) / designHeight);
}

Matrix Camera::WorldToClip() const {
  // The object's own scale is left out, so scaling it doesn't change the picture.
  Matrix toCamera = Matrix::FromPlace(Object().Position(), Object().Turn(), {1, 1, 1}).Inverse();
  Vector2 half = HalfSizeAt(1);
  if (!fieldOfView_) return Matrix::Orthographic(-half.x, half.x, -half.y, half.y, near_, far_) * toCamera;
  // At distance 1, half the height is the tangent of half the angle, and the arctangent gets the
  // angle back, with zoom and screen shape included.
  return Matrix::Perspective(2 * std::atan(half.y) * kRadiansToDegrees, half.x / half.y, near_, far_) * toCamera;
}

Vector3 Camera::WorldToViewport(Vector3 world) const {
  Vector3 seen = Object().Turn().Inverse() * (world - Object().Position());
  Vector2 half = HalfSizeAt(seen.z);
  return {(seen.x / half.x + 1) / 2, (seen.y / half.y + 1) / 2, seen.z};
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
  Screen screen = GetScreen();
  return Scale(WorldToViewport(world), {static_cast<float>(screen.width), static_cast<float>(screen.height), 1});
}

Vector3 Camera::ScreenToWorld(Vector3 point) const {
  Screen screen = GetScreen();
  Vector2 half = HalfSizeAt(point.z);
  // Undoes `WorldToScreen`: on a screen 1920 wide, x = 1440 gives 0.5, halfway from the middle to
  // the right edge at that distance.
  Vector3 seen((2 * point.x / static_cast<float>(screen.width) - 1) * half.x,
               (2 * point.y / static_cast<float>(screen.height) - 1) * half.y, point.z);
  return Object().Position() + Object().Turn() * seen;
}

void Describe(Fields& f, Camera& camera) {
  f("Order", camera.order_)("Layers", camera.layers_, AsLayerNames())("Background", camera.background_);
  f("FieldOfView", camera.fieldOfView_)("Zoom", camera.zoom_)("NearClip", camera.near_)("FarClip", camera.far_);
}

}  // namespace velkor
