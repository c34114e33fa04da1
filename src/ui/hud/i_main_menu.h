#pragma once

#include "ui/forward.h"

namespace velkor::ui {

/// What the HUD needs of the component on "MenuUI" of its item "MainMenu".
class IMainMenu {
 public:
  virtual ~IMainMenu() = default;
  /// Once, when the HUD is built. Touches on the button count as inside the menu; its child "AlertBadge" is the badge.
  virtual void SetMenuButton(GameObject& button) = 0;
  /// Opens or closes it.
  virtual void OnPopMenu() = 0;
  /// Closes it, if it is open or opening.
  virtual void Reset() = 0;
};

}  // namespace velkor::ui
