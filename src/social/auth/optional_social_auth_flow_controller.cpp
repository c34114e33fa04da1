/*
 * Lets a player sign in at will, and brings the partner's login and the stored account into
 * agreement at the start. CoInit settles what was left from before, CoLogin adds an account, and
 * CoLogout returns to an anonymous one. Login and logout share `isBusy_`, and whichever comes
 * while it is set is dropped. CoConnect leaves its reply in `authResponse_` for CoLogin, which
 * shows the dialogs first and restarts the app after them.
 */
#include "social/auth/optional_social_auth_flow_controller.h"

#include "base/async/answer.h"
#include "base/log/log.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/account/anonymous_account_creater.h"
#include "network/account/player_resetter.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "social/auth/social_account_link.h"
#include "social/auth/social_analytics_tracker.h"
#include "social/auth/social_sdk_controller.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/currency_awards_dialog.h"

namespace velkor::social {
namespace {

constexpr const char* kConnecting = "ALERT/SOCIAL_CONNECT_FACEBOOK";

}  // namespace

OptionalSocialAuthFlowController::OptionalSocialAuthFlowController(
    ISocialSdkController& sdk, SocialAccountLink& account, const SocialAnalyticsTracker& analytics,
    ui::ILegacyDialogFactory& dialogFactory, ui::IDialogQueueManager& dialogQueue, ConfigManager& config,
    EventManager& events, network::NetworkManager& network, network::INetworkErrorHandler& dialogs,
    network::AnonymousAccountCreater& accounts, network::PlayerResetter& resetter, CoroutineRunner& runner,
    Named<Logger, "SOCIAL"> log)
    : sdk_(sdk),
      account_(account),
      analytics_(analytics),
      dialogFactory_(dialogFactory),
      dialogQueue_(dialogQueue),
      config_(config),
      events_(events),
      network_(network),
      dialogs_(dialogs),
      accounts_(accounts),
      resetter_(resetter),
      log_(log),
      tasks_(runner) {}

// Doesn't ask whose account it is, because CoInit replaces one that belongs to another user.
bool OptionalSocialAuthFlowController::IsLoggedIn() const { return account_.IsLoggedIn(); }

const SocialUser* OptionalSocialAuthFlowController::GetCurrentUser() const { return sdk_.GetPlayerProfile(); }

void OptionalSocialAuthFlowController::ReportSdkSuccess() {
  const std::string token = sdk_.GetSDKAccessToken();
  // At most one of the two outcomes goes on dispatching by itself. A success after a failure stops
  // the failure first, and ReportFailure does the reverse.
  loginFailure_.StopAutoDispatching();
  loginSdkSuccess_.Dispatch(token);
  loginSdkSuccess_.StartAutoDispatching(token);
}

void OptionalSocialAuthFlowController::ReportFailure() {
  analytics_.LogConnectFailed();
  loginSdkSuccess_.StopAutoDispatching();
  loginFailure_.Dispatch();
  loginFailure_.StartAutoDispatching();
}

Task<> OptionalSocialAuthFlowController::CoInit() {
  while (!network_.IsReachable()) {
    log_.Error("NO CONNECTION");
    Answer<> retry;
    dialogs_.ShowNetworkUnreachableDialog(retry.Giver(), {});
    const bool isAsked = (co_await retry).has_value();
    // An answer tries again at once. Without one, a second passes, so a dialog that can't be shown
    // doesn't make the loop spin.
    co_await RealSeconds(isAsked ? 0 : 1);
  }
  co_await sdk_.InitSDK();

  if (account_.IsLoggedIn()) {
    co_await sdk_.LoadPlayerProfile();
    const bool isKnown = sdk_.GetPlayerProfile() != nullptr;
    // Only a loaded profile can show that the account is someone else's. Without one the account
    // is kept and gets the token.
    if (isKnown && account_.IsOfAnotherUser()) {
      co_await CoOpenAccountOfAnotherUser();
    } else {
      account_.UpdateToken();
    }
    // Without a profile this falls through to the failure below, although the account stays logged
    // in.
    if (isKnown) co_return ReportSdkSuccess();
  } else if (sdk_.IsLoggedIntoSdk()) {
    // The partner knows a player but no account is stored, so the partner is logged out and both
    // sides agree again.
    co_await sdk_.LogoutSDK();
  } else if (sdk_.KnowsLoginState()) {
    // Only when the partner is sure that nobody is logged in. While it can't tell, the account is
    // left alone.
    account_.Leave();
  }
  // Dispatched once and without ReportFailure: nobody tried to sign in, so no failed attempt is
  // logged or repeated to listeners.
  loginFailure_.Dispatch();
}

/// Nothing else would do: the stored account isn't this user's, and the server refuses it.
Task<> OptionalSocialAuthFlowController::CoOpenAccountOfAnotherUser() {
  SocialAccountLink::Reply reply = co_await account_.CoOpenAccount();
  while (!reply) {
    Answer<> dismissed;
    dialogs_.ShowNetworkErrorDialog(dismissed.Giver());
    // A dialog without an answer costs a second, so the loop can't ask the server without a pause.
    if (!co_await dismissed) co_await RealSeconds(1);
    // A 403 divides to 4 and renews both token and profile. A 500 gives 5, and the same request is
    // repeated.
    if (reply.status / 100 == 4) {  // the user or the token may have been wrong
      co_await sdk_.RefreshToken();
      // The account is opened with the partner's user as well, so a new token alone might not do.
      co_await sdk_.LoadPlayerProfile();
    }
    reply = co_await account_.CoOpenAccount();
  }
  // Waits for the server's yes, so the local data survives for as long as the account is refused.
  if (reply->hasChangedAccount) resetter_.Reset();
}

TaskHandle OptionalSocialAuthFlowController::Login(std::string origin) {
  // Dispatched for each request, even one that CoLogin drops because another is running.
  loginAttempted_.Dispatch();
  return tasks_.Start(CoLogin(std::move(origin)));
}

Task<> OptionalSocialAuthFlowController::CoLogin(std::string origin) {
  if (isBusy_) co_return;
  if (!network_.IsReachable()) {
    log_.Error("NO CONNECTION");
    dialogs_.ShowNetworkUnreachableDialog({}, {});
    co_return;
  }
  // Nothing is awaited between the test at the top and this line, so two logins can't both get
  // past it.
  isBusy_ = true;
  // Clears the flag on every way out, including an exception. It isn't const because the
  // successful path ends it early.
  Subscription busy([this] { isBusy_ = false; });
  ui::WaitingAlertScope alert(events_);
  co_await alert.CoShow(kConnecting);
  co_await sdk_.InitSDK();
  // Asked only after the SDK has started. A player who is already signed in gets neither an
  // attempt in the log nor an outcome event.
  if (IsLoggedIn()) co_return;

  analytics_.LogConnectAttempt(origin);
  // A former response must not pass for the result of this attempt.
  authResponse_.reset();
  bool isConnected = false;
  try {
    isConnected = co_await CoConnect(alert);
  } catch (const std::exception& error) {
    // An exception becomes a plain failure, so the listeners hear of it and the alert is hidden
    // below.
    log_.Error(error, "The player can't be signed in:");
  }
  if (!isConnected) {
    ReportFailure();
    co_await alert.CoHide();
    // A failure that the player already knows of, such as their own cancelling, needs no dialog.
    if (!sdk_.IsLoginFailureKnown()) ShowFailureDialog();
    co_return;
  }

  // Filled whenever CoConnect returns true. The copy stays valid if another login clears the field
  // during the waits below.
  const network::AuthResponse response = *authResponse_;
  ReportSdkSuccess();
  dialogQueue_.DismissAllDialogs();
  // What the old account's screen still asks for waits, and goes with the screen.
  const auto oldScreen =
      std::make_shared<Subscription>(dialogQueue_.SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::ScreenChange));
  analytics_.LogConnectSuccess(response);
  ShowSignedInDialogs(response.creditsAwarded);
  co_await alert.CoHide();
  // The player gets to read the dialogs before the restart takes the screen away.
  co_await Until([this] { return !dialogQueue_.IsDialogDue(); });
  // Ended before the restart, so a login or logout that comes during it isn't dropped.
  busy.End();
  co_await events_.restartAppWithLoadAndStartup.Dispatch([this, oldScreen, hasMoved = response.hasChangedAccount] {
    oldScreen->End();  // the start may ask for the player's age
    // The reset waits for the restart to call it, so the old screen doesn't run on with data that
    // is gone.
    if (hasMoved) resetter_.Reset();
    return TaskHandle();
  });
  // Comes last, after the restart, while the SDK's success was already told before the dialogs.
  loginSuccess_.Dispatch();
}

