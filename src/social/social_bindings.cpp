/*
 * Chooses from the application configuration which classes sign the player in. `OnBind` binds what
 * all providers share, has `BindSdk` pick the SDK controller by provider, then picks the flow
 * controller by strategy. The two choices are independent, so a provider isn't tied to one
 * strategy. Both settings are read at binding time, so changing the configuration later doesn't
 * alter what has been bound.
 */
#include "social/social_bindings.h"

#include "framework/config_manager.h"
#include "network/account/i_sdk_login.h"
#include "network/account/i_sign_in_flow.h"
#include "network/account/player_resetter.h"
#include "social/ads/i_advertising_sdk_controller.h"
#include "social/auth/always_connected_social_auth_controller.h"
#include "social/auth/facebook_sdk_controller.h"
#include "social/auth/forced_social_auth_flow_controller.h"
#include "social/auth/i_saga_progress.h"
#include "social/auth/optional_social_auth_flow_controller.h"
#include "social/auth/social_account_link.h"
#include "social/auth/social_analytics_tracker.h"
#include "social/auth/social_network.h"
#include "social/auth/social_permission_manager.h"
#include "social/auth/social_support_user.h"
#include "social/partner/brask_sdk_controller.h"
#include "social/partner/brask_sdk_event_poller.h"
#include "social/partner/sdk/brask_sdk_settings.h"
#include "social/partner/sdk/local_brask_sdk.h"
#include "social/partner/sdk/native_brask_sdk.h"
#include "social/publisher/sdk/local_tevash_plugin.h"
#include "social/publisher/sdk/tevash_plus_settings.h"
#include "social/publisher/sdk/tv_plug_controller.h"
#include "social/publisher/tevash_sdk_controller.h"

namespace velkor::social {

void SocialBindings::OnBind() {
  const AppConfig& config = GetInstance<ConfigManager>().Config();
  Bind<SocialAnalyticsTracker>().ToSelf().CrossContext();
  Bind<network::PlayerResetter>().ToSelf().CrossContext();
  Bind<SocialPermissionManager>().ToSelf().CrossContext();
  // Bound to itself, so its default bodies serve until another module rebinds it, as
  // `ProviderServicesBindings` does for Tevash.
  Bind<IAdvertisingSdkController>().ToSelf().CrossContext();
  Bind<ISagaProgress>().ToSelf().CrossContext();
  BindSdk(config.socialAuthProvider);
  Bind<SocialAccountLink>().ToSelf();
  Rebind<platform::ISupportUser>().To<SocialSupportUser>().CrossContext();

  // One chain names both interfaces, so the class picked below answers whether a caller asks for
  // the network's sign-in flow or for the social controller. `BindSdk` does the same for the SDK.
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

void SocialBindings::BindSdk(SocialAuthProvider provider) {
  auto sdk = Rebind<network::ISdkLogin>().Bind<ISocialSdkController>();
  switch (provider) {
    case SocialAuthProvider::Brask:
      sdk.To<BraskSdkController>().CrossContext();
      Bind<BraskSdkSettings>().ToSelf();
      // The native library is preferred. When it can't be loaded, `LocalBraskSdk` takes its place
      // under the same interface, so the controller and the poller are bound the same way in both
      // cases.
      if (auto library = NativeBraskSdk::TryLoad()) {
        Bind<BraskSdk>().To(std::move(library)).CrossContext();
      } else {
        Bind<BraskSdk>().To<LocalBraskSdk>().CrossContext();
      }
      Bind<BraskSdkEventPoller>().ToSelf().CrossContext();
      return;
    case SocialAuthProvider::Tevash:
      sdk.To<TEvashSdkController>().CrossContext();
      Bind<TevashPlusSettings>().ToSelf();
      Bind<ITevashPlugin>().To<LocalTevashPlugin>();
      Bind<TVPlugController>().ToSelf();
      return;
    case SocialAuthProvider::Facebook:
      sdk.To<FacebookSdkController>().CrossContext();
      Bind<SocialNetworkSettings>().ToSelf();
      Bind<ISocialNetwork>().To<WebSocialNetwork>().CrossContext();
      return;
    case SocialAuthProvider::Unknown:
      break;
  }
  // Each supported provider has returned by now, so only `Unknown` or a value without a case gets
  // here, and binding stops.
  throw std::runtime_error("Unknown/Unsupported Social Auth Binding. Check AppConfig.");
}

// Asked for only to have it created now; the result isn't used.
void SocialBindings::OnInit() { GetInstance<SocialPermissionManager>(); }

}  // namespace velkor::social
