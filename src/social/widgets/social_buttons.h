#pragma once

#include "engine/scene/component.h"

#include <functional>
#include <string>
#include <utility>

namespace velkor::network {
class ISignInFlow;
}
namespace velkor::sequencer {
class IActionRouter;
class PresetEventActionLoader;
}  // namespace velkor::sequencer

namespace velkor::social {

class ISocialAuthFlowController;

/// Makes the button on its object sign the player in.
class FacebookLoginButton final : public Component {
 public:
  using Dependencies = Uses<network::ISignInFlow>;

  void Inject(Dependencies services) { services_ = services; }
  void OnCreated() override;
  /// Runs when the login has been started.
  void SetButtonCallback(std::function<void()> callback) { callback_ = std::move(callback); }

 private:
  friend void Describe(Fields& f, FacebookLoginButton& button);

  Dependencies services_;
  std::string origin_;  // for the analytics
  std::function<void()> callback_;
};

/// Shows its child "Login" until the player is signed in, then its child "AppRequest", which invites friends.
class FacebookButtonController final : public Component {
 public:
  using Dependencies = Uses<sequencer::IActionRouter, network::ISignInFlow, ISocialAuthFlowController*>;

  void Inject(Dependencies services) { services_ = services; }
  void OnCreated() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, FacebookButtonController& buttons);

  Dependencies services_;
  std::string origin_;
  Ref<GameObject> login_, appRequest_;
};

/// Makes the button on its object start a preset, such as a rewarded video or a publisher's page.
class PresetButton final : public Component {
 public:
  using Dependencies = Uses<sequencer::IActionRouter, sequencer::PresetEventActionLoader>;

  void Inject(Dependencies services) { services_ = services; }
  void OnCreated() override;

 private:
  friend void Describe(Fields& f, PresetButton& button);

  Dependencies services_;
  std::string preset_;
};

}  // namespace velkor::social
