/*
 * Activates the children that have the requested name and deactivates the others.
 */
#include "ui/widgets/swappable_game_object.h"

#include "engine/templates/fields.h"

namespace velkor::ui {

void SwappableGameObject::SwapTo(const std::string& childName) {
  // References are copied so that the loop survives changes to the list of children during the
  // switching.
  const std::vector<Ref<GameObject>> children(Object().Children().begin(), Object().Children().end());
  for (const Ref<GameObject>& child : children) {
    if (child) child->SetActive(child->Name() == childName);
  }
}

void Describe(Fields& f, SwappableGameObject&) { f.Message("SwapTo", &SwappableGameObject::SwapTo); }

}  // namespace velkor::ui
