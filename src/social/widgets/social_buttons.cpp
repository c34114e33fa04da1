/*
 * Turns presses into logins and event actions. `OnPress` does the wiring for all three components,
 * which keep the subscription it returns. The login buttons go straight to the sign-in flow, while
 * invitations and presets go through the action router.
 */
#include "social/widgets/social_buttons.h"

#include "engine/templates/fields.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/auth/social_auth_flow_controller.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::social {
namespace {

// A missing button gives an empty subscription, so callers needn't check for it. An object that
// does exist must carry a `BaseButton`.
Subscription OnPress(const GameObject* button, std::function<void()> pressed) {
  return button ? button->Require<ui::BaseButton>().ButtonPressedEvent().AddListener(std::move(pressed))
                : Subscription();
}

}  // namespace

void FacebookLoginButton::OnCreated() {
  Keep(OnPress(&Object(), [this] {
    // The login isn't awaited, so the callback also runs for one that fails later.
    services_.Get<network::ISignInFlow>().Login(origin_);
    if (callback_) callback_();
  }));
}

void Describe(Fields& f, FacebookLoginButton& button) { f("Origin", button.origin_); }

void FacebookButtonController::OnCreated() {
  login_ = Object().Find("Login");
  appRequest_ = Object().Find("AppRequest");
  Keep(OnPress(login_.Get(), [this] { services_.Get<network::ISignInFlow>().Login(origin_); }));
  Keep(OnPress(appRequest_.Get(), [this] {
    // The router passes this on by its system, and `SocialSystem` reads "AppRequest" as the kind
    // of action and "Invite" as the request type.
    services_.Get<sequencer::IActionRouter>().StartAction(
        sequencer::EventAction(sequencer::EventActionSystem::Social, "AppRequest", "Invite"));
  }));
  // Shows the right child at once, not only from the first update on.
  OnUpdate();
}

void FacebookButtonController::OnUpdate() {
  const auto* flow = services_.TryGet<ISocialAuthFlowController>();
  // A login without a known user still counts as signed out, as does a missing flow.
  const bool isLoggedIn = flow && flow->IsLoggedIn() && flow->GetCurrentUser();
  if (login_) login_->SetActive(!isLoggedIn);
  if (appRequest_) appRequest_->SetActive(isLoggedIn);
}

void Describe(Fields& f, FacebookButtonController& buttons) { f("Origin", buttons.origin_); }

void PresetButton::OnCreated() {
  Keep(OnPress(&Object(), [this] {
    // The preset is looked up at each press, not when the button is created.
    services_.Get<sequencer::IActionRouter>().StartAction(
        services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(preset_));
  }));
}

void Describe(Fields& f, PresetButton& button) { f("Preset", button.preset_); }

}  // namespace velkor::social
