#include "social/social_bindings.h"

#include "framework/config_manager.h"
#include "network/account/player_resetter.h"
#include "social/always_connected_social_auth_controller.h"
#include "social/facebook_sdk_controller.h"
#include "social/forced_social_auth_flow_controller.h"
#include "social/neighbours.h"
#include "social/optional_social_auth_flow_controller.h"
#include "social/sign_in_messages.h"
#include "social/social_account_link.h"
#include "social/social_analytics_tracker.h"
#include "social/social_network.h"
#include "social/social_permission_manager.h"

namespace velkor::social {

void SocialBindings::OnBind() {
  const AppConfig& config = GetInstance<ConfigManager>().Config();
  if (config.socialAuthProvider == SocialAuthProvider::Unknown) {
    throw std::runtime_error("Unknown/Unsupported Social Auth Binding. Check AppConfig.");
  }
  Bind<SocialAnalyticsTracker>().ToSelf().CrossContext();
  Bind<network::PlayerResetter>().ToSelf().CrossContext();
  Bind<SocialPermissionManager>().ToSelf().CrossContext();
  // The other partners have no sign-in yet: their players stay anonymous.
  if (config.socialAuthProvider != SocialAuthProvider::Facebook) return;

  Bind<SocialNetworkSettings>().ToSelf();
  Bind<ISocialNetwork>().To<WebSocialNetwork>();
  Rebind<network::ISocialSdkController>().Bind<ISocialSdkController>().To<FacebookSdkController>().CrossContext();
  Bind<SocialAccountLink>().ToSelf();
  Bind<SignInMessages>().ToSelf();
  Bind<IAdvertisingSdkController>().To<NoAdvertising>().CrossContext();
  Bind<ISagaMapMetaModel>().To<NoSagaMap>().CrossContext();

  auto flow = Rebind<network::ISocialAuthFlowController>().Bind<ISocialAuthFlowController>();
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
