/*
 * Tracks the views of a context through weak references, whether made here or added, so a
 * destroyed view needs no explicit removal from the list.
 */
#include "sequencer/views/child_view_container.h"

#include "engine/scene/scene.h"

namespace velkor::sequencer {

std::vector<GameObject*> ChildViewContainer::GetViews() {
  // Destroyed views are dropped first, so the pointers collected below are not null; erasing keeps
  // the order of the others.
  std::erase_if(views_, [](const Ref<GameObject>& view) { return !view; });
  std::vector<GameObject*> views;
  for (const Ref<GameObject>& view : views_) views.push_back(view.Get());
  return views;
}

GameObject& ChildViewContainer::InstantiatePrefab(const GameObject& prefab, GameObject& parent) {
  return *views_.emplace_back(parent.GetScene().Instantiate(prefab, &parent));
}

GameObject& ChildViewContainer::InstantiateEmptyWithName(std::string name, GameObject& parent) {
  return *views_.emplace_back(parent.GetScene().Create(std::move(name), &parent));
}

}  // namespace velkor::sequencer
