#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"

namespace velkor {
class EventManager;
class FrameLoop;
class Logger;
class PlayerPrefs;
}  // namespace velkor
namespace velkor::config {
class ConfigsMap;
}

namespace velkor::platform {

/// How often a second the screen is drawn: 60 times, or 30 for players who want to spare their battery.
class QualityManager {
 public:
  INJECT(QualityManager(CoroutineRunner& runner, FrameLoop& frames, EventManager& events, PlayerPrefs& prefs,
                        config::ConfigsMap& configs, Named<Logger, "QUALITY"> log));

  bool IsPowerSavingEnabled() const { return isPowerSaving_; }
  /// The player's choice, which is remembered.
  void TogglePowerSaving();
  /// Ignores rates below 1.
  void SetCurrentFrameRate(int rate);

 private:
  void SetPowerSaving(bool isOn);
  Task<> CoChooseForNewPlayer();

  FrameLoop& frames_;
  PlayerPrefs& prefs_;
  config::ConfigsMap& configs_;
  Logger& log_;
  bool isPowerSaving_ = false;
  Subscription loaded_;
  TaskScope tasks_;
};

}  // namespace velkor::platform
