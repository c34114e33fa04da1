#pragma once

#include "base/async/started_task.h"
#include "base/async/subscription.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "network/i_network_error_handler.h"
#include "ui/forward.h"

#include <memory>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// One connection dialog at a time, shared by all who wait for it. However it is dismissed, it means "try again".
class NetworkErrorHandler : public network::INetworkErrorHandler {
 public:
  using Dependencies =
      Uses<EventManager, analytics::IEventTracker, ILegacyDialogFactory, ISlotsTutorialManager, SoundManager>;

  INJECT(NetworkErrorHandler(Dependencies services)) : services_(services) {}

  void ShowNetworkTimeoutDialog(Action retry, Action cancel) override;
  void ShowNetworkErrorDialog(Action dismissed) override;
  void ShowNetworkUnreachableDialog(Action retry, Action cancel) override;
  void ShowCoreUserForgottenDialog(Action dismissed) override;
  void ShowSignInNeededDialog(Action retry) override;
  void ShowRequestFailedNotice(bool isConnectionLost) override;

 protected:
  struct Notice {
    std::string_view title, message, ok = "META/UI_RETRY_BUTTON";
    bool logsOpening = true, logsDismissal = true;
    std::string_view asset = "prefabs/Dialogs/ConnectionErrorDialog";
    /// Gives it a cancel button. This runs after the waiters' cancel actions.
    Action cancelled = {};
  };
  void Show(Notice notice, Action retry, Action cancel = {});

  Dependencies services_;  // those of the dialogs need the network, which needs this

 private:
  struct Prompt;
  void Open(const std::shared_ptr<Prompt>& prompt);
  void Dismiss(Prompt& prompt);

  std::weak_ptr<Prompt> prompt_;  // owned by the dialog, so a dialog that is dropped drops its waiters
  std::weak_ptr<bool> notice_;    // lives as long as the notice waits or is open
};

/// With `OFFLINE_ENABLED`: a player without a network may play the local slot game instead, if the device has it.
class NetworkErrorOfflineHandler final : public NetworkErrorHandler {
 public:
  using Dependencies = Uses<NetworkErrorHandler::Dependencies, player::BalancesApiController, CoroutineRunner,
                            sequencer::GameManifestModel, sequencer::IActionRouter, config::IAssetBundleLoader,
                            IMainController, network::NetworkManager, config::YendraDeviceCache, config::YendraModel>;

  static constexpr std::string_view kLocalSlotsConfigId = "VureduvoLocalSlots";

  INJECT(NetworkErrorOfflineHandler(Dependencies services, EventManager& events));
  void ShowNetworkUnreachableDialog(Action retry, Action cancel) override;

 private:
  bool IsLocalGameCached() const;
  void StartLocalGame();
  Task<> CoFetchBalancesWhenOnline();

  Dependencies services_;
  bool isInitialLoadComplete_ = false;
  Subscription loaded_;
  TaskHandle fetchingBalances_;
};

}  // namespace velkor::ui
