/*
 * Signs the player in with the partner's user and token, and repeats this until the server agrees
 * or the partner names no player. CoInit owns the repetition and the dialogs, and CoLogIn makes
 * one attempt. The last user is kept in the preferences, so another one's arrival can be noticed.
 */
#include "social/auth/always_connected_social_auth_controller.h"

#include "base/async/answer.h"
#include "base/log/log.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/sign_in_controllers.h"
#include "network/i_network_error_handler.h"
#include "platform/persistent_player_prefs_manager.h"
#include "social/auth/social_account_link.h"
#include "social/auth/social_sdk_controller.h"

namespace velkor::social {

AlwaysConncetedSocialAuthController::AlwaysConncetedSocialAuthController(
    ISocialSdkController& sdk, network::LoginApiController& login, PlayerPrefs& prefs,
    network::INetworkErrorHandler& dialogs, CoroutineRunner& runner, Named<Logger, "SOCIAL"> log)
    : sdk_(sdk), login_(login), prefs_(prefs), dialogs_(dialogs), log_(log), tasks_(runner) {}

const SocialUser* AlwaysConncetedSocialAuthController::GetCurrentUser() const { return sdk_.GetPlayerProfile(); }

Task<> AlwaysConncetedSocialAuthController::CoInit() {
  co_await sdk_.InitSDK();
  while (const std::optional<int> failure = co_await CoLogIn()) {
    Answer<> dismissed;
    dialogs_.ShowNetworkErrorDialog(dismissed.Giver());
    // A dialog that ends without an answer would otherwise make this loop ask again without a
    // pause.
    if (!co_await dismissed) co_await RealSeconds(1);
    // Whole division picks the class of the status: 401 gives 4 and renews the token, 503 gives 5
    // and tries again with the same one.
    if (*failure / 100 == 4) co_await sdk_.RefreshToken();  // the user or the token may have been wrong
  }
}

Task<std::optional<int>> AlwaysConncetedSocialAuthController::CoLogIn() {
  co_await sdk_.LoadPlayerProfile();
  const std::string user = sdk_.GetSDKUserId(), token = sdk_.GetSDKAccessToken();
  // A partner that didn't start gives the user 0 or none. That isn't another player, whose arrival clears the device.
  if (user.empty() || user == "0" || token.empty()) {
    log_.Error("The sign-in partner doesn't say who plays.");
    // Counts as finished for CoInit, since another attempt would find the same.
    co_return std::nullopt;
  }
  const std::string lastUser = prefs_.GetString(kLastUserKey);
  // Clearing comes before the new user is stored, so it can't take that entry along. A repeated
  // attempt then finds the same user and clears nothing.
  if (!lastUser.empty() && lastUser != "0" && lastUser != user) platform::DeletePrefsExceptUndelivered(prefs_);
  prefs_.SetString(kLastUserKey, user);
  prefs_.Save();
  const auto login = co_await login_.Login(user, token);
  // A failure with status 0 still holds a value, so the loop goes on.
  co_return login ? std::nullopt : std::optional(login.status);
}

}  // namespace velkor::social
