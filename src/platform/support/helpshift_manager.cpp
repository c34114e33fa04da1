/*
 * Starts the support desk after the initial load and keeps it logged in under the player's
 * account. `Init` only subscribes; the load signal leads to `OnLoadComplete`, which starts the
 * desk once and sets the identity, and the sign-in and sign-out listeners set it again later.
 * `desk_` is the state they share: while it is null, the FAQs don't open and the Android rating
 * dialog is skipped. Opening the FAQs collects the player's data and tags into one config for the
 * desk, and only the names of its keys go to the log.
 */
#include "platform/support/helpshift_manager.h"

#include "analytics/events/app_rating_bi_logger.h"
#include "base/log/log.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/account/i_sign_in_flow.h"
#include "network/transport/request.h"
#include "platform/native_bridge.h"
#include "platform/notifications/i_notification_plugin.h"
#include "platform/notifications/notification_manager.h"
#include "platform/support/helpshift_callback.h"
#include "platform/support/i_support_desk.h"
#include "platform/support/i_support_user.h"
#include "player/player_progress_manager.h"

namespace velkor::platform {
namespace {

// The first version that passes: 10.2 ends in the warning, 10.3 goes on to the store review.
constexpr OSVersionNumber kFirstIosWithReviewPrompt{10, 3};

// Levels and balances go out as texts, so level 12 becomes "12", and the loyalty flag becomes
// "True" or "False".
Json MetadataOf(const player::PlayerProgressManager& player) {
  return Json::Object({{"accountId", player.AccountId()},
                       {"sessionId", player.SessionId()},
                       {"accountSupportCode", player.AccountSupportCode()},
                       {"currentLevel", std::to_string(player.CurrentLevel())},
                       {"actualLevel", std::to_string(player.ActualLevel())},
                       {"startingLevel", std::to_string(player.StartingLevel())},
                       {"startingSocialLevel", std::to_string(player.StartingSocialLevel())},
                       {"creditsBalance", player.CreditsBalance().ToText()},
                       {"premiumBalance", player.PremiumBalance().ToText()},
                       {"premiumSilverBalance", player.PremiumSilverBalance().ToText()},
                       {"premiumGoldBalance", player.PremiumGoldBalance().ToText()},
                       {"experienceBalance", player.ExperienceBalance().ToText()},
                       {"levelIndexPointBalance", player.LevelIndexPointBalance().ToText()},
                       {"loyaltyBalance", player.LoyaltyBalance().ToText()},
                       {"loyaltyIsAvailable", player.LoyaltyIsAvailable() ? "True" : "False"},
                       {"vipValue", player.VipValue().ToText()}});
}

/// The keys of an object and of the objects in it. The values are the player's data.
std::string KeysOf(const Json& object) {
  // Nested objects follow their key in brackets: {"a": "1", "b": {"c": "2"}} gives "a, b (c)".
  // Arrays show just their key, so the tags themselves don't appear.
  std::string keys;
  for (const auto& [key, value] : object.Members()) {
    keys += fmt::format("{}{}", keys.empty() ? "" : ", ", key);
    if (value.IsObject()) keys += fmt::format(" ({})", KeysOf(value));
  }
  return keys;
}

// Only Android has its own codes for Chinese: "zh-Hant" becomes "zh_hk" there but stays "zh-Hant"
// on iOS. Other codes pass unchanged.
std::string DeskLanguage(const std::string& languageCode, Platform platform) {
  if (platform != Platform::Android) return languageCode;
  if (languageCode == "zh-Hant") return "zh_hk";
  return languageCode == "zh-Hans" ? "zh_cn" : languageCode;
}

/// Missing unless the push message is the support desk's.
Json ReadSupportPush(const std::string& payload) try {
  const Json message = Json::Parse(payload);
  // A message of another origin gives the empty `Json`, which the listener in `ListenToPush` tests
  // for and ignores.
  return message["origin"] == Json("helpshift") ? message : Json();
} catch (const JsonError&) {
  // A payload that isn't JSON is treated like another sender's message, so the exception doesn't
  // reach the plugin's event.
  return {};
}

}  // namespace

void HelpshiftManager::Init() {
  subscriptions_ += services_.Get<EventManager>().initialLoadCompleteSignal.AddListener([this] { OnLoadComplete(); });
}

void HelpshiftManager::OnLoadComplete() {
  if (!services_.Get<ConfigManager>().Config().helpshiftEnabled) return;
  // The signal can come again after a restart. Without this check the desk would be installed
  // twice and its listeners would run twice.
  if (!desk_) StartDesk();
  // After each restart too, which may have changed the account.
  SetIdentity(services_.Get<network::ISignInFlow>().IsLoggedIn());
}

void HelpshiftManager::StartDesk() {
  log_.Info("InitializeSDK");
  // Set before the listeners below are added, because they use the pointer without a check.
  desk_ = &services_.Get<ISupportDesk>();
  desk_->Install(services_.Get<HelpshiftCallback>());
  // The answer comes through the callback, so this has to follow `Install`.
  desk_->RequestUnreadMessagesCount();

  auto& user = services_.Get<ISupportUser>();
  subscriptions_ += user.LoginSuccessSignal().AddListener([this] {
    log_.Info("Setting helpshift sdk info to social user after successful login.");
    SetIdentity(true);
  });
  subscriptions_ += user.LogoutSuccessSignal().AddListener([this] {
    log_.Info("Setting helpshift sdk back to anonymous user after logging out of social network.");
    // The social user leaves first; then the desk gets the player's account again under the
    // anonymous name.
    desk_->Logout();
    SetIdentity(false);
  });
  // Without this option the desk gets neither a push token nor push messages from here.
  if (services_.Get<ConfigManager>().Config().otherlevelsEnabled) ListenToPush();
  subscriptions_ += services_.Get<Device>().Quitting().AddListener([this] { desk_->OnApplicationQuit(); });
}

void HelpshiftManager::ListenToPush() {
  subscriptions_ += services_.Get<NotificationManager>().RegisterForNotifications([this](const std::string& token) {
    log_.Info("The support desk gets the push token.");
    desk_->RegisterDeviceToken(token);
  });
  subscriptions_ += services_.Get<INotificationPlugin>().MessageEvent().AddListener([this](const std::string& payload) {
    if (const Json message = ReadSupportPush(payload)) desk_->HandlePushNotification(message);
  });
}

// Needs a started desk. `OnLoadComplete` sees to that, and the other callers are listeners that
// `StartDesk` adds.
void HelpshiftManager::SetIdentity(bool isSignedIn) const {
  // A signed-in user without metadata isn't logged in: the error is logged and the desk keeps the
  // identity it had.
  if (isSignedIn && !services_.Get<ISupportUser>().GetMetadata()) {
    return log_.Error("Failed to register user info in helpshift, userinfo object was null!");
  }
  // The identifier is the player's account ID in both cases; only the name tells a social user
  // from an anonymous one.
  desk_->Login(services_.Get<player::PlayerProgressManager>().AccountId(), isSignedIn ? "SocialUser" : "AnonymousUser");
}

Json HelpshiftManager::CollectMetadata(const std::vector<std::string>& extraTags) const {
  Json metadata = MetadataOf(services_.Get<player::PlayerProgressManager>());
  const bool isSignedIn = services_.Get<network::ISignInFlow>().IsLoggedIn();
  if (isSignedIn) {
    for (const auto& [key, value] : services_.Get<ISupportUser>().GetMetadata().Members()) metadata.Set(key, value);
  }
  // The sign-in state is the first tag and the caller's follow in their order: a signed-in player
  // with the extra tag "shop" gets "social_connected", "shop".
  Json tags = Json::Array({isSignedIn ? "social_connected" : "anonymous"});
  for (const std::string& tag : extraTags) tags.Append(tag);
  return metadata.Set("hs-tags", std::move(tags));
}

void HelpshiftManager::ShowFAQs(const std::vector<std::string>& extraTags) const {
  const Platform platform = services_.Get<NativeBridge>().Info().platform;
  Json config = Json::Object({{"gotoConversationAfterContactUs", "yes"},
                              {"enableContactUs", "yes"},
                              {"hideNameAndEmail", "yes"},
                              {"enableFullPrivacy", "yes"}});
  if (platform == Platform::Ios) config.Set("presentFullScreenOniPad", "yes");
  config.Set("hs-custom-metadata", CollectMetadata(extraTags));
  log_.Info("Starting faq in helpshift with config {}", KeysOf(config));
  // Without a started desk nothing opens, though the config has been built and its keys logged.
  if (desk_) desk_->ShowFAQs(DeskLanguage(services_.Get<config::Localizer>().CurrentLanguageCode(), platform), config);
}

void HelpshiftManager::ShowReviewReminder() const {
  auto& bridge = services_.Get<NativeBridge>();
  if (bridge.Info().platform == Platform::Ios) {
    if (bridge.GetOSVersion() < kFirstIosWithReviewPrompt) {
      return log_.Warn("iOS version before 10.3 does not support app review inside the app.");
    }
    bridge.RequestStoreReview();
  } else if (bridge.Info().platform == Platform::Android) {
    // Android's rating dialog belongs to the desk, so it needs a started one. The iOS branch asks
    // the system through the bridge and works without it.
    if (!desk_) return;
    const AppConfig& config = services_.Get<ConfigManager>().Config();
    desk_->ShowAlertToRateApp(network::ResolveUri(config.networkEndpoint, config.AppStoreUrl()));
  } else {
    return log_.Warn("No app review dialog for this platform.");
  }
  // The early returns above skip this, so the event is logged only after a review was requested
  // from the system or the desk.
  services_.Get<analytics::AppRatingBILogger>().LogAppRatingDialogOpen();
}

}  // namespace velkor::platform
