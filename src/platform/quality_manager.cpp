/*
 * Keeps the quality level and the frame rate, and applies the frame rate to the frame loop. The
 * constructor picks the level by memory and restores the stored power-saving choice. If no
 * automatic choice was made yet, it waits for the initial load and lets the client's configuration
 * decide. Changes of rate pass through `SetCurrentFrameRate`, which skips repeated values.
 */
#include "platform/quality_manager.h"

#include "base/log/log.h"
#include "config/client_meta_config.h"
#include "config/configs_map.h"
#include "engine/content.h"
#include "engine/device/device.h"
#include "engine/draw/drawing.h"
#include "engine/draw/resources.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "platform/native_bridge.h"

#include <string>
#include <utility>

namespace velkor::platform {
namespace {

using Key = PlayerPrefsKey;

constexpr int kFullFrameRate = 60;

}  // namespace

QualityManager::QualityManager(CoroutineRunner& runner, FrameLoop& frames, EventManager& events, PlayerPrefs& prefs,
                               config::ConfigsMap& configs, Scene& scene, Device& device, NativeBridge& bridge,
                               Named<Logger, "QUALITY"> log)
    : frames_(frames), prefs_(prefs), configs_(configs), scene_(scene), device_(device), log_(log), tasks_(runner) {
  SetCurrentQuality(HasMemoryForLargeArt(bridge.Info()) ? Quality::Highest : Quality::Lowest);
  // Must come before the power-saving choice. With a stored 0, `SetPowerSaving` sees no change and
  // sets no rate, so the 60 comes from here; with a stored 1 the rate goes to 60 and then to 30.
  SetCurrentFrameRate(kFullFrameRate);
  SetPowerSaving(prefs.GetInt(Key::PlayerPrefs_PowerSavingOn) != 0);
  if (!prefs.HasKey(Key::PlayerPrefs_PowerSavingOn)) prefs.SetInt(Key::PlayerPrefs_PowerSavingOn, 0);
  // The key marks that the automatic choice was made, whatever it was. Once it exists, later
  // starts leave the player's setting alone.
  if (!prefs.HasKey(Key::PlayerPrefs_AutoPowerSaveSet)) {
    loaded_ = events.initialLoadCompleteSignal.AddOnce([this] { tasks_.Start(CoChooseForNewPlayer()); });
  }
}

void QualityManager::SetCurrentQuality(Quality quality) {
  // The requested value is recorded even if it names no level, so asking for the same value again
  // does nothing and logs no second error.
  if (std::exchange(currentQuality_, quality) == quality) return;
  const std::string_view name = EnumName(quality);
  // A value outside the enum has no name and is shown as its number. For 150, the text is "150",
  // the error is logged and `level_` keeps the last valid level.
  const std::string text = name.empty() ? std::to_string(static_cast<int>(quality)) : std::string(name);
  if (name.empty() || quality == Quality::Unknown) {
    log_.Error("Quality {} not found!", text);
  } else {
    level_ = quality;
  }
  log_.Info("Apply Quality: {}, QualityLevel: {}", text, EnumName(level_));
  LogScreen();
}

/// The engine always draws at the screen's full resolution. The texture limit is 1 with the small art, else 0.
void QualityManager::LogScreen() const {
  const Screen screen = scene_.System<Drawing>().GetScreen();
  // Either too little memory or a screen that uses the small folder is enough for the small art.
  const bool hasSmallArt = !HasMemoryForLargeArt(device_.Info()) || ArtFolderFor(screen) == "small";
  log_.Info("Apply Screen: {}X{}, AspectRatio: {:.3f}, DPI: {}, DPIScaling: 1, TextureLimit: {}", screen.width,
            screen.height, static_cast<double>(screen.width) / screen.height, device_.DotsPerInch(),
            hasSmallArt ? 1 : 0);
}

void QualityManager::SetPowerSaving(bool isOn) {
  // Acts only on a change, so repeating the current mode doesn't override a rate that was set
  // directly.
  if (std::exchange(isPowerSaving_, isOn) != isOn) SetCurrentFrameRate(isOn ? 30 : kFullFrameRate);
}

void QualityManager::SetCurrentFrameRate(int rate) {
  // The range test comes first, so a rejected rate never reaches `frameRate_`. A rate of 0 leaves
  // the old one both recorded and running.
  if (rate < 1 || std::exchange(frameRate_, rate) == rate) return;
  frames_.SetFramesPerSecond(rate);
  log_.Info("Apply FrameRate: {}", rate);
}

void QualityManager::TogglePowerSaving() {
  SetPowerSaving(!isPowerSaving_);
  // Stored after the switch, so this is the new state: 1 for power saving, 0 for full rate.
  prefs_.SetInt(Key::PlayerPrefs_PowerSavingOn, isPowerSaving_);
  log_.Info("PowerSaving Toggle: {}", isPowerSaving_ ? "True" : "False");
  prefs_.Save();
}

/// Once for each installation.
Task<> QualityManager::CoChooseForNewPlayer() {
  const auto meta = co_await configs_.GetYendraConfig<config::ClientMetaConfig>(config::ConfigKeys::ClientMeta);
  // Leaves the mark unset, so the next start tries again.
  if (!meta) co_return;
  const std::string& mode = meta->firstTimePowerMode;
  // Any other mode keeps the current setting, and is still marked as decided below.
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
