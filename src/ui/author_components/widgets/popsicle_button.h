#pragma once

#include "base/async/signal.h"
#include "ui/widgets/gradient_controller.h"

#include <optional>
#include <string>

namespace velkor::ui {

/// Accompanies a `ScalingButton` on a pop-slide bar: its lock, highlight and colours. The button sends "OnAutoSpin".
class PopsicleButton final : public Component {
 public:
  /// With the button's message string.
  ReadOnlySignal<std::string>& ClickReceived() { return clickReceived_; }
  void SetClickable(bool isClickable) { isClickable_ = isClickable; }
  void OnAutoSpin(const std::string& spinString);

  bool ShowsLock() const { return showsLock_; }
  void ShowLock(bool show);
  void ShowHighlight(bool show);

  bool IsLocked() const { return isLocked_; }
  void SetLocked() { SetState(true, lockedColor); }
  void SetUnlocked() { SetState(false, unlockedColor); }
  void SetActive() { SetState(false, activeColor); }
  /// From top to bottom.
  void SetGradient(ColorGradient colors);
  /// `message` becomes the button's message string.
  void SetText(std::string text, std::optional<std::string> message = {});

  int unlockLevel = 0, index = 0;
  ColorGradient activeColor, lockedColor, unlockedColor;

 private:
  friend void Describe(Fields& f, PopsicleButton& button);
  void SetState(bool isLocked, ColorGradient colors);

  Ref<GradientController> gradient_;
  Ref<GameObject> lockObject_, highlight_;
  bool showsLock_ = true, isClickable_ = false, isLocked_ = false;
  Signal<std::string> clickReceived_;
};

}  // namespace velkor::ui
