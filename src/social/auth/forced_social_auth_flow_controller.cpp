/*
 * Takes the player from the partner's login to a started game, and on logout through an anonymous
 * account back to another login. CoConnect makes sure of the token, the profile and the account in
 * this order, since each needs the one before. Only then does CoLogin expire the session, prepare
 * the ads and run the startup. The steps return no results of their own, so the state of the SDK
 * is asked after each.
 */
#include "social/auth/forced_social_auth_flow_controller.h"

#include "base/async/answer.h"
#include "base/log/log.h"
#include "framework/event_manager.h"
#include "network/account/anonymous_account_creater.h"
#include "network/account/player_resetter.h"
#include "network/i_network_error_handler.h"
#include "network/i_startup_controller.h"
#include "network/session_controller.h"
#include "network/transport/network_manager.h"
#include "social/ads/i_advertising_sdk_controller.h"
#include "social/auth/i_saga_progress.h"
#include "social/auth/social_account_link.h"
#include "social/auth/social_analytics_tracker.h"
#include "social/auth/social_sdk_controller.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"

namespace velkor::social {

ForcedSocialAuthFlowController::ForcedSocialAuthFlowController(
    ISocialSdkController& sdk, SocialAccountLink& account, const SocialAnalyticsTracker& analytics,
    EventManager& events, network::NetworkManager& network, network::INetworkErrorHandler& dialogs,
    network::AnonymousAccountCreater& accounts, network::PlayerResetter& resetter, network::SessionController& session,
    Lazy<network::IStartupController> startup, IAdvertisingSdkController& advertising, ISagaProgress& saga,
    CoroutineRunner& runner, Named<Logger, "SOCIAL"> log)
    : sdk_(sdk),
      account_(account),
      analytics_(analytics),
      events_(events),
      network_(network),
      dialogs_(dialogs),
      accounts_(accounts),
      resetter_(resetter),
      session_(session),
      startup_(std::move(startup)),
      advertising_(advertising),
      saga_(saga),
      log_(log),
      tasks_(runner) {}

TaskHandle ForcedSocialAuthFlowController::Init() { return sdk_.InitSDK(); }

// A stored account that belongs to another user of the partner doesn't count, so the player has to
// sign in again.
bool ForcedSocialAuthFlowController::IsLoggedIn() const { return account_.IsLoggedIn() && !account_.IsOfAnotherUser(); }

const SocialUser* ForcedSocialAuthFlowController::GetCurrentUser() const { return sdk_.GetPlayerProfile(); }

Task<> ForcedSocialAuthFlowController::CoLogin(std::string origin) {
  log_.Info("Forced Login flow start");
  // Tested before the attempt is logged, so being offline isn't counted as an attempt to connect.
  if (!network_.IsReachable()) {
    log_.Error("NO CONNECTION");
    dialogs_.ShowNetworkUnreachableDialog({}, {});
    co_return;
  }
  analytics_.LogConnectAttempt(origin);
  if (!co_await CoConnect()) co_return;

  // Reached only with an open account. A failed attempt ends above and doesn't expire the session.
  session_.SessionExpired();
  log_.Info("Advertising Init");
  advertising_.Init();
  log_.Info("Advertising PreloadRewardedVideoAd");
  // This ends without waiting for the video, so a slow ad doesn't hold up the startup.
  co_await advertising_.PreloadRewardedVideoAd();
  log_.Info("Startup");
  // The login ends only when the startup has succeeded.
  co_await startup_->CoLoopStartupUntilSuccess();
}

Task<bool> ForcedSocialAuthFlowController::CoConnect() {
  co_await sdk_.InitSDK();
  // A token that is already there spares the player the partner's dialog.
  if (!sdk_.IsLoggedIntoSdk()) {
    log_.Info("Login");
    co_await sdk_.LoginSDK();
    // LoginSDK doesn't tell whether it worked. The comma logs the reason and then gives false as
    // the result.
    if (!sdk_.IsLoggedIntoSdk()) co_return log_.Error("Failed to Login"), false;
  }
  // A profile may be there and belong to someone else, so its mere existence isn't enough.
  if (!sdk_.HasProfileOfCurrentUser()) {
    log_.Info("Get Profile");
    co_await sdk_.LoadPlayerProfile();
    if (!sdk_.HasProfileOfCurrentUser()) co_return log_.Error("Failed to get profile"), false;
  }

  log_.Info(account_.IsLoggedIn() ? "Update Token" : "Link");
  // The same call renews the token of a linked account or links a new one; only the log tells them
  // apart.
  if (co_await CoOpenAccount()) co_return true;
  co_await sdk_.LoginSDK();  // the token may have been too old
  if (!sdk_.IsLoggedIntoSdk()) co_return log_.Error("Failed to refresh token"), false;
  // One more try with the new token and no third: a second refusal ends this attempt.
  if (co_await CoOpenAccount()) co_return true;
  co_return log_.Error("Failed to link accounts"), false;
}

Task<bool> ForcedSocialAuthFlowController::CoOpenAccount() {
  const auto reply = co_await account_.CoOpenAccount();
  // The local player is reset before the startup fetches the state of the new account. A failed
  // reply resets nothing.
  if (reply && reply->hasChangedAccount) resetter_.Reset();
  co_return bool(reply);
}

Task<> ForcedSocialAuthFlowController::CoLogout() {
  ui::WaitingAlertScope alert(events_);
  co_await alert.CoShow("ALERT/SOCIAL_LOGOUT");
  analytics_.LogDisconnect();
  // The account is left before the partner is, and both before the reset, so nothing still points
  // to the old player when the anonymous account is created.
  account_.Leave();
  co_await sdk_.LogoutSDK();
  // Comes before the new account is made, so it can't undo what that one brings.
  resetter_.Reset();
  co_await accounts_.CreateAnonymousAccount();
  // The waiting alert makes room for the question and returns once that is over.
  co_await alert.CoHide();
  Answer<> asked;  // the partner may remember the player, who would be signed in again at once
  dialogs_.ShowSignInNeededDialog(asked.Giver());
  co_await asked;
  co_await alert.CoShow("ALERT/SOCIAL_CONNECT");
  co_await Login("loggedout");
  // A login that fails hasn't fetched the new account's state.
  (account_.IsLoggedIn() ? events_.restartAppNoStartup : events_.restartAppWithStartup).Dispatch();
  // Runs after either kind of restart, whether the login worked or not.
  co_await saga_.FetchAllZoneState();
  co_await alert.CoHide();
}

}  // namespace velkor::social
