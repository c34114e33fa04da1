/*
 * Creates nine child objects once and moves them only when the screen changes, so whatever is
 * parented to them follows without being touched itself.
 */
#include "ui/viewport/nine_point_anchor.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"

namespace velkor::ui {
namespace {

/// Long screens have round corners and a camera at their short edges.
constexpr float kLongScreen = 2, kInset = 120;

}  // namespace

void CameraNinePointAnchor::CreateAnchors() {
  // The first slot stands for all nine, so the call from OnCreated does nothing after an earlier
  // one.
  if (anchors_[0]) return;
  for (AnchorLocation location : EnumValues<AnchorLocation>()) {
    anchors_[static_cast<size_t>(location)] = GetScene().Create(std::string(EnumName(location)), &Object());
  }
  OnLateUpdate();
}

void CameraNinePointAnchor::OnLateUpdate() {
  const Screen screen = GetScene().System<Drawing>().GetScreen();
  if (screen == std::exchange(screen_, screen)) return;
  const Vector2 size = screen.Size();
  Vector2 edge = size / 2;
  // Only the long axis is inset, at both ends: 2400 by 1080 gives an edge of 1080 by 540.
  if (size.x >= size.y * kLongScreen) edge.x -= kInset;
  if (size.y >= size.x * kLongScreen) edge.y -= kInset;
  for (AnchorLocation location : EnumValues<AnchorLocation>()) {
    // Maps 0 to 1 onto -1 to 1, so that 0.5 lands in the centre.
    const Vector2 place = ToPoint(location) * 2 - Vector2(1, 1);
    GetAnchor(location).SetLocalPosition({edge.x * place.x, edge.y * place.y});
  }
}

GameObject& CameraNinePointAnchor::AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset) {
  object.SetParent(&GetAnchor(location));
  object.SetLocalPosition(offset);
  return object;
}

GameObject& CameraNinePointAnchor::AnchorPrefab(const GameObject& prefab, AnchorLocation location, Vector3 offset) {
  GameObject& object = GetScene().Instantiate(prefab, &GetAnchor(location));
  object.SetLocalPosition(offset);
  return object;
}

}  // namespace velkor::ui
