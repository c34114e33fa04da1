/*
 * Declares the flow for editions where play needs a sign-in. Login and Logout only start
 * coroutines on the shared scope, and a logout runs a login of its own near its end. A caller
 * learns the outcome from IsLoggedIn, since the task doesn't carry it.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/forward.h"

#include <string>
#include <utility>

namespace velkor::social {

// Declared here rather than included, which is enough because the class holds only references to
// them.
class IAdvertisingSdkController;
class ISagaProgress;

/// Nobody plays before signing in. The boot repeats `Login` until the player is; it also fetches the player's state.
class ForcedSocialAuthFlowController final : public SilentSocialAuthFlowController {
 public:
  INJECT(ForcedSocialAuthFlowController(ISocialSdkController& sdk, SocialAccountLink& account,
                                        const SocialAnalyticsTracker& analytics, EventManager& events,
                                        network::NetworkManager& network, network::INetworkErrorHandler& dialogs,
                                        network::AnonymousAccountCreater& accounts, network::PlayerResetter& resetter,
                                        network::SessionController& session, Lazy<network::IStartupController> startup,
                                        IAdvertisingSdkController& advertising, ISagaProgress& saga,
                                        CoroutineRunner& runner, Named<Logger, "SOCIAL"> log));

  TaskHandle Init() override;
  bool IsForced() const override { return true; }
  // The text is moved into the coroutine, which can outlive the caller's own string.
  TaskHandle Login(std::string origin) override { return tasks_.Start(CoLogin(std::move(origin))); }
  TaskHandle Logout() override { return tasks_.Start(CoLogout()); }
  // Stricter than the account's own answer: the account must also belong to the partner's current
  // user.
  bool IsLoggedIn() const override;
  const SocialUser* GetCurrentUser() const override;

 private:
  Task<> CoLogin(std::string origin);
  /// With the partner, then with the game server. False when either fails.
  Task<bool> CoConnect();
  // A single try. Whether to log in again and repeat it is decided by CoConnect.
  Task<bool> CoOpenAccount();
  Task<> CoLogout();

  ISocialSdkController& sdk_;
  SocialAccountLink& account_;
  const SocialAnalyticsTracker& analytics_;
  EventManager& events_;
  network::NetworkManager& network_;
  network::INetworkErrorHandler& dialogs_;
  network::AnonymousAccountCreater& accounts_;
  network::PlayerResetter& resetter_;
  network::SessionController& session_;
  // Resolved when a login reaches its last step, not when this object is built.
  Lazy<network::IStartupController> startup_;
  IAdvertisingSdkController& advertising_;
  ISagaProgress& saga_;
  Logger& log_;
  // Declared last and so destroyed first, while the references that the tasks use are still there.
  TaskScope tasks_;
};

}  // namespace velkor::social
