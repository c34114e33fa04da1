#pragma once

#include "engine/scene/component.h"
#include "social/forward.h"

#include <functional>
#include <string>
#include <utility>

namespace velkor::social {

/// Makes the button on its object sign the player in.
class FacebookLoginButton final : public With<Component, network::ISignInFlow> {
 public:
  void OnCreated() override;
  /// Runs when the login has been started.
  void SetButtonCallback(std::function<void()> callback) { callback_ = std::move(callback); }

 private:
  friend void Describe(Fields& f, FacebookLoginButton& button);

  std::string origin_;  // for the analytics
  std::function<void()> callback_;
};

/// Shows its child "Login" until the player is signed in, then its child "AppRequest", which invites friends.
class FacebookButtonController final
    : public With<Component, sequencer::IActionRouter, network::ISignInFlow, ISocialAuthFlowController*> {
 public:
  void OnCreated() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, FacebookButtonController& buttons);

  std::string origin_;
  Ref<GameObject> login_, appRequest_;
};

/// Makes the button on its object start a preset, such as a rewarded video or a publisher's page.
class PresetButton final : public With<Component, sequencer::IActionRouter, sequencer::PresetEventActionLoader> {
 public:
  void OnCreated() override;

 private:
  friend void Describe(Fields& f, PresetButton& button);

  std::string preset_;
};

}  // namespace velkor::social