void OptionalSocialAuthFlowController::ShowSignedInDialogs(Decimal creditsAwarded) {
  const std::string bundle = ui::MainDialogBundle(config_.Config());
  const auto doWithout = [] {};  // before the lobby there are no bundles yet
  dialogFactory_.ShowDialogInAssetBundle(ui::DialogPriority::WARNING, bundle, "FacebookDeviceSyncedDialog", {},
                                         doWithout);
  // An account without a bonus gets only the first dialog. A negative amount is treated like none.
  if (creditsAwarded.Sign() <= 0) return;
  dialogFactory_.ShowDialogInAssetBundle(
      ui::DialogPriority::WARNING, bundle, "CurrencyAwardsDialog",
      [creditsAwarded](ui::Dialog& dialog) {
        constexpr auto kReason = network::DeltaReason::FacebookAssociation;
        network::Balances award;
        // The dialog shows balances, so the award is wrapped as one: 5000 credits become a single
        // delta of 5000.
        award.deltas.push_back({creditsAwarded.ToInteger<int64_t>(), network::DeltaCurrencyType::Credits, kReason, {}});
        dialog.SetTitle(true, "DIALOG/FACEBOOK_CHIPS_BONUS_TITLE");
        // A dialog without this component still opens, with its title but no amounts.
        if (auto* awards = dialog.GetComponent<ui::CurrencyAwardsDialog>()) awards->SetBalances(award, kReason);
      },
      doWithout);
}

