/*
 * Keeps the vibration switch as an integer preference and reads it afresh on every call, so a
 * toggle already counts for the very next vibration.
 */
#include "ui/sound/vibration_manager.h"

#include "engine/device/device.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::ui {

namespace {

constexpr PlayerPrefsKey kKey = PlayerPrefsKey::PlayerPrefs_VibrationOn;

}  // namespace

VibrationManager::VibrationManager(PlayerPrefs& prefs, Device& device) : prefs_(prefs), device_(device) {
  if (!prefs.HasKey(kKey)) prefs.SetInt(kKey, 1);
}

bool VibrationManager::IsVibrationEnabled() const { return prefs_.GetInt(kKey, 1) != 0; }

void VibrationManager::ToggleVibration() {
  prefs_.SetInt(kKey, IsVibrationEnabled() ? 0 : 1);
  // Comes after the new value is stored, so turning it off stays silent.
  Vibrate();
}

void VibrationManager::Vibrate() {
  if (IsVibrationEnabled()) device_.Vibrate();
}

}  // namespace velkor::ui
