#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"

#include <cstdint>

namespace velkor::platform {

enum class Quality : int32_t { Unknown = -1, Lowest = 100, Low = 200, Medium = 210, High = 300, Highest = 500 };
ENUM_NAMES(Quality, Unknown, Lowest, Low, Medium, High, Highest)

/// The quality level, chosen by the device's memory, and the frame rate: 60, or 30 in power-saving mode.
///
/// The engine's only quality setting is the size of the art. `AddContent` chooses that at start-up by the same memory
/// test, so a later change of the level is recorded and logged but doesn't reload the art.
class QualityManager {
 public:
  INJECT(QualityManager(CoroutineRunner& runner, FrameLoop& frames, EventManager& events, PlayerPrefs& prefs,
                        config::ConfigsMap& configs, Scene& scene, Device& device, NativeBridge& bridge,
                        Named<Logger, "QUALITY"> log));

  Quality CurrentQuality() const { return currentQuality_; }
  /// A value that names no level is logged as an error and leaves the level as it is.
  void SetCurrentQuality(Quality quality);

  bool IsPowerSavingEnabled() const { return isPowerSaving_; }
  /// The player's choice, which is remembered.
  void TogglePowerSaving();
  int CurrentFrameRate() const { return frameRate_; }
  /// Ignores rates below 1.
  void SetCurrentFrameRate(int rate);

 private:
  void LogScreen() const;
  void SetPowerSaving(bool isOn);
  Task<> CoChooseForNewPlayer();

  FrameLoop& frames_;
  PlayerPrefs& prefs_;
  config::ConfigsMap& configs_;
  Scene& scene_;
  Device& device_;
  Logger& log_;
  Quality currentQuality_ = Quality::Unknown;
  Quality level_ = Quality::Unknown;  // the last valid one
  int frameRate_ = -1;                // none applied yet
  bool isPowerSaving_ = false;
  Subscription loaded_;
  TaskScope tasks_;
};

}  // namespace velkor::platform
