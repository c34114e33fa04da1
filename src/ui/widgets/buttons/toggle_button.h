#pragma once

#include "ui/widgets/buttons/game_object_button.h"

#include <string_view>

namespace velkor::ui {

/// A switch that each press flips. Its children "active" and "inactive" each hold the visuals "up", "down" and
/// "disabled".
class ToggleButton : public GameObjectButton {
 public:
  bool IsButtonActive() const { return isButtonActive_; }
  void SetButtonActive(bool state, bool isFiringToggleEvent);
  /// With the new state.
  ReadOnlySignal<bool>& ButtonToggledEvent() { return toggledEvent_; }

 protected:
  void SetupDerivedButton() override;
  void ButtonPressed(bool isPlayingSound, bool isFiringEvent) override;
  virtual void OnButtonActiveChanged() {}

 private:
  friend void Describe(Fields& f, ToggleButton& button);

  struct Look {
    /// Looks up all parts anew if the template has left any unset.
    void Find(const GameObject& button, std::string_view name);
    Ref<GameObject> container;
    ButtonVisuals visuals;
  };

  void ToggleVisual();

  bool isButtonActive_ = false;
  Look inactive_, active_;
  Signal<bool> toggledEvent_;
};
void Describe(Fields& f, ToggleButton& button);

}  // namespace velkor::ui
