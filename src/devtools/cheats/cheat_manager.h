#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "devtools/cheats/cheat_panel.h"
#include "devtools/cheats/i_cheat_manager.h"
#include "devtools/forward.h"
#include "engine/scene/ref.h"

#include <utility>

namespace velkor::devtools {

class DebugOverlays;

/// Opens the cheat panel and the overlays at their hot keys, and runs the cheats that outlive the panel.
class CheatManager final : public ICheatManager {
 public:
  using Dependencies = Uses<CheatPanel::Dependencies, config::ConfigsMap, player::ContentUnlockCheat, DebugOverlays,
                            Device, EventManager>;

  INJECT(CheatManager(CoroutineRunner& runner, Dependencies services, Scene& scene, PlayerPrefs& prefs,
                      Named<Logger, "CHEAT"> log));

  /// Does nothing until the game has loaded.
  void ShowCheatPanel() override;
  void ClearCheatPanel() override;

  /// Whether all games and features are open, whatever the player's level. It is remembered.
  bool IsContentUnlocked() const;
  void SetContentUnlocked(bool isUnlocked);

  TaskHandle Run(Task<> cheat) { return tasks_.Start(std::move(cheat)); }

 private:
  void HandleKeys(const Input& input);
  void HandleTouches(const Input& input);
  Task<> CoCheckTriggers();

  Dependencies services_;
  PlayerPrefs& prefs_;
  Logger& log_;
  bool isLoaded_ = false;
  int mostFingers_ = 0;  // since the screen was last untouched
  Ref<CheatPanel> panel_;
  TaskScope tasks_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::devtools
