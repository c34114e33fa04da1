#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "network/account/i_sign_in_flow.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/navigation/i_main_controller.h"

#include <cstdint>
#include <optional>
#include <utility>

namespace velkor::lobby {

/// Signs in a guest who wants a reward, and leads back to it. The sign-in restarts the game, so no screen can do this.
class RewardSignIn final {
 public:
  INJECT(RewardSignIn(CoroutineRunner& runner, network::ISignInFlow& signIn, sequencer::IActionRouter& actions,
                      const ui::IMainController& screens, const ui::IDialogQueueManager& dialogs))
      : signIn_(signIn), actions_(actions), screens_(screens), dialogs_(dialogs), tasks_(runner) {}

  void Start(int64_t offerId) { tasks_.Start(CoSignIn(offerId)); }
  /// The reward that the player signed in for, once.
  std::optional<int64_t> TakeOffer() { return std::exchange(offer_, std::nullopt); }

 private:
  Task<> CoSignIn(int64_t offerId) {
    co_await signIn_.Login("rewards");
    if (!signIn_.IsLoggedIn()) co_return;
    // As soon as the lobby is open, before the player taps anything else.
    co_await Until(
        [this] { return !screens_.IsTransitioning() && screens_.GetSubview() && dialogs_.AreDialogsFinished(); });
    offer_ = offerId;
    actions_.StartAction(sequencer::EventActionPreset::Rewards);
  }

  network::ISignInFlow& signIn_;
  sequencer::IActionRouter& actions_;
  const ui::IMainController& screens_;
  const ui::IDialogQueueManager& dialogs_;
  std::optional<int64_t> offer_;
  TaskScope tasks_;
};

}  // namespace velkor::lobby
