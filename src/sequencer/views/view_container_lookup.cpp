/*
 * Finds views by name within one context or, after a "^", across contexts. Each context's lookup
 * registers itself with a shared one, which may pass it on to a wider shared one, and unregisters
 * when destroyed. Views are read from the container at each search, so nothing here goes stale.
 */
#include "sequencer/views/view_container_lookup.h"

#include "engine/scene/game_object.h"
#include "sequencer/views/i_view_container.h"

#include <algorithm>

namespace velkor::sequencer {

void SharedViewLookup::Register(const ViewLookup& lookup) {
  lookups_.push_back(&lookup);
  // Passed on, so the wider lookup also finds these views; `Unregister` mirrors this.
  if (all_) all_->Register(lookup);
}

void SharedViewLookup::Unregister(const ViewLookup& lookup) {
  std::erase(lookups_, &lookup);
  if (all_) all_->Unregister(lookup);
}

GameObject* SharedViewLookup::GetView(std::string_view namePath) const {
  for (const ViewLookup* lookup : lookups_) {
    if (GameObject* view = lookup->GetView(namePath)) return view;
  }
  // The wider lookup is asked only after the nearer ones have failed, so a near view hides a
  // distant one of the same name.
  return all_ ? all_->GetView(namePath) : nullptr;
}

ViewContainerLookup::ViewContainerLookup(IViewContainer& container, SharedViewLookup& shared)
    : container_(container), shared_(shared) {
  shared.Register(*this);
}

GameObject* ViewContainerLookup::GetView(std::string_view namePath) const {
  // For "^Panel/Title" the shared lookup gets "Panel/Title", which each registered lookup then
  // searches among its own views.
  return namePath.starts_with('^') ? shared_.GetView(namePath.substr(1)) : ViewLookup::GetView(namePath);
}

GameObject* ViewContainerLookup::GetViewObjectByName(std::string_view name) const {
  const std::vector<GameObject*> views = container_.GetViews();
  const auto view = std::ranges::find(views, name, [](const GameObject* v) { return std::string_view(v->Name()); });
  return view == views.end() ? nullptr : *view;
}

bool ViewContainerLookup::IsTop(const GameObject& object) const {
  const std::vector<GameObject*> views = container_.GetViews();
  return std::ranges::find(views, &object) != views.end();
}

}  // namespace velkor::sequencer
