#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/auth/social_auth_flow_controller.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/navigation/i_main_controller.h"

#include <cstdint>
#include <optional>
#include <utility>

namespace velkor::lobby {

/// Leads a guest who signs in for a reward or for the wallet back to it. The sign-in restarts the game, so no screen
/// can do this.
class RewardSignIn final {
 public:
  INJECT(RewardSignIn(CoroutineRunner& runner, social::ISocialAuthFlowController& signIn,
                      sequencer::IActionRouter& actions, const ui::IMainController& screens,
                      const ui::IDialogQueueManager& dialogs))
      : signIn_(signIn), actions_(actions), screens_(screens), dialogs_(dialogs), tasks_(runner) {
    listeners_ += signIn.LoginAttemptedSignal().AddListener([this] { isForWallet_ = false; });
    listeners_ += signIn.LoginSuccessSignal().AddListener([this] {
      if (std::exchange(isForWallet_, false)) tasks_.Start(CoOpen(sequencer::EventActionPreset::Wallet));
    });
  }

  void Start(int64_t offerId) { tasks_.Start(CoSignIn(offerId)); }
  /// The sign-in that has just begun is for the wallet.
  void OpenWalletAfterwards() { isForWallet_ = true; }
  /// The reward that the player signed in for, once.
  std::optional<int64_t> TakeOffer() { return std::exchange(offer_, std::nullopt); }

 private:
  Task<> CoSignIn(int64_t offerId) {
    co_await signIn_.Login("rewards");
    if (!signIn_.IsLoggedIn()) co_return;
    offer_ = offerId;
    co_await CoOpen(sequencer::EventActionPreset::Rewards);
  }
  /// As soon as the lobby is open, before the player taps anything else.
  Task<> CoOpen(sequencer::EventActionPreset screen) {
    co_await Until(
        [this] { return !screens_.IsTransitioning() && screens_.GetSubview() && dialogs_.AreDialogsFinished(); });
    actions_.StartAction(screen);
  }

  social::ISocialAuthFlowController& signIn_;
  sequencer::IActionRouter& actions_;
  const ui::IMainController& screens_;
  const ui::IDialogQueueManager& dialogs_;
  std::optional<int64_t> offer_;
  bool isForWallet_ = false;
  TaskScope tasks_;
  Subscriptions listeners_;
};

}  // namespace velkor::lobby
