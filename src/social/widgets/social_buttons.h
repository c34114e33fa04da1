#pragma once

#include "engine/scene/component.h"

#include <functional>
#include <string>
#include <utility>

namespace velkor::social {

/// Makes the button on its object sign the player in.
class FacebookLoginButton final : public Component {
 public:
  void Inject(Services& services) { services_ = &services; }
  void OnCreated() override;
  /// Runs when the login has been started.
  void SetButtonCallback(std::function<void()> callback) { callback_ = std::move(callback); }

 private:
  friend void Describe(Fields& f, FacebookLoginButton& button);

  Services* services_ = nullptr;
  std::string origin_;  // for the analytics
  std::function<void()> callback_;
};

/// Shows its child "Login" until the player is signed in, then its child "AppRequest", which invites friends.
class FacebookButtonController final : public Component {
 public:
  void Inject(Services& services) { services_ = &services; }
  void OnCreated() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, FacebookButtonController& buttons);

  Services* services_ = nullptr;
  std::string origin_;
  Ref<GameObject> login_, appRequest_;
};

/// Makes the button on its object start a preset, such as a rewarded video or a publisher's page.
class PresetButton final : public Component {
 public:
  void Inject(Services& services) { services_ = &services; }
  void OnCreated() override;

 private:
  friend void Describe(Fields& f, PresetButton& button);

  Services* services_ = nullptr;
  std::string preset_;
};

}  // namespace velkor::social
