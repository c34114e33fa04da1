#pragma once

#include "engine/scene/game_object.h"

namespace velkor::sequencer {

/// The object itself, and all below it that are active.
void ForEachActive(GameObject& object, const auto& use) {
  use(object);
  for (GameObject* child : object.Children()) {
    if (child->IsActiveInHierarchy()) ForEachActive(*child, use);
  }
}

}  // namespace velkor::sequencer
