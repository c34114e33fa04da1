#include "social/social_bindings.h"

#include "framework/config_manager.h"
#include "network/account/i_sdk_login.h"
#include "network/account/i_sign_in_flow.h"
#include "network/account/player_resetter.h"
#include "social/auth/always_connected_social_auth_controller.h"
#include "social/auth/facebook_sdk_controller.h"
#include "social/auth/forced_social_auth_flow_controller.h"
#include "social/auth/i_advertising_sdk_controller.h"
#include "social/auth/i_saga_map_meta_model.h"
#include "social/auth/optional_social_auth_flow_controller.h"
#include "social/auth/social_account_link.h"
#include "social/auth/social_analytics_tracker.h"
#include "social/auth/social_network.h"
#include "social/auth/social_permission_manager.h"
#include "social/auth/social_support_user.h"
#include "social/partner/i_brask_event_tracker.h"
#include "social/social_system.h"

namespace velkor::social {

struct GuestPlay final : SilentSocialAuthFlowController {
  TaskHandle Init() override { return {}; }
  TaskHandle Login(std::string) override { return {}; }
  TaskHandle Logout() override { return {}; }
  bool IsLoggedIn() const override { return false; }
  const SocialUser* GetCurrentUser() const override { return nullptr; }
};

void SocialBindings::OnBind() {
  const AppConfig& config = GetInstance<ConfigManager>().Config();
  if (config.socialAuthProvider == SocialAuthProvider::Unknown) {
    throw std::runtime_error("Unknown/Unsupported Social Auth Binding. Check AppConfig.");
  }
  Bind<SocialAnalyticsTracker>().ToSelf().CrossContext();
  Bind<network::PlayerResetter>().ToSelf().CrossContext();
  Bind<SocialPermissionManager>().ToSelf().CrossContext();
  Bind<IAdvertisingSdkController>().To<NoAdvertising>().CrossContext();
  Bind<ISagaMapMetaModel>().To<NoSagaMap>().CrossContext();
  Bind<IBraskEventTracker>().ToSelf().CrossContext();
  Bind<sequencer::IActionResponder>().To<SocialSystem>().ToName(sequencer::EventActionSystem::Social).CrossContext();
  // STUB: the other providers have no sign-in yet; their players stay anonymous, whatever the strategy.
  if (config.socialAuthProvider != SocialAuthProvider::Facebook) {
    Bind<ISocialAuthFlowController>().To<GuestPlay>().CrossContext();
    return;
  }

  Bind<SocialNetworkSettings>().ToSelf();
  Bind<ISocialNetwork>().To<WebSocialNetwork>().CrossContext();
  Rebind<network::ISdkLogin>().Bind<ISocialSdkController>().To<FacebookSdkController>().CrossContext();
  Bind<SocialAccountLink>().ToSelf();
  Rebind<platform::ISupportUser>().To<SocialSupportUser>().CrossContext();

  auto flow = Rebind<network::ISignInFlow>().Bind<ISocialAuthFlowController>();
  switch (config.socialAuthStrategy) {
    case SocialAuthStrategy::Optional:
      flow.To<OptionalSocialAuthFlowController>().CrossContext();
      break;
    case SocialAuthStrategy::Forced:
      flow.To<ForcedSocialAuthFlowController>().CrossContext();
      break;
    case SocialAuthStrategy::AlwaysConnected:
      flow.To<AlwaysConncetedSocialAuthController>().CrossContext();
      break;
  }
}

void SocialBindings::OnInit() { GetInstance<SocialPermissionManager>(); }

}  // namespace velkor::social
