#include "engine/input/input_gate.h"

#include "engine/scene/game_object.h"

namespace velkor {

Subscription InputGate::LimitTo(Ref<GameObject> object) {
  only_ = std::move(object);
  return Subscription([this] { only_.reset(); });
}

bool InputGate::MayBegin(const GameObject& object, float depth) const {
  if (!isOpen_ || !Reaches(depth)) return false;
  const GameObject* only = only_ ? only_->Get() : nullptr;
  if (only_ && &object != only && !(only && object.IsBelow(*only))) return false;
  for (const GameObject* above = &object; above; above = above->Parent()) {
    const auto* blocker = above->GetComponent<TouchBlocker>();
    if (blocker && blocker->BlocksTouches()) return false;
  }
  return true;
}

}  // namespace velkor
