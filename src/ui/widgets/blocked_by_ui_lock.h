#pragma once

#include "engine/input/input_gate.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

namespace velkor::ui {

/// While the UI lock is held, no touch begins on this object or below it. A press that is under way is kept.
class BlockedByUiLock final : public Component, public TouchBlocker {
 public:
  void Inject(ViewLockerManager& locker) { locker_ = &locker; }
  bool BlocksTouches() const override;

 private:
  ViewLockerManager* locker_ = nullptr;
};

}  // namespace velkor::ui
