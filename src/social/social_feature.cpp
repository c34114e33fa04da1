/*
 * Registers the social feature: two binding modules, the names of its actions, its components and
 * its entries in other features' tables. `SocialBindings` supplies signing in, and
 * `ProviderServicesBindings` adds requests, tracking, cross promotion and, for some providers, a
 * store or advertising. The provider in the configuration decides which branch of `OnBind` runs,
 * and `OnInit` then creates the listeners that this branch has bound. A service added for one
 * provider therefore needs the same condition in both methods.
 */
#include "social/social_feature.h"

#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/config_manager.h"
#include "framework/feature_registry.h"
#include "sequencer/playback/common_actions.h"
#include "social/ads/adiscope_sdk_controller.h"
#include "social/ads/advertising_system.h"
#include "social/ads/local_ad_service.h"
#include "social/local_service.h"
#include "social/partner/brask_cross_promo_controller.h"
#include "social/partner/brask_cross_promo_views.h"
#include "social/partner/brask_event_tracker.h"
#include "social/partner/brask_remote_notification_processor.h"
#include "social/partner/brask_store.h"
#include "social/partner/test_brask_demo.h"
#include "social/profile_pic_controller.h"
#include "social/publisher/sdk/scripted_web_view.h"
#include "social/publisher/tevash_cross_promo_dialog.h"
#include "social/publisher/tevash_social_controller.h"
#include "social/purchase_app_events.h"
#include "social/requests/brask_app_request_controller.h"
#include "social/requests/facebook_app_request_controller.h"
#include "social/requests/friend_gifts.h"
#include "social/social_bindings.h"
#include "social/social_system.h"
#include "social/widgets/sign_in_dialogs.h"
#include "social/widgets/social_buttons.h"

namespace velkor::social {
namespace {

using sequencer::EventActionSystem;

/// What each provider offers besides signing in. The others get the interfaces' default bodies.
class ProviderServicesBindings final : public ContextBindingModule {
  void OnBind() override {
    // The same interface is bound twice, so the name tells the two apart: an action of the system
    // `Social` belongs to `SocialSystem`, one of `Advertising` to `AdvertisingSystem`.
    Bind<sequencer::IActionResponder>().To<SocialSystem>().ToName(EventActionSystem::Social).CrossContext();
    Bind<sequencer::IActionResponder>().To<AdvertisingSystem>().ToName(EventActionSystem::Advertising).CrossContext();
    Bind<FriendGifts>().ToSelf();
    // Brask leaves before the default tracker and cross promotion are bound, because `BindPartner`
    // binds those interfaces to classes of its own. Tevash leaves after them and keeps the
    // defaults. Facebook runs to the end.
    if (Provider() == SocialAuthProvider::Brask) return BindPartner();
    Bind<IBraskEventTracker>().ToSelf().CrossContext();
    Bind<ICrossPromoController>().ToSelf().CrossContext();
    if (Provider() == SocialAuthProvider::Tevash) return BindPublisher();
    Bind<ISocialRequestController>().To<FacebookAppRequestController>().CrossContext();
    Bind<PurchaseAppEvents>().ToSelf();
  }

  void BindPartner() {
    Bind<ISocialRequestController>().To<BraskAppRequestController>().CrossContext();
    Bind<IBraskEventTracker>().To<BraskEventTracker>().CrossContext();
    Bind<ICrossPromoController>().To<BraskCrossPromoController>().CrossContext();
    // Replaces the purchaser bound elsewhere; the other two providers leave that one in place.
    Rebind<commerce::IStorePurchaser>().To<BraskStore>();
    Bind<BraskRemoteNotificationProcessor>().ToSelf();
  }

  void BindPublisher() {
    // The interface serves as its own implementation: its cache of requests is empty and its
    // invite dialog does nothing. Callers such as `SocialSystem` therefore need no check for this
    // provider.
    Bind<ISocialRequestController>().ToSelf().CrossContext();
    Bind<IWebView>().To<ScriptedWebView>();
    Bind<TVInteractiveWebview>().ToSelf();
    Rebind<platform::ISocialController>().To<TevashSocialController>().CrossContext();
    Bind<AdiscopeSettings>().ToSelf();
    Bind<IAdService>().To<LocalAdService>();
    // A rebind, since `SocialBindings` has already bound this interface to its default.
    Rebind<IAdvertisingSdkController>().To<AdiscopeSdkController>().CrossContext();
  }

  // These listen from their creation.
  void OnInit() override {
    // All three branches of `OnBind` bind these interfaces, so they can be asked for whatever the
    // provider is.
    GetInstance<ISocialRequestController>();
    GetInstance<IBraskEventTracker>();
    GetInstance<ICrossPromoController>();
    // These two are bound for some providers only, so asking without the condition would look for
    // a binding that isn't there. With Tevash, neither line applies.
    if (Provider() == SocialAuthProvider::Brask) GetInstance<BraskRemoteNotificationProcessor>();
    if (Provider() == SocialAuthProvider::Facebook) GetInstance<PurchaseAppEvents>();
  }

  // Read from the configuration at each call, so `ConfigManager` must be bound before this module.
  SocialAuthProvider Provider() const { return GetInstance<ConfigManager>().Config().socialAuthProvider; }
};

}  // namespace

void AddSocial(FeatureRegistry& features) {
  // Goes first, because `BindPublisher` rebinds the advertising controller that this module binds.
  features.AddRootModule<SocialBindings>();
  features.AddRootModule<ProviderServicesBindings>();
  // The same two strings that `SocialSystem::StartAction` compares with `systemType`. A new social
  // action needs an entry here and a branch there.
  features.Table<config::KnownNames>().Add("Social action", {"AppRequest", "NativeShare"});
  features.Table<config::KnownNames>().Add("Advertising action", {"ShowVideoAd", "ShowOfferwall"});
  features.AddComponent<ProfilePicController>("ProfilePicController");
  features.AddComponent<FacebookPicController>("FacebookPicController");
  features.AddComponent<FacebookLoginDialog>("FacebookLoginDialog");
  features.AddComponent<FacebookBenefitsDialog>("FacebookBenefitsDialog");
  features.AddComponent<FacebookDeviceSyncedDialog>("FacebookDeviceSyncedDialog");
  features.AddComponent<FacebookNewDeviceDialog>("FacebookNewDeviceDialog");
  // Has no class of its own: the name is registered for the plain dialog, which suffices without
  // extra behaviour.
  features.AddComponent<ui::Dialog>("FacebookLinkSuccessDialog");
  features.AddComponent<MockSignInAlert>("MockSignInAlert");
  features.AddComponent<FacebookLoginButton>("FacebookLoginButton");
  features.AddComponent<FacebookButtonController>("FacebookButtonController");
  features.AddComponent<TestBraskDemo>("TestBraskDemo");
  features.AddComponent<PresetButton>("PresetButton");
  features.AddComponent<CrossPromoSimple>("CrossPromoSimple");
  features.AddComponent<CrossPromoMultilink5>("CrossPromoMultilink5");
  features.AddComponent<TevashCrossPromoDialog>("TevashCrossPromoDialog");
  features.Table<sequencer::CommonActions>().Add(
      [](sequencer::EventSequencerActionMap& actions) { AddProfilePictureAction(actions, "SetFacebookPicture"); });
  // `FriendGifts` is bound before `OnBind` branches, so this source exists with every provider.
  features.Table<InboxSources>().Add<FriendGifts>();
  features.Table<config::DocumentTypes>().Add<TEvashCrossPromo>("TEvashCrossPromo");
}

}  // namespace velkor::social
