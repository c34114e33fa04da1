#include "platform/quality_manager.h"

#include "base/log/log.h"
#include "config/client_meta_config.h"
#include "config/configs_map.h"
#include "engine/scene/frame_loop.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"

#include <string>

namespace velkor::platform {
namespace {

using Key = PlayerPrefsKey;

}  // namespace

QualityManager::QualityManager(CoroutineRunner& runner, FrameLoop& frames, EventManager& events, PlayerPrefs& prefs,
                               config::ConfigsMap& configs, Named<Logger, "QUALITY"> log)
    : frames_(frames), prefs_(prefs), configs_(configs), log_(log), tasks_(runner) {
  SetPowerSaving(prefs.GetInt(Key::PlayerPrefs_PowerSavingOn) != 0);
  if (!prefs.HasKey(Key::PlayerPrefs_PowerSavingOn)) prefs.SetInt(Key::PlayerPrefs_PowerSavingOn, 0);
  if (!prefs.HasKey(Key::PlayerPrefs_AutoPowerSaveSet)) {
    loaded_ = events.initialLoadCompleteSignal.AddOnce([this] { tasks_.Start(CoChooseForNewPlayer()); });
  }
}

void QualityManager::SetPowerSaving(bool isOn) {
  isPowerSaving_ = isOn;
  SetCurrentFrameRate(isOn ? 30 : 60);
}

void QualityManager::SetCurrentFrameRate(int rate) {
  if (rate < 1 || rate == frames_.FramesPerSecond()) return;
  frames_.SetFramesPerSecond(rate);
  log_.Info("Apply FrameRate: {}", rate);
}

void QualityManager::TogglePowerSaving() {
  SetPowerSaving(!isPowerSaving_);
  prefs_.SetInt(Key::PlayerPrefs_PowerSavingOn, isPowerSaving_);
  log_.Info("PowerSaving Toggle: {}", isPowerSaving_ ? "True" : "False");
  prefs_.Save();
}

/// Once for each installation.
Task<> QualityManager::CoChooseForNewPlayer() {
  const auto meta = co_await configs_.GetYendraConfig<config::ClientMetaConfig>(config::ConfigKeys::ClientMeta);
  if (!meta) co_return;
  const std::string& mode = meta->firstTimePowerMode;
  if (mode == "High" || mode == "Low") {
    SetPowerSaving(mode == "Low");
    prefs_.SetInt(Key::PlayerPrefs_PowerSavingOn, isPowerSaving_);
  }
  log_.Info("ClientMeta: {}", mode == "High"  ? "Auto set power mode OFF"
                              : mode == "Low" ? "Auto set power mode ON"
                                              : "Dont set power mode");
  prefs_.SetInt(Key::PlayerPrefs_AutoPowerSaveSet, 1);
}

}  // namespace velkor::platform
