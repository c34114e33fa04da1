/*
 * Turns keys or touches into opening the cheat panel and toggling the debug overlays. Input is
 * polled in LateUpdate from construction on, but ShowCheatPanel waits for the initial load signal,
 * which also applies the stored content unlock and starts a check of the trigger document. The
 * panel destroys itself on closing, so panel_ is tested before each use.
 */
#include "devtools/cheats/cheat_manager.h"

#include "base/log/log.h"
#include "config/configs_map.h"
#include "devtools/cheats/cheat_trigger_config.h"
#include "devtools/overlays/debug_overlays.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "player/content_unlock_cheat.h"

namespace velkor::devtools {
namespace {

constexpr const char* kUnlockContentKey = "Cheat_LockContent";

}  // namespace

CheatManager::CheatManager(CoroutineRunner& runner, Dependencies services, Scene& scene, PlayerPrefs& prefs,
                           Named<Logger, "CHEAT"> log)
    : services_(services), prefs_(prefs), log_(log), tasks_(runner) {
  // Registers what the tabs look up before a panel exists, as their own code first runs in
  // CheatPanel::Build.
  CheatPanel::AddChecks(services);
  services.Get<config::ConfigsMap>().PreloadConfigWithKey(config::ConfigKeys::CheatTrigger);
  // The listeners capture this. subscriptions_ is declared last in the class and so destroyed
  // first, before the members they use.
  subscriptions_ += services.Get<EventManager>().initialLoadCompleteSignal.AddListener([this] {
    isLoaded_ = true;
    services_.Get<player::ContentUnlockCheat>().Set(IsContentUnlocked());
    tasks_.Start(CoCheckTriggers());
  });
  const bool isHandheld = services.Get<Device>().Info().IsPhoneOrTablet();
  subscriptions_ +=
      scene.Frames().At(FrameStep::LateUpdate).AddListener([this, isHandheld, &input = scene.System<Input>()] {
        isHandheld ? HandleTouches(input) : HandleKeys(input);
      });
}

void CheatManager::ShowCheatPanel() {
  if (isLoaded_ && !panel_) panel_ = CheatPanel::Create(services_);
}

void CheatManager::ClearCheatPanel() {
  if (panel_) panel_->Close();
}

bool CheatManager::IsContentUnlocked() const { return prefs_.GetInt(kUnlockContentKey) != 0; }

void CheatManager::SetContentUnlocked(bool isUnlocked) {
  prefs_.SetInt(kUnlockContentKey, isUnlocked);
  prefs_.Save();
  services_.Get<player::ContentUnlockCheat>().Set(isUnlocked);
}

void CheatManager::HandleKeys(const Input& input) {
  const bool isControlHeld = input.IsHeld(Key::LeftControl);
  // A key that types a character must not act while a text field of the panel has the focus. The
  // Control combinations skip this test.
  const auto wasTyped = [&](Key key) { return input.WasReleased(key) && !(panel_ && panel_->HasInputFocus()); };
  if (wasTyped(Key::Keypad0) || (isControlHeld && input.WasReleased(Key::F1))) {
    panel_ ? ClearCheatPanel() : ShowCheatPanel();
  } else if (wasTyped(Key::Backslash)) {
    // Backslash opens the panel but doesn't close it, unlike the keys above.
    ShowCheatPanel();
  }
  if (wasTyped(Key::RightBracket) || (isControlHeld && input.WasReleased(Key::F2))) {
    services_.Get<DebugOverlays>().ToggleFPSCounterAndConsole();
  }
}

/// Two fingers count when they lift: three rarely land in the same frame.
void CheatManager::HandleTouches(const Input& input) {
  const int fingers = input.CountHeldTouches();
  if (fingers == 3) ShowCheatPanel();
  // Must come before the reset below. Counts of 1, 2, 1, 0 leave mostFingers_ at 2 and toggle the
  // overlays; 1, 2, 3, 0 leave it at 3 and don't.
  if (fingers == 0 && mostFingers_ == 2) services_.Get<DebugOverlays>().ToggleFPSCounterAndConsole();
  mostFingers_ = fingers == 0 ? 0 : std::max(mostFingers_, fingers);
}

Task<> CheatManager::CoCheckTriggers() {
  auto& configs = services_.Get<config::ConfigsMap>();
  const auto triggers = co_await configs.GetYendraConfig<CheatTriggerConfig>(config::ConfigKeys::CheatTrigger);
  if (!triggers) co_return;
  for (const CheatTriggerConfig::Cheat& cheat : triggers->cheats) {
    // The first incomplete cheat ends the check, whereas a keyA of None is logged and the loop
    // goes on.
    if (!cheat.action || !cheat.keys) {
      log_.Error("Fix {}, some stuff is null", "CheatTrigger");
      co_return;
    }
    if (cheat.keys->keyA == Key::None) log_.Error("Key :'{}' can't be 'None'", EnumName(cheat.keys->keyA));
  }
}

}  // namespace velkor::devtools
