#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/forward.h"

#include <optional>
#include <string>

namespace velkor::social {

/// For partners in whose program the game runs: the player is signed in by being there.
class AlwaysConncetedSocialAuthController final : public SilentSocialAuthFlowController {
 public:
  INJECT(AlwaysConncetedSocialAuthController(ISocialSdkController& sdk, network::LoginApiController& login,
                                             PlayerPrefs& prefs, network::INetworkErrorHandler& dialogs,
                                             CoroutineRunner& runner, Named<Logger, "SOCIAL"> log));

  TaskHandle Init() override { return tasks_.Start(CoInit()); }
  TaskHandle Login(std::string) override { return {}; }
  TaskHandle Logout() override { return {}; }
  bool IsLoggedIn() const override { return true; }
  const SocialUser* GetCurrentUser() const override;

 private:
  Task<> CoInit();
  /// The status of the reply when the server hasn't let the player in.
  Task<std::optional<int>> CoLogIn();

  ISocialSdkController& sdk_;
  network::LoginApiController& login_;
  PlayerPrefs& prefs_;
  network::INetworkErrorHandler& dialogs_;
  Logger& log_;
  TaskScope tasks_;
};

}  // namespace velkor::social
