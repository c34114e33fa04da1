/*
 * Answers each dialog request by passing a label and one action to Show. Where a dialog offers
 * both retry and cancel, retry is kept and cancel is dropped, so a caller such as MobileServer
 * goes on trying with no player present.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "network/forward.h"
#include "network/i_network_error_handler.h"

#include <string_view>
#include <utility>

namespace velkor::network {

/// For contexts without dialogs: logs what it would show, and after a while chooses for the player.
class LoggedNetworkErrors final : public INetworkErrorHandler {
 public:
  INJECT(LoggedNetworkErrors(CoroutineRunner& runner, Named<Logger, "DIALOG"> log)) : log_(log), tasks_(runner) {}

  void ShowNetworkTimeoutDialog(Action retry, Action) override { Show("timeout", std::move(retry)); }
  void ShowNetworkErrorDialog(Action dismissed) override { Show("error", std::move(dismissed)); }
  void ShowNetworkUnreachableDialog(Action retry, Action) override { Show("unreachable", std::move(retry)); }
  void ShowCoreUserForgottenDialog(Action dismissed) override { Show("account forgotten", std::move(dismissed)); }
  void ShowSignInNeededDialog(Action retry) override { Show("sign-in needed", std::move(retry)); }
  // The action is empty because nobody waits for an answer; CoChoose tests for that, as calling an
  // empty std::function throws.
  void ShowRequestFailedNotice(bool) override { Show("request failed", {}); }

 private:
  // Requests aren't merged: two within three seconds start two waits, and each runs its own
  // action.
  void Show(std::string_view dialog, Action action);

  Logger& log_;
  TaskScope tasks_;
};

}  // namespace velkor::network
