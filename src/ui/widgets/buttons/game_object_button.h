#pragma once

#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/buttons/button_visuals.h"

namespace velkor::ui {

/// A button that shows one of its children "Up", "Down" and "Disabled".
class GameObjectButton : public BaseButton {
 protected:
  void SetupDerivedButton() override;
  void ButtonUp(bool isPlayingSound, bool isFiringEvent) override;
  void ButtonDown(bool isPlayingSound, bool isFiringEvent) override;
  void ButtonDisabled() override;

  /// Replaces the visuals and shows the one of the current state.
  void SetVisuals(const ButtonVisuals& visuals);

 private:
  friend void Describe(Fields& f, GameObjectButton& button);
  void ShowState() const;

  ButtonVisuals visuals_;
};
void Describe(Fields& f, GameObjectButton& button);

}  // namespace velkor::ui
