#pragma once

#include "engine/draw/screen.h"
#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "engine/scene/component.h"

#include <array>
#include <cstddef>

namespace velkor::ui {

/// Holds what belongs to an edge of the screen: it keeps an anchor at each of its nine places, whatever shape the
/// screen has or takes.
class CameraNinePointAnchor final : public Component {
 public:
  GameObject& GetAnchor(AnchorLocation location) const { return *anchors_[static_cast<size_t>(location)]; }
  /// The object is placed at the anchor from now on, or that far from it.
  GameObject& AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset = {});
  GameObject& AnchorPrefab(const GameObject& prefab, AnchorLocation location, Vector3 offset = {});

  /// For use before the object is first active.
  void CreateAnchors();

  void OnCreated() override { CreateAnchors(); }
  void OnLateUpdate() override;

 private:
  std::array<Ref<GameObject>, 9> anchors_;
  Screen screen_{0, 0};
};

}  // namespace velkor::ui
