/*
 * Runs the partner SDK's connection, login, profile and friends requests as coroutines that end
 * when an event arrives. A method makes an SDK call and then waits in CoWaitFor; the poller
 * meanwhile dispatches events to OnEvent, which first updates the stored state and then counts the
 * completion that the waiting coroutine looks for. InitSDK has to come first, since it subscribes
 * OnEvent and starts the library. Connection results set the network, session key and user id, and
 * account results set the profile and the friends.
 */
#include "social/partner/brask_sdk_controller.h"

#include "base/log/log.h"
#include "base/text/text.h"
#include "engine/device/device.h"
#include "engine/draw/drawing.h"
#include "engine/resources.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/account/stored_credentials.h"
#include "network/i_network_error_handler.h"
#include "social/auth/social_analytics_tracker.h"
#include "social/auth/social_permission_manager.h"
#include "social/partner/brask_sdk_event_poller.h"
#include "social/partner/sdk/brask_sdk.h"
#include "social/partner/sdk/brask_sdk_settings.h"
#include "social/time_limit.h"

namespace velkor::social {

using namespace brask;

BraskSdkController::BraskSdkController(BraskSdk& sdk, BraskSdkEventPoller& poller,
                                       const SocialAnalyticsTracker& analytics, Dependencies services,
                                       CoroutineRunner& runner, Named<Logger, "SOCIAL"> log)
    : sdk_(sdk), poller_(poller), analytics_(analytics), services_(services), log_(log), tasks_(runner) {
  socialUser_.name = "Guest";
}

TaskHandle BraskSdkController::InitSDK() {
  // A second call gets an empty handle, so the listener and the start-up coroutine exist only
  // once.
  if (std::exchange(isInitialized_, true)) return {};
  // Subscribed before CoInit runs, so that the result of its connect finds a listener.
  events_ = poller_.BraskEventSignal().AddListener([this](const BraskSdkEvent& event) { OnEvent(event); });
  log_.Info("Brask SDK Start");
  return tasks_.Start(CoInit());
}

Task<> BraskSdkController::CoInit() {
  const auto& settings = services_.Get<BraskSdkSettings>();
  const std::string certificates =
      GetSslPemFilePath(services_.Get<Resources>(), services_.Get<Device>().Folder(), "ca-bundle.crt");
  // The settings ask for SSL but there is no certificate file. This is treated as a failed start,
  // and the `||` below then leaves Init uncalled.
  const bool wouldSkipChecks = settings.brask.serverSupportsSsl && certificates.empty();
  sdk_.SetLogLevel(settings.logLevel);
  if (wouldSkipChecks || sdk_.Init(settings.GetInitParameters(services_.Get<Scene>().System<Drawing>().GetScreen(),
                                                              certificates)) != Result::Success) {
    log_.Error("Init failed! Check error logs.");
    co_return;
  }
  log_.Info("Init success!");
  sdk_.OnAppStart();
  connectRequest_ = sdk_.NetworkConnect(ChooseNetwork());
  sdk_.NetworkSetAutoConnectRetries(true);
  // The result is ignored on purpose: after a timeout the start-up goes on, and a connection that
  // succeeds later is picked up in OnNetworkConnectCompleted.
  co_await CoWaitFor(EventType::NetworkConnectCompleted, kSdkCallSeconds);
}

Network BraskSdkController::ChooseNetwork() const {
  // A guest who is always connected would be another user at the second start.
  const bool isSignedIn =
      services_.Get<network::StoredCredentials>().HasSocialAuthCredentials() ||
      services_.Get<ConfigManager>().Config().socialAuthStrategy == SocialAuthStrategy::AlwaysConnected;
  return isSignedIn ? Network::Facebook : Network::Braskhold;
}

// While isLoggingIn_ is set, ConnectFailed shows no error dialog. The cancelled flag is cleared
// first, so that an earlier cancellation isn't taken for the result of this login.
Task<> BraskSdkController::CoLogin() {
  isLoggingIn_ = true;
  isLoginCancelled_ = false;
  co_await CoConnect(Network::Facebook);
  isLoggingIn_ = false;
}

// A signed-in player reconnects through the same network; otherwise the choice is made as at the
// start.
TaskHandle BraskSdkController::RefreshToken() {
  return tasks_.Start(CoConnect(IsLoggedIntoSdk() ? network_ : ChooseNetwork()));
}

Task<> BraskSdkController::CoConnect(Network network) {
  connectRequest_ = sdk_.NetworkConnect(network);
  co_await CoWaitFor(EventType::NetworkConnectCompleted, kSdkDialogSeconds);
}

Task<> BraskSdkController::CoLogout() {
  // Set before the SDK has answered, so IsLoggedIntoSdk is false at once although network_ keeps
  // its value. The next successful connect clears it.
  isLoggedOut_ = true;
  logoutRequest_ = sdk_.NetworkLogout();
  co_await NextFrame();
}

Task<> BraskSdkController::CoLoadProfile() {
  sdk_.AccountRequestCurrent();
  co_await CoWaitFor(EventType::AccountRequestCurrentCompleted, kSdkCallSeconds);
}

// Expects the request to have been made just before. Events are dispatched only when the poller
// polls, so the completion can't slip in before the count is read.
Task<bool> BraskSdkController::CoWaitFor(EventType completion, double seconds) {
  awaited_.insert(completion);
  // Removes the entry on every way out, also after a timeout or when the coroutine is destroyed
  // while it waits.
  const Subscription forget([this, completion] { awaited_.erase(completion); });
  // A changed count ends the wait: if it was 2, the next completion makes it 3. Results are not
  // told apart here, so a request that failed also gives true.
  const int before = completions_[completion];
  if (co_await poller_.CoPollUntil([&] { return completions_[completion] != before; }, seconds)) co_return true;
  log_.Error("Brask SDK event {} didn't come in time.", static_cast<uint32_t>(completion));
  co_return false;
}

// The handlers run before the bookkeeping at the end, because OnNetworkConnectCompleted still has
// to see in awaited_ whether anyone waits for the connect.
void BraskSdkController::OnEvent(const BraskSdkEvent& event) {
  const auto* request = event.As<EventRequestCompleted>();
  switch (event.type) {
    case EventType::NetworkConnectCompleted: {
      const auto* connect = event.As<EventNetworkConnectCompleted>();
      OnNetworkConnectCompleted(connect);
      // If request 7 is the latest and the answer to 5 arrives, its state is taken over but the
      // wait for 7 goes on. An event without a record can't be compared and ends the wait.
      if (connect && connect->requestId < connectRequest_) return;  // not the one that is awaited
      break;
    }
    case EventType::NetworkConnectionStatusUpdated:
      if (const auto* status = event.As<EventNetworkConnectionStatusUpdated>()) {
        log_.Info("Brask Network status: {}, {}, {}", EnumName(status->connectionState), EnumName(status->network),
                  EnumName(status->requestedNetwork));
      }
      break;
    case EventType::AccountRequestCurrentCompleted:
      OnAccountRequestCurrentCompleted(request);
      break;
    case EventType::AccountRequestAppFriendsCompleted:
      ReadFriends(request, "friends");
      break;
    case EventType::AccountRequestUsersCompleted:
      ReadFriends(request, "users");
      break;
    case EventType::FacebookExtendPermissionsCompleted:
      if (request) log_.Info("OnExtendPermissionsCompleted result : {}", EnumName(request->result));
      break;
    default:
      break;
  }
  // Reached by every event type except an outdated connect, so a new request type can be awaited
  // without a case of its own.
  awaited_.erase(event.type);
  ++completions_[event.type];
}

void BraskSdkController::OnNetworkConnectCompleted(const EventNetworkConnectCompleted* connect) {
  // Handled apart from the other failures: the only way on is to quit the app, and no connection
  // state changes.
  if (connect && connect->result == NetworkConnectResult::CoreUserForgotten) {
    log_.Info("Core User Forgotten");
    return services_.Get<network::INetworkErrorHandler>().ShowCoreUserForgottenDialog(
        [&device = services_.Get<Device>()] { device.Quit(); });
  }
  if (!connect || connect->result != NetworkConnectResult::Success) return ConnectFailed(connect);

  log_.Info("Connection succeeded!");
  // The start-up has gone on without the profile if its connect failed.
  const bool isLate = !hasConnected_ && !awaited_.contains(EventType::NetworkConnectCompleted);
  coreUserId_ = connect->coreUserId;
  network_ = connect->networkId;
  sessionKey_ = connect->sessionKey;
  // Set only after isLate has been worked out, which needs the value from before this connect.
  hasConnected_ = true;
  isLoggedOut_ = false;
  log_.Info(" networktype : {} core user id : {}", EnumName(network_), coreUserId_);
  SetupPushNotification();
  services_.Get<EventManager>().networkRestoredSignal.Dispatch();  // a dialog may still say that it is lost
  // CoInit stopped waiting before this first connection came, so the profile is requested here. A
  // guest has none to load.
  if (isLate && IsLoggedIntoSdk()) sdk_.AccountRequestCurrent();
}

void BraskSdkController::ConnectFailed(const EventNetworkConnectCompleted* connect) {
  using enum NetworkConnectResult;
  log_.Error("Brask SDK Connection failed, (has Result: {})", connect ? EnumName(connect->result) : "null");
  // Without a record the reason is unknown: both flags keep their values, no dialog appears, and
  // only the log and the analytics hear of it.
  if (connect) {
    // These results are an answer about the player's login, so KnowsLoginState becomes true. Any
    // other failure, such as a lost network, sets it back to false.
    isRefused_ =
        connect->result == UserCancelled || connect->result == AuthenticationFailed || connect->result == InvalidToken;
    isLoginCancelled_ = connect->result == UserCancelled;
  }
  if (connect && !isLoginCancelled_ && !isLoggingIn_) {  // whoever asked for a login tells how it ended
    services_.Get<network::INetworkErrorHandler>().ShowNetworkErrorDialog([this] {
      // A guest's connection must not replace a login that has begun meanwhile.
      if (IsLoggedIntoSdk() || awaited_.contains(EventType::NetworkConnectCompleted)) return;
      connectRequest_ = sdk_.NetworkConnect(ChooseNetwork());
    });
  }
  // Reported for every failure that gets here, also for a cancelled login that shows no dialog.
  analytics_.LogSdkFailed(connect ? EnumName(connect->result) : "noevent");
}

void BraskSdkController::SetupPushNotification() {
  log_.Info("Setup BraskSdk PushNotifications");
  if (!sdk_.NotificationsIsPushSupported()) return log_.Warn("BraskSdk PushNotifications Is Not Supported");
  log_.Info(sdk_.NotificationsIsPushEnabled() ? "BraskSdk PushNotifications Is Enabled"
                                              : "BraskSdk PushNotifications Is Not Enabled");
  // Called after each successful connect, whether or not push is enabled already.
  sdk_.NotificationsEnableForPush();
  log_.Info("BraskSdk Refresh PushNotifications Token");
}

// On a failure, or when the SDK has no data for the current account, the previous profile stays,
// which is "Guest" at first.
void BraskSdkController::OnAccountRequestCurrentCompleted(const EventRequestCompleted* request) {
  if (!request || request->result != Result::Success) {
    return analytics_.LogProfileFailed(request ? EnumName(request->result) : "noevent");
  }
  const std::optional<AccountData> account = sdk_.AccountGetData(sdk_.AccountGetCurrent());
  if (!account) return;
  log_.Info("Current user: user id: {} core user id: {}", account->accountId, account->coreUserId);
  coreUserId_ = account->coreUserId;
  socialUser_ = GetUser(*account);
}

void BraskSdkController::ReadFriends(const EventRequestCompleted* request, std::string_view what) {
  if (!request) return;
  // Cleared before the result is checked, so a failed request leaves an empty list rather than the
  // old one.
  friends_.clear();
  if (request->result != Result::Success) {
    // Signing out ends the requests before it.
    if (request->requestId > logoutRequest_) log_.Error("Could not get {} from Brask SDK.{}", what, request->requestId);
    return;
  }
  // Goes from index to account id to data, and skips accounts for which the SDK has no data.
  for (uint32_t i = 0, count = sdk_.AccountGetCount(AccountFlag::AppUser); i < count; ++i) {
    if (const auto account = sdk_.AccountGetData(sdk_.AccountGetIdByIndex(i, AccountFlag::AppUser))) {
      friends_.push_back(GetUser(*account));
    }
  }
}

SocialUser BraskSdkController::GetUser(const AccountData& account) const {
  SocialUser user;
  // The core user id, not the account id, since FindAccount looks users up by it. The avatar below
  // needs the account id.
  user.userId = std::to_string(account.coreUserId);
  user.name = account.displayName;
  user.firstName = account.firstName;
  user.lastName = account.lastName;
  user.appInstalled = true;
  user.avatarUrl = sdk_.AccountGetAvatarUrl(account.accountId);
  return user;
}

// Asks only for what the SDK already holds and starts no request. An id that isn't a number gives
// nullopt.
std::optional<AccountData> BraskSdkController::FindAccount(std::string_view userId) const {
  const std::optional<int64_t> id = ParseInteger<int64_t>(userId);
  return id ? sdk_.AccountGetDataByCoreUserId(*id) : std::nullopt;
}

// The requested size is ignored, and an unknown user gives an empty address.
std::string BraskSdkController::GetProfileImageUrl(std::string_view userId, int, int) const {
  const std::optional<AccountData> account = FindAccount(userId);
  return account ? sdk_.AccountGetAvatarUrl(account->accountId) : "";
}

// Gives an empty list without the permission, nullopt when no answer comes in time, and otherwise
// the friends read last. A request that ends with an error also counts as an answer and gives an
// empty list.
Task<ISocialSdkController::Users> BraskSdkController::CoGetFriends() {
  auto& permissions = services_.Get<SocialPermissionManager>();
  if (!sdk_.FacebookHasPermission(FacebookPermission::ReadFriends) &&
      !permissions.IsFriendsPermissionRequestedFlagSet()) {
    log_.Info("No ReadFriends permission, start requesting ...");
    sdk_.FacebookExtendPermissions({FacebookPermission::ReadFriends});
    // Set before the player has answered, so that the next call doesn't ask again while the flag
    // stands.
    permissions.SetFriendsPermissionRequestedFlag();
    co_await CoWaitFor(EventType::FacebookExtendPermissionsCompleted, kSdkDialogSeconds);
  }
  // Checked again, as the player may have refused or the wait may have timed out.
  if (!sdk_.FacebookHasPermission(FacebookPermission::ReadFriends)) {
    log_.Info("No ReadFriends permission, return empty list");
    co_return std::vector<SocialUser>();
  }
  // If another call already waits for the friends, this one shares its request; the same
  // completion ends both waits.
  if (!awaited_.contains(EventType::AccountRequestAppFriendsCompleted)) sdk_.AccountRequestAppFriends();
  if (!co_await CoWaitFor(EventType::AccountRequestAppFriendsCompleted, kSdkCallSeconds)) co_return std::nullopt;
  log_.Info("Friends from Brask: {}", friends_.size());
  co_return friends_;
}

// Returns one entry for each id, in the given order. With "12" known to the SDK, the ids "12", "x"
// and "34" lead to a request for 34 only; "x" comes back as "Unknown", and so does "34" if its
// data doesn't arrive.
Task<ISocialSdkController::Users> BraskSdkController::CoGetUsers(std::vector<std::string> userIds) {
  // CoWaitFor can't tell two requests of one type apart, so an earlier one has to end first.
  co_await Until([this] { return !awaited_.contains(EventType::AccountRequestUsersCompleted); });
  std::vector<int64_t> missing;
  for (const std::string& id : userIds) {
    if (const auto number = ParseInteger<int64_t>(id); number && !FindAccount(id)) missing.push_back(*number);
  }
  if (!missing.empty()) {
    sdk_.AccountRequestUsers(missing);
    // The result isn't needed, because the lookup below shows which accounts have arrived.
    co_await CoWaitFor(EventType::AccountRequestUsersCompleted, kSdkCallSeconds);
  }
  std::vector<SocialUser> users;
  for (const std::string& id : userIds) {
    if (const std::optional<AccountData> account = FindAccount(id)) {
      users.push_back(GetUser(*account));
      continue;
    }
    log_.Warn("Could not find user with userId '{}'.", id);
    SocialUser& unknown = users.emplace_back();
    unknown.userId = id;
    unknown.name = unknown.firstName = unknown.lastName = "Unknown";
  }
  co_return users;
}

}  // namespace velkor::social
