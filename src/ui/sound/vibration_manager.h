#pragma once

#include "base/reflect/inject.h"
#include "ui/forward.h"

namespace velkor::ui {

/// The player's vibration setting, which is on at first, and a vibration that respects it.
class VibrationManager {
 public:
  INJECT(VibrationManager(PlayerPrefs& prefs, Device& device));

  bool IsVibrationEnabled() const;
  /// Turning it on vibrates once.
  void ToggleVibration();
  void Vibrate();

 private:
  PlayerPrefs& prefs_;
  Device& device_;
};

}  // namespace velkor::ui