void OptionalSocialAuthFlowController::ShowFailureDialog() {
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/SIGN_IN_FAILED_TITLE";
  dialog.message = "DIALOG/SIGN_IN_FAILED_CONTENT";
  dialog.ok = "META/UI_OK_BUTTON";
  // A generic dialog needs no name from the bundle, so it also suits a login before the lobby.
  dialogFactory_.ShowDialog(ui::DialogPriority::WARNING, dialog);
}

// Goes through the partner's login, the profile and the account, and stops at the first that
// fails. Each step is logged as it succeeds, so the analytics show how far an attempt came.
Task<bool> OptionalSocialAuthFlowController::CoConnect(ui::WaitingAlertScope& alert) {
  co_await sdk_.LoginSDK();
  if (!sdk_.IsLoggedIntoSdk()) co_return false;
  alert.Show(kConnecting);  // the partner's question may have replaced it
  analytics_.LogSdkSuccess();
  co_await sdk_.LoadPlayerProfile();
  // A profile from an earlier player could still be there, so it has to match the current user.
  if (!sdk_.HasProfileOfCurrentUser()) co_return false;
  analytics_.LogProfileSuccess();

  auto reply = co_await account_.CoOpenAccount();
  if (!reply) {
    // A status of 403 is logged as "403" and the text. Status 0 leaves the number out, and the
    // text follows a space.
    analytics_.LogLinkFailed(fmt::format("{} {}", reply.status ? std::to_string(reply.status) : "", reply.errorText));
    co_return false;
  }
  if (reply.status != 0) analytics_.LogLinkSuccess();  // otherwise the stored account has only got a new token
  // Set only here, so a true result means that CoLogin finds a response.
  authResponse_ = std::move(reply.value);
  co_return true;
}

Task<> OptionalSocialAuthFlowController::CoLogout() {
  // Dropped while a login or another logout runs, since both change the same account.
  if (isBusy_) co_return;
  isBusy_ = true;
  const Subscription busy([this] { isBusy_ = false; });
  analytics_.LogDisconnect();
  ui::WaitingAlertScope alert(events_);
  co_await alert.CoShow("ALERT/SOCIAL_LOGOUT");
  // Dialogs that belong to the old account go before it is left.
  dialogQueue_.DismissAllDialogs();
  account_.Leave();
  co_await sdk_.LogoutSDK();
  events_.restartAppWithLoadAndStartup.Dispatch([this] {
    // The reset comes before the new account is created, so it can't wipe what that one brings.
    // The restart waits for the task returned here.
    resetter_.Reset();
    return accounts_.CreateAnonymousAccount();
  });
  co_await alert.CoHide();
  logoutSuccess_.Dispatch();
}

}  // namespace velkor::social
