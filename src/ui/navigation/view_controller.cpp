/*
 * Gives views their services, a scope for their tasks, and helpers that create and anchor objects.
 * Inject has to run first, since the loading helpers use the services it stores. The anchoring
 * helpers share one anchor object.
 */
#include "ui/navigation/view_controller.h"

#include "engine/templates/fields.h"
#include "engine/templates/templates.h"
#include "ui/viewport/nine_point_anchor.h"

namespace velkor::ui {

void ViewController::Inject(Dependencies services) {
  services_ = services;
  // Made here and not in a constructor, because the runner is known only now.
  tasks_.emplace(services.Get<CoroutineRunner>());
  Keep(Subscription([this] { tasks_->StopAll(); }));
}

CameraNinePointAnchor& ViewController::ViewAnchors() {
  // Created on first use as a child of this view's object, so a view that anchors nothing has
  // none.
  if (!anchors_) anchors_ = GetScene().Create("ViewAnchors", &Object()).AddComponent<CameraNinePointAnchor>();
  return *anchors_;
}

GameObject* ViewController::InstantiateAndAnchorPrefab(std::string_view path, AnchorLocation location, Vector3 offset) {
  const Shared<Template> prefab = services_.Get<Resources>().Load<Template>(path);
  // Null tells the caller that no template was loaded for the path.
  return prefab ? &InstantiateAndAnchorPrefab(*prefab, location, offset) : nullptr;
}

GameObject& ViewController::InstantiateAndAnchorPrefab(const GameObject& prefab, AnchorLocation location,
                                                       Vector3 offset) {
  return ViewAnchors().AnchorPrefab(prefab, location, offset);
}

GameObject& ViewController::AnchorGameObject(GameObject& object, AnchorLocation location, Vector3 offset) {
  return ViewAnchors().AnchorGameObject(object, location, offset);
}

GameObject& ViewController::InstantiatePrefab(const GameObject& prefab) const {
  // The new object has no parent, so it is given the services of this view's object explicitly.
  return GetScene().Instantiate(prefab, nullptr, Object().GetServices());
}

GameObject& ViewController::InstantiateEmpty() const {
  return GetScene().Create("GameObject", nullptr, Object().GetServices());
}

void ViewController::CleanUpMemory() const { services_.Get<Resources>().FreeUnused(); }

}  // namespace velkor::ui
