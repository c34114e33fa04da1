/*
 * Shows the dialogs through which failed network calls are retried. The public methods describe
 * their case in a Notice and pass it to Show, which creates a Prompt or adds the caller to the one
 * that exists. Open puts the Prompt on screen once the waiting alert is out of the way, and
 * Dismiss runs the actions of those who waited. The offline handler offers a cached local game
 * when the network is unreachable, and falls back to the plain dialog when it can't. The notice
 * about a failed request takes a separate path with its own token.
 */
#include "ui/dialogs/errors/network_error_handler.h"

#include "analytics/i_event_tracker.h"
#include "config/documents/yendra_device_cache.h"
#include "config/documents/yendra_model.h"
#include "config/i_asset_bundle_loader.h"
#include "framework/event_manager.h"
#include "network/transport/network_manager.h"
#include "player/balances_api_controller.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/dialog_analytics.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/sound/sound_manager.h"

#include <algorithm>
#include <string>
#include <utility>

namespace velkor::ui {

// Shared by the callbacks of one dialog, which own it; prompt_ merely observes it. The cancel
// callback sets isCancelled, and Dismiss reads it to choose between the two actions of each
// waiter.
struct NetworkErrorHandler::Prompt {
  struct Waiter {
    Action retry, cancel;
  };
  Notice notice;
  std::vector<Waiter> waiters = {};
  bool isCancelled = false;
};

// The second action is dropped, since this dialog has no cancel button.
void NetworkErrorHandler::ShowNetworkTimeoutDialog(Action retry, Action) {
  Show({"DIALOG/CONNECTION_TIMEOUT_TITLE", "DIALOG/CONNECTION_TIMEOUT_CONTENT"}, std::move(retry));
}

void NetworkErrorHandler::ShowNetworkErrorDialog(Action dismissed) {
  Show({"DIALOG/CONNECTION_ERROR_TITLE", "DIALOG/CONNECTION_ERROR_CONTENT"}, std::move(dismissed));
}

void NetworkErrorHandler::ShowNetworkUnreachableDialog(Action retry, Action) {
  Show({.title = "DIALOG/CONNECTION_MISSING_TITLE",
        .message = "DIALOG/CONNECTION_MISSING_CONTENT",
        .logsOpening = false},
       std::move(retry));
}

void NetworkErrorHandler::ShowCoreUserForgottenDialog(Action dismissed) {
  Show({.title = "DIALOG/CORE_USER_FORGOTTEN_TITLE",
        .message = "DIALOG/CORE_USER_FORGOTTEN_CONTENT",
        .ok = "META/UI_OK_BUTTON",
        .logsDismissal = false},
       std::move(dismissed));
}

void NetworkErrorHandler::ShowSignInNeededDialog(Action retry) {
  Show({.title = "DIALOG/SIGN_IN_NEEDED_TITLE",
        .message = "DIALOG/SIGN_IN_NEEDED_CONTENT",
        .ok = "META/UI_LOGIN_BUTTON",
        .logsOpening = false},
       std::move(retry));
}

/// Above the dialog in which the player has asked, but not above a loading screen.
void NetworkErrorHandler::ShowRequestFailedNotice(bool isConnectionLost) {
  // While an earlier notice waits or is open, another failure adds nothing. The value of the bool
  // is never read; what counts is whether the token is still alive.
  if (!notice_.expired()) return;
  const auto token = std::make_shared<bool>();
  notice_ = token;
  GenericDialog dialog;
  dialog.title = isConnectionLost ? "DIALOG/REQUEST_UNANSWERED_TITLE" : "DIALOG/REQUEST_FAILED_TITLE";
  dialog.message = isConnectionLost ? "DIALOG/REQUEST_UNANSWERED_CONTENT" : "DIALOG/REQUEST_FAILED_CONTENT";
  dialog.ok = "META/UI_OK_BUTTON";
  // An empty callback whose capture matters: it keeps the token alive as long as the dialog's data
  // exists. Without it the token would die on return, and each further failure would queue another
  // notice.
  dialog.shown = [token](Dialog&) {};
  // PURCHASE is 5. A change of screen holds back what is below WARNING (9), so the notice waits
  // for it; the other claims hold back what is below 5, so they let it through.
  services_.Get<ILegacyDialogFactory>().ShowDialog(DialogPriority::PURCHASE, dialog);
}

void NetworkErrorHandler::Show(Notice notice, Action retry, Action cancel) {
  std::shared_ptr<Prompt> prompt = prompt_.lock();
  std::function<void()> open;
  // Only the first caller's notice is used. If a timeout is reported while the connection error
  // dialog is up, its text is discarded and just its actions join the waiters.
  if (!prompt) {
    // With nothing to retry, the button says OK, whatever the notice asked for.
    if (!retry) notice.ok = "META/UI_OK_BUTTON";
    prompt_ = prompt = std::make_shared<Prompt>(Prompt{std::move(notice)});
    services_.Get<ISlotsTutorialManager>().Reset();
    services_.Get<SoundManager>().StopAllLoopingSoundEffects();
    // Holds the Prompt while the alert is being hidden. prompt_ is weak, so without this capture
    // the waiters would be lost when Show returns.
    open = [this, prompt] { Open(prompt); };
  }
  prompt->waiters.push_back({std::move(retry), std::move(cancel)});
  // Sent after the waiter has joined, so that the dialog can't open without it. For a caller who
  // joins an existing Prompt, open is empty and the signal just hides the alert.
  services_.Get<EventManager>().hideWaitingAlertSignal.Dispatch(std::move(open));  // it would cover the dialog
}

void NetworkErrorHandler::Open(const std::shared_ptr<Prompt>& prompt) {
  const Notice& notice = prompt->notice;
  if (notice.logsOpening) LogNetworkDialog(services_.Get<analytics::IEventTracker>(), "e-CErr");
  // Used for both the bundled dialog and the built-in one, so they behave alike. Its captured
  // pointer is what keeps the Prompt and its waiters alive from here on.
  const auto fill = [this, prompt](Dialog& dialog) {
    dialog.SetTitle(true, std::string(prompt->notice.title));
    dialog.SetMessage(true, std::string(prompt->notice.message));
    dialog.SetOkText(true, std::string(prompt->notice.ok));
    if (prompt->notice.cancelled) dialog.SetCancelCallback([prompt](Dialog&) { prompt->isCancelled = true; });
    dialog.SetDismissedCallback([this, prompt] { Dismiss(*prompt); });
  };
  GenericDialog builtIn;
  builtIn.ok = notice.ok;
  if (notice.cancelled) builtIn.cancel = "META/UI_CANCEL_BUTTON";
  builtIn.hideCloseButton = true;
  builtIn.shown = fill;
  auto& dialogs = services_.Get<ILegacyDialogFactory>();
  // The last argument is the fallback for when the prefab can't be shown. It carries its own copy
  // of builtIn, and with it the Prompt, so the waiters survive the switch.
  dialogs.ShowDialogInAssetBundle(DialogPriority::ERROR, "main", std::string(notice.asset), fill,
                                  [&dialogs, builtIn] { dialogs.ShowDialog(DialogPriority::ERROR, builtIn); });
}

void NetworkErrorHandler::Dismiss(Prompt& prompt) {
  // Cleared before any action runs: a retry that fails at once then gets a new Prompt instead of
  // joining the one that is closing.
  prompt_.reset();
  bool hasRetried = false;
  // The list is emptied first, so the actions run once even if Dismiss were called again, and
  // nothing they do can change the list during the loop.
  for (const Prompt::Waiter& waiter : std::exchange(prompt.waiters, {})) {
    const Action& action = prompt.isCancelled ? waiter.cancel : waiter.retry;
    // A caller who joined without a cancel action is simply skipped when the player cancels.
    if (!action) continue;
    hasRetried = !prompt.isCancelled;
    action();
  }
  // isCancelled can be true only if the notice has a cancelled action, as Open sets the cancel
  // callback under that condition.
  if (prompt.isCancelled) prompt.notice.cancelled();
  if (hasRetried && prompt.notice.logsDismissal) LogNetworkDialog(services_.Get<analytics::IEventTracker>(), "e-NetD");
}

// This services_ hides the base member of the same name, which the base methods go on using.
// isInitialLoadComplete_ is declared before loaded_, so its default is in place before the
// listener can change it.
NetworkErrorOfflineHandler::NetworkErrorOfflineHandler(Dependencies services, EventManager& events)
    : NetworkErrorHandler(services),
      services_(services),
      loaded_(events.initialLoadCompleteSignal.AddOnce([this] { isInitialLoadComplete_ = true; })) {}

void NetworkErrorOfflineHandler::ShowNetworkUnreachableDialog(Action retry, Action cancel) {
  const auto& main = services_.Get<IMainController>();
  const sequencer::EventAction* screen = main.GetDestination();  // null during a restart, which needs the network
  if (!isInitialLoadComplete_ || !screen || !IsLocalGameCached()) {
    return NetworkErrorHandler::ShowNetworkUnreachableDialog(std::move(retry), {});
  }
  if (main.IsTransitioning() && screen->actionId == kLocalSlotsConfigId) {  // it opens without whatever else is missing
    if (cancel) cancel();
    return;
  }
  Show({.title = "DIALOG/CONNECTION_ERROR_TITLE",
        .message = "DIALOG/CONNECTION_ERROR_OFFLINE_CONTENT",
        .logsOpening = false,
        .asset = "prefabs/Dialogs/ConnectionErrorOfflineDialog",
        .cancelled = [this] { StartLocalGame(); }},
       std::move(retry), std::move(cancel));
}

// Each step needs the one before: the manifest must list the document, the device must hold the
// file for that entry, and the game's required bundles must all be cached. A game that requires
// none passes.
bool NetworkErrorOfflineHandler::IsLocalGameCached() const {
  const config::YendraManifestItem* document =
      services_.Get<config::YendraModel>().GetManifestItem(kLocalSlotsConfigId);
  if (!document || !services_.Get<config::YendraDeviceCache>().FindFile(kLocalSlotsConfigId, *document)) return false;
  const auto game = services_.Get<sequencer::GameManifestModel>().GetFromConfigId(kLocalSlotsConfigId);
  auto& bundles = services_.Get<config::IAssetBundleLoader>();
  return game && std::ranges::all_of(game->requiredBundles, [&](const auto& id) { return bundles.IsBundleCached(id); });
}

void NetworkErrorOfflineHandler::StartLocalGame() {
  sequencer::EventAction game;
  game.system = sequencer::EventActionSystem::Game;
  game.systemType = "LocalSlots";
  game.actionId = kLocalSlotsConfigId;
  game.isReroute = true;
  services_.Get<sequencer::IActionRouter>().StartAction(game);
  // Replaces an earlier wait, so starting the local game twice while offline leads to one fetch of
  // the balances.
  fetchingBalances_.Stop();
  fetchingBalances_ = services_.Get<CoroutineRunner>().Start(CoFetchBalancesWhenOnline());
}

/// The client has taken the stake of the cancelled call from its balance; the server may not have.
Task<> NetworkErrorOfflineHandler::CoFetchBalancesWhenOnline() {
  const auto& network = services_.Get<network::NetworkManager>();
  while (!network.IsReachable()) co_await RealSeconds(1);
  services_.Get<player::BalancesApiController>().GetBalances();
}

}  // namespace velkor::ui
