#pragma once

#include "base/async/subscription.h"
#include "games/core/context/game_sub_view_hooks.h"

namespace velkor::slots {

/// What a slot does when its screen appears and goes: the UI lock, the back button, the session, and its sounds.
class BasicSlotsSubViewHooks final : public games::GameSubViewHooks {
 public:
  INJECT(BasicSlotsSubViewHooks(Services& services)) : GameSubViewHooks(services) {}

  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override;
  void OnViewWillAppear() override;
  void OnViewWillDisappear() override;

 private:
  void GoBack() const;

  Subscription backButton_, closing_;
};

}  // namespace velkor::slots
