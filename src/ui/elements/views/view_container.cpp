/*
 * Sets up the anchor points under the context's root once, then hangs views on them. The two
 * anchoring methods also record what they place, which is what `GetViews` lists;
 * `InstantiatePrefab` and `InstantiateEmptyWithName` work below a given parent and record nothing.
 */
#include "ui/elements/views/view_container.h"

#include "engine/scene/scene.h"
#include "framework/context_view.h"
#include "ui/viewport/nine_point_anchor.h"

namespace velkor::ui {

ViewContainer::ViewContainer(ContextView& root)
    : anchors_(root.GetScene().Create("ViewAnchors", &root.Object()).AddComponent<CameraNinePointAnchor>()) {
  anchors_->CreateAnchors();  // the context's object may be inactive
}

GameObject& ViewContainer::AnchorGameObject(GameObject& view, AnchorLocation anchor, Vector3 offset) {
  return anchored_.AddView(anchors_->AnchorGameObject(view, anchor, offset));
}

GameObject& ViewContainer::InstantiateAndAnchorPrefab(const GameObject& prefab, AnchorLocation anchor, Vector3 offset) {
  return anchored_.AddView(anchors_->AnchorPrefab(prefab, anchor, offset));
}

GameObject& ViewContainer::InstantiatePrefab(const GameObject& prefab, GameObject& parent) {
  return parent.GetScene().Instantiate(prefab, &parent);
}

GameObject& ViewContainer::InstantiateEmptyWithName(std::string name, GameObject& parent) {
  return parent.GetScene().Create(std::move(name), &parent);
}

}  // namespace velkor::ui
