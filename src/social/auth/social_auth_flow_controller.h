#pragma once

#include "base/async/signal.h"
#include "network/account/i_sign_in_flow.h"
#include "social/forward.h"

#include <string>

namespace velkor::social {

/// How the player's account gets tied to one at the sign-in partner. `AppConfig` chooses between three ways.
class ISocialAuthFlowController : public network::ISignInFlow {
 public:
  virtual ReadOnlySignal<>& LoginAttemptedSignal() = 0;
  /// With the partner's access token. This one and `LoginFailureSignal` tell late listeners the last outcome.
  virtual ReadOnlySignal<std::string>& LoginSDKSuccessSignal() = 0;
  virtual ReadOnlySignal<>& LoginSuccessSignal() = 0;
  virtual ReadOnlySignal<>& LoginFailureSignal() = 0;
  virtual ReadOnlySignal<>& LogoutSuccessSignal() = 0;

  /// What the last login brought; null when it failed or there was none.
  virtual const network::AuthResponse* GetAuthResponse() const = 0;
  /// Null when nobody is signed in.
  virtual const SocialUser* GetCurrentUser() const = 0;
};

/// For ways that tell nobody: nothing is ever dispatched.
class SilentSocialAuthFlowController : public ISocialAuthFlowController {
 public:
  ReadOnlySignal<>& LoginAttemptedSignal() override { return never_; }
  ReadOnlySignal<std::string>& LoginSDKSuccessSignal() override { return neverWithToken_; }
  ReadOnlySignal<>& LoginSuccessSignal() override { return never_; }
  ReadOnlySignal<>& LoginFailureSignal() override { return never_; }
  ReadOnlySignal<>& LogoutSuccessSignal() override { return never_; }
  const network::AuthResponse* GetAuthResponse() const override { return nullptr; }

 private:
  Signal<> never_;
  Signal<std::string> neverWithToken_;
};

}  // namespace velkor::social
