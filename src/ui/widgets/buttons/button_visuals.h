#pragma once

#include "engine/scene/game_object.h"

namespace velkor::ui {

/// The child objects that show a button's states.
struct ButtonVisuals {
  /// Takes the children "Up", "Down" and "Disabled" for those that the template hasn't set. Logs an error and returns
  /// false if there is neither an up nor a down visual.
  bool Find(const GameObject& button);
  /// Hides the other two.
  void ShowOnly(const Ref<GameObject>& visual) const;
  bool IsUsable() const { return up || down; }

  Ref<GameObject> up, down, disabled;
};
void Describe(Fields& f, ButtonVisuals& visuals);

}  // namespace velkor::ui
