/*
 * Lets a touch begin only through an open gate, within its depth limit, and with no blocking
 * component on the object or above it.
 */
#include "engine/input/input_gate.h"

#include "engine/scene/game_object.h"

namespace velkor {

bool InputGate::MayBegin(const GameObject& object, float depth) const {
  if (!isOpen_ || !Reaches(depth)) return false;
  for (const GameObject* above = &object; above; above = above->Parent()) {
    const auto* blocker = above->GetComponent<TouchBlocker>();
    if (blocker && blocker->BlocksTouches()) return false;
  }
  return true;
}

}  // namespace velkor
