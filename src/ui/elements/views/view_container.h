/*
 * Keeps the anchored views of a context apart from objects that are merely created below some
 * parent. Anchoring goes through the component that holds the anchor points, and each view
 * anchored this way is entered in the child container that `GetViews` reads.
 */
#pragma once

#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "engine/scene/game_object.h"
#include "sequencer/views/child_view_container.h"
#include "ui/forward.h"

#include <string>
#include <vector>

namespace velkor::ui {

/// For contexts that fill the screen. View paths begin at the views that are anchored here.
class ViewContainer final : public sequencer::IViewContainer {
 public:
  INJECT(ViewContainer(ContextView& root));

  CameraNinePointAnchor& ViewAnchors() const { return *anchors_; }
  GameObject& AnchorGameObject(GameObject& view, AnchorLocation anchor, Vector3 offset = {});
  GameObject& InstantiateAndAnchorPrefab(const GameObject& prefab, AnchorLocation anchor, Vector3 offset = {});

  std::vector<GameObject*> GetViews() override { return anchored_.GetViews(); }
  GameObject& InstantiatePrefab(const GameObject& prefab, GameObject& parent) override;
  GameObject& InstantiateEmptyWithName(std::string name, GameObject& parent) override;
  void RemoveView(GameObject& view) override { view.Destroy(); }

 private:
  // Points at a component on a scene object below the context's root, set in the constructor and
  // not replaced later.
  Ref<CameraNinePointAnchor> anchors_;
  sequencer::ChildViewContainer anchored_;
};

}  // namespace velkor::ui
