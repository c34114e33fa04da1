/*
 * Runs sign-in and sign-out as coroutines and publishes their progress through signals. Login and
 * Logout return a task handle at once, so what came of the work is read from the signals and from
 * GetAuthResponse. The signals, the kept response and the busy flag belong to this object and are
 * shared by its coroutines, while the services are only referenced and must outlive it.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "network/account/sign_in_controllers.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/forward.h"

#include <optional>
#include <string>

namespace velkor::social {

/// Players begin with an anonymous account, and sign in whenever they like.
class OptionalSocialAuthFlowController final : public ISocialAuthFlowController {
 public:
  INJECT(OptionalSocialAuthFlowController(ISocialSdkController& sdk, SocialAccountLink& account,
                                          const SocialAnalyticsTracker& analytics,
                                          ui::ILegacyDialogFactory& dialogFactory, ui::IDialogQueueManager& dialogQueue,
                                          ConfigManager& config, EventManager& events, network::NetworkManager& network,
                                          network::INetworkErrorHandler& dialogs,
                                          network::AnonymousAccountCreater& accounts, network::PlayerResetter& resetter,
                                          CoroutineRunner& runner, Named<Logger, "SOCIAL"> log));

  TaskHandle Init() override { return tasks_.Start(CoInit()); }
  TaskHandle Login(std::string origin) override;
  TaskHandle Logout() override { return tasks_.Start(CoLogout()); }
  bool IsLoggedIn() const override;

  // Listeners get read-only views of signals that live in this object, so dispatching stays in
  // this class and the references end with it.
  ReadOnlySignal<>& LoginAttemptedSignal() override { return loginAttempted_; }
  ReadOnlySignal<std::string>& LoginSDKSuccessSignal() override { return loginSdkSuccess_; }
  ReadOnlySignal<>& LoginSuccessSignal() override { return loginSuccess_; }
  ReadOnlySignal<>& LoginFailureSignal() override { return loginFailure_; }
  ReadOnlySignal<>& LogoutSuccessSignal() override { return logoutSuccess_; }
  // The pointer leads into the optional itself. It dangles once the response is reset and shows
  // other contents once a new one is assigned, so callers shouldn't hold it across a login or
  // logout.
  const network::AuthResponse* GetAuthResponse() const override { return authResponse_ ? &*authResponse_ : nullptr; }
  const SocialUser* GetCurrentUser() const override;

 private:
  Task<> CoInit();
  Task<> CoOpenAccountOfAnotherUser();
  // The origin is taken by value because the coroutine can outlive the caller's string.
  Task<> CoLogin(std::string origin);
  void ShowSignedInDialogs(Decimal creditsAwarded);
  void ShowFailureDialog();
  Task<> CoLogout();
  /// With the partner, then with the game server. False when either fails.
  Task<bool> CoConnect(ui::WaitingAlertScope& alert);
  void ReportSdkSuccess();
  void ReportFailure();

  ISocialSdkController& sdk_;
  SocialAccountLink& account_;
  const SocialAnalyticsTracker& analytics_;
  ui::ILegacyDialogFactory& dialogFactory_;
  ui::IDialogQueueManager& dialogQueue_;
  ConfigManager& config_;
  EventManager& events_;
  network::NetworkManager& network_;
  network::INetworkErrorHandler& dialogs_;
  network::AnonymousAccountCreater& accounts_;
  network::PlayerResetter& resetter_;
  Logger& log_;

  Signal<> loginAttempted_, loginSuccess_, loginFailure_, logoutSuccess_;
  Signal<std::string> loginSdkSuccess_;
  std::optional<network::AuthResponse> authResponse_;
  bool isBusy_ = false;  // a login or a logout is under way
  // Declared last and so destroyed first, while the signals and the response that its coroutines
  // use still exist.
  TaskScope tasks_;
};

}  // namespace velkor::social
