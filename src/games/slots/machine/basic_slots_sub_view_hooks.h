#pragma once

#include "base/async/subscription.h"
#include "framework/source.h"
#include "games/core/context/game_sub_view_hooks.h"
#include "games/forward.h"

namespace velkor::slots {

class BasicSlotsController;
class SpinLoop;

/// What a slot does when its screen appears and goes: the UI lock, the back button, the session, and its sounds.
class BasicSlotsSubViewHooks final : public games::GameSubViewHooks {
 public:
  using Dependencies =
      Uses<GameSubViewHooks::Dependencies, BasicSlotsController, ContextDestroyedSignal,
           ISource<sequencer::EventAction>, sequencer::IActionRouter, ui::IMainView, PlayerPrefs,
           sequencer::PresetEventActionLoader, games::ServerGameId, SlotOptions, ui::SoundManager, SpinLoop>;

  INJECT(BasicSlotsSubViewHooks(Dependencies services)) : GameSubViewHooks(services), services_(services) {}

  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override;
  void OnViewWillAppear() override;
  void OnViewWillDisappear() override;

 private:
  void GoBack() const;

  Dependencies services_;
  Subscription backButton_, closing_;
};

}  // namespace velkor::slots
