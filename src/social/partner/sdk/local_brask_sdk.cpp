/*
 * Implements the partner's interface with JSON posts to one configured server. A request takes the
 * next id, starts a coroutine and returns at once; the coroutine fills the caches and queues an
 * event, which PollEvent hands out in order of arrival. The getters only read those caches, so
 * they know nothing before the matching request has completed. Init has to come first, since
 * without a url each call to the server gives an empty reply, and a connect then supplies the
 * session key and user id that later calls use. Logging out empties the account and message
 * caches.
 */
#include "social/partner/sdk/local_brask_sdk.h"

#include "base/files.h"
#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "base/text/hash.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "network/transport/network_manager.h"
#include "social/local_service.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::social {

using namespace brask;

namespace {

constexpr std::string_view kLoginFile = "partner-login";
constexpr double kSecondsBetweenRetries = 20;

// A message without an "Id" counts as 0.
uint32_t IdOf(const Json& message) { return static_cast<uint32_t>(message["Id"].AsLong(0)); }

}  // namespace

LocalBraskSdk::LocalBraskSdk(network::NetworkManager& network, Device& device, Dependencies services,
                             CoroutineRunner& runner)
    : network_(network), device_(device), services_(services), tasks_(runner) {}

Result LocalBraskSdk::Init(const std::vector<InitParameter>& parameters) {
  // A parameter that is absent and one that is empty both give an empty text.
  const auto valueOf = [&parameters](ConfigKey key) {
    const auto found = std::ranges::find(parameters, key, &InitParameter::key);
    return found == parameters.end() ? std::string() : found->value;
  };
  // Paths such as "connect" are appended unchanged, so the url has to end with its own separator.
  url_ = valueOf(ConfigKey::ServerUrl);
  try {
    // No file means no kept login. A read error is only logged, and the player can still connect
    // without it.
    keptLogin_ = ReadFile(device_.Folder() / kLoginFile).value_or("");
  } catch (const std::system_error& error) {
    QvLog::LogWarning("The last login at the partner can't be read: {}", error.what());
  }
  return url_.empty() ? Result::Error : Result::Success;
}

void LocalBraskSdk::OnAppResume() {
  if (isPushEnabled_) tasks_.Start(CoFetchPushes());
}

void LocalBraskSdk::Term() {
  // The coroutines stop before the queue is emptied, so that none adds an event afterwards. With
  // the url gone, a later CoCall returns an empty reply without using the network.
  tasks_.StopAll();
  url_.clear();
  events_.clear();
}

std::optional<BraskSdkEvent> LocalBraskSdk::PollEvent() {
  if (events_.empty()) return std::nullopt;
  // Moved out before the pop, which destroys the element.
  BraskSdkEvent event = std::move(events_.front());
  events_.pop_front();
  return event;
}

void LocalBraskSdk::Complete(EventType type, int32_t requestId, bool isSuccess) {
  events_.push_back({type, EventRequestCompleted{requestId, isSuccess ? Result::Success : Result::Error}});
}

Task<Json> LocalBraskSdk::CoCall(std::string path, Json body) {
  if (url_.empty()) co_return Json();
  // The session key is empty until a connect succeeds; the install id goes along with each call.
  network::Request request = network::Request::Post(url_ + path, body.Set("InstallId", TrackingGetInstallId()));
  request.headers.Set("Authorization", "Bearer " + sessionKey_);
  co_return co_await CoCallService(network_, std::move(request));
}

Task<Json> LocalBraskSdk::CoCallForUser(std::string path, Json body) {
  // Remembers the number of logouts before the wait. If the call starts at 2 and the count is 3
  // when the reply comes, the reply belongs to the previous player and is dropped, which the
  // caller sees as a failure.
  const int logouts = logouts_;
  const Json reply = co_await CoCall(std::move(path), std::move(body));
  co_return logouts == logouts_ ? reply : Json();
}

// Drops the reply, so whoever starts this never learns whether the post arrived.
Task<> LocalBraskSdk::CoPost(std::string path, Json body) { co_await CoCall(std::move(path), std::move(body)); }

int32_t LocalBraskSdk::NetworkConnect(Network network) {
  // Only one connect runs at a time. Without the stop, an older one still in its retry loop could
  // later overwrite the session of the new one. A connect stopped before its reply queues no event
  // for its id.
  connecting_.Stop();
  connecting_ = tasks_.Start(CoConnect(++lastRequestId_, network));
  return lastRequestId_;
}

void LocalBraskSdk::NetworkSetAutoConnectRetries(bool isEnabled) { retriesConnect_ = isEnabled; }

Task<> LocalBraskSdk::CoConnect(int32_t requestId, Network network) {
  // Kept for the retries, which repeat the same request with the login known at the start.
  const Json request = Json::Object({{"Network", EnumName(network)}, {"SessionKey", keptLogin_}});
  Json reply = co_await CoCall("connect", request);
  if (!co_await CoConfirmSignIn(services_, reply))
    reply = Json::Object({{"Result", EnumName(NetworkConnectResult::UserCancelled)}});
  // Reads the variable and not a copy, so the retry loop below sees each new reply. A missing or
  // unknown result counts as Failed.
  const auto resultOf = [&reply] {
    return ParseEnum<NetworkConnectResult>(reply["Result"].AsText("")).value_or(NetworkConnectResult::Failed);
  };
  if (resultOf() != NetworkConnectResult::Success) {
    // The failure is reported before the retries. When one of them succeeds, a second completion
    // with the same requestId follows, so a receiver has to expect Failed and then Success for one
    // request.
    events_.push_back(
        {EventType::NetworkConnectCompleted, EventNetworkConnectCompleted{requestId, network, resultOf()}});
    // Only a connect that needs no login is retried, quietly.
    if (reply || (network == Network::Facebook && keptLogin_.empty())) co_return;
    // Reached only after an empty reply: a refusal by the server or a cancelled sign-in has
    // content and has returned above.
    while (resultOf() != NetworkConnectResult::Success) {
      co_await RealSeconds(kSecondsBetweenRetries);
      // Checked after the wait, so switching the retries off takes effect up to 20 seconds later,
      // and without an event.
      if (!retriesConnect_) co_return;
      reply = co_await CoCall("connect", request);
    }
  }
  // Nothing suspends from here to the end, so the new session and both its events appear together.
  connectedNetwork_ = network;
  coreUserId_ = reply["CoreUserId"].AsLong(0);
  sessionKey_ = reply["SessionKey"].AsText("");
  // Only a Facebook login is kept for the next start; connecting to another network leaves the
  // file as it is.
  if (network == Network::Facebook) KeepLogin(sessionKey_);
  events_.push_back({EventType::NetworkConnectionStatusUpdated,
                     EventNetworkConnectionStatusUpdated{NetworkConnectionState::Connected, network, network}});
  events_.push_back(
      {EventType::NetworkConnectCompleted,
       EventNetworkConnectCompleted{requestId, network, NetworkConnectResult::Success, coreUserId_, sessionKey_}});
}

void LocalBraskSdk::KeepLogin(std::string sessionKey) {
  // The exchange stores the new key and gives back the old one; if they are equal, the file needs
  // no write. When the write fails, the new key still holds for this run.
  if (std::exchange(keptLogin_, sessionKey) == sessionKey) return;
  try {
    WriteFile(device_.Folder() / kLoginFile, sessionKey);
  } catch (const std::system_error& error) {
    QvLog::LogWarning("The login at the partner can't be kept: {}", error.what());
  }
}

int32_t LocalBraskSdk::NetworkLogout() {
  // Makes CoCallForUser discard the replies still under way, which would otherwise refill the
  // caches cleared below.
  ++logouts_;
  // Leaves an empty file, which the next Init reads as no login.
  KeepLogin({});
  connectedNetwork_ = Network::Unknown;
  sessionKey_.clear();
  // Both account containers go together, because the map points into the list by position. Ids
  // start again at 1, so one kept from before the logout may come to mean somebody else.
  accounts_.clear();
  accountIds_.clear();
  messages_.clear();
  deletedMessages_.clear();
  // Kept in a local, since NetworkConnect below takes a further id.
  const int32_t requestId = ++lastRequestId_;
  Complete(EventType::NetworkLogoutCompleted, requestId, true);
  // The player goes on without the former login. The logout event is already queued, so it comes
  // before the events of this connect.
  NetworkConnect(Network::Braskhold);
  return requestId;
}

// Loads the player like anyone else, as a list of one id, which a connect must have set before.
int32_t LocalBraskSdk::AccountRequestCurrent() {
  tasks_.Start(CoLoadAccounts(++lastRequestId_, EventType::AccountRequestCurrentCompleted, "users",
                              Json::Object({{"Ids", Json::Array({coreUserId_})}})));
  return lastRequestId_;
}

int32_t LocalBraskSdk::AccountRequestAppFriends() {
  tasks_.Start(
      CoLoadAccounts(++lastRequestId_, EventType::AccountRequestAppFriendsCompleted, "friends", Json::Object()));
  return lastRequestId_;
}

int32_t LocalBraskSdk::AccountRequestUsers(const std::vector<int64_t>& coreUserIds) {
  tasks_.Start(CoLoadAccounts(++lastRequestId_, EventType::AccountRequestUsersCompleted, "users",
                              Json::Object({{"Ids", Write(coreUserIds)}})));
  return lastRequestId_;
}

Task<> LocalBraskSdk::CoLoadAccounts(int32_t requestId, EventType completed, std::string path, Json body) {
  const Json reply = co_await CoCallForUser(std::move(path), std::move(body));
  const Json& users = reply["Users"];
  for (size_t i = 0; i < users.Size(); ++i) AddAccount(users[i]);
  // An empty list is a success; only a reply without a list is an error.
  Complete(completed, requestId, users.IsArray());
}

int32_t LocalBraskSdk::AddAccount(const Json& person) {
  const int64_t coreUserId = person["CoreUserId"].AsLong(0);
  // An account's id is its position plus one: with three accounts known, a new person gets id 4 at
  // index 3. A known person keeps the id, and only the data is replaced.
  const auto [known, isNew] = accountIds_.try_emplace(coreUserId, static_cast<int32_t>(accounts_.size() + 1));
  if (isNew) accounts_.emplace_back();
  const int32_t id = known->second;
  const auto text = [&person](const char* key) { return std::string(person[key].AsText("")); };
  const AccountFlag flag = person["IsFriend"].AsBool(false) ? AccountFlag::AppUser : AccountFlag::NonFriendUser;
  accounts_[id - 1] = {{id, coreUserId, flag, text("DisplayName"), text("FirstName"), text("LastName")},
                       text("AvatarUrl")};
  return id;
}

// Compares the whole value, so the mask is to be a single flag.
uint32_t LocalBraskSdk::AccountGetCount(AccountFlag mask) const {
  return std::ranges::count(accounts_, mask, [](const Account& account) { return account.data.accountFlags; });
}

int32_t LocalBraskSdk::AccountGetIdByIndex(uint32_t index, AccountFlag mask) const {
  for (const Account& account : accounts_) {
    // The index counts down only on accounts that match. For index 1 among friend, stranger,
    // friend, the first friend lowers it to 0, the stranger is passed over and the third account
    // is returned.
    if (account.data.accountFlags == mask && index-- == 0) return account.data.accountId;
  }
  return 0;
}

int32_t LocalBraskSdk::AccountGetCurrent() const {
  // Gives 0 until the player's own account has been loaded, and again after a logout.
  return AccountGetDataByCoreUserId(coreUserId_).value_or(AccountData()).accountId;
}

std::optional<AccountData> LocalBraskSdk::AccountGetData(int32_t accountId) const {
  // Valid ids run from 1 to the size: with two accounts, 0 and 3 are both refused.
  if (accountId < 1 || accountId > std::ssize(accounts_)) return std::nullopt;
  return accounts_[accountId - 1].data;
}

std::optional<AccountData> LocalBraskSdk::AccountGetDataByCoreUserId(int64_t coreUserId) const {
  const auto id = accountIds_.find(coreUserId);
  return id == accountIds_.end() ? std::nullopt : AccountGetData(id->second);
}

std::string LocalBraskSdk::AccountGetAvatarUrl(int32_t accountId) const {
  // The lookup checks the range before the list is indexed.
  return AccountGetData(accountId) ? accounts_[accountId - 1].avatarUrl : "";
}

bool LocalBraskSdk::FacebookHasPermission(FacebookPermission) const { return connectedNetwork_ == Network::Facebook; }

int32_t LocalBraskSdk::FacebookExtendPermissions(const std::vector<FacebookPermission>&) {
  // Nobody is asked: the answer is queued at once and depends only on the network.
  Complete(EventType::FacebookExtendPermissionsCompleted, ++lastRequestId_, connectedNetwork_ == Network::Facebook);
  return lastRequestId_;
}

int32_t LocalBraskSdk::MessagesRequestMessages() {
  tasks_.Start(CoLoadMessages(++lastRequestId_));
  return lastRequestId_;
}

Task<> LocalBraskSdk::CoLoadMessages(int32_t requestId) {
  const Json list = (co_await CoCallForUser("messages", Json::Object()))["Messages"];
  // A failed load keeps the messages from before; an empty list clears them.
  if (list.IsArray()) {
    messages_.clear();
    for (Json message : list.Items()) {
      if (deletedMessages_.contains(IdOf(message))) continue;  // the reply may be older than the deletion
      // Turns the sender into an account, so that the id from MessagesGetMessageSender works with
      // the account getters.
      const int32_t sender = AddAccount(message["From"]);
      messages_.push_back(message.Set("Sender", sender));
    }
  }
  Complete(EventType::MessagesRequestMessagesCompleted, requestId, list.IsArray());
}

uint32_t LocalBraskSdk::MessagesGetMessageCount(MessagesType type) const {
  // There are no messages of type AppLink here, so asking for one by index gives nothing.
  return type == MessagesType::AppMessage ? messages_.size() : 0;
}

std::optional<MessagesIncoming> LocalBraskSdk::MessagesGetMessageByIndex(uint32_t index, MessagesType type) const {
  if (index >= MessagesGetMessageCount(type)) return std::nullopt;
  return MessagesIncoming{IdOf(messages_[index])};
}

Json LocalBraskSdk::FindMessage(uint32_t messageId) const {
  const auto found = std::ranges::find(messages_, messageId, IdOf);
  // An unknown id gives an empty Json, from which the getters below read 0 or an empty text.
  return found == messages_.end() ? Json() : *found;
}

int32_t LocalBraskSdk::MessagesGetMessageSender(uint32_t messageId) const {
  return FindMessage(messageId)["Sender"].AsInt(0);
}

std::string LocalBraskSdk::MessagesGetMessageType(uint32_t messageId) const {
  return std::string(FindMessage(messageId)["Type"].AsText(""));
}

std::string LocalBraskSdk::MessagesGetMessageData(uint32_t messageId) const {
  return std::string(FindMessage(messageId)["Data"].AsText(""));
}

Result LocalBraskSdk::MessagesDeleteMessage(uint32_t messageId) {
  // An unknown id doesn't reach the server, so deleting the same message twice gives Error the
  // second time.
  if (std::erase_if(messages_, [=](const Json& message) { return IdOf(message) == messageId; }) == 0)
    return Result::Error;
  // Remembered until the logout, for lists that were requested before the deletion.
  deletedMessages_.insert(messageId);
  tasks_.Start(CoPost("messages/delete", Json::Object({{"Id", messageId}})));
  return Result::Success;
}

bool LocalBraskSdk::MessagesCanSendMessageTo(int32_t accountId) const {
  // Only a friend can receive a message. An unknown id falls back to AccountFlag::None and gives
  // false.
  return AccountGetData(accountId).value_or(AccountData()).accountFlags == AccountFlag::AppUser;
}

int32_t LocalBraskSdk::MessagesSendMessage(const MessagesOutgoing& message, const std::vector<int32_t>& recipients) {
  if (connectedNetwork_ != Network::Facebook) return -1;
  Json to = Json::Array();
  for (const int32_t id : recipients) {
    // The server knows people by coreUserId; the account ids mean something only within this run.
    if (const auto account = AccountGetData(id)) to.Append(account->coreUserId);
  }
  tasks_.Start(
      CoSendMessage(++lastRequestId_, Json::Object({{"To", to}, {"Type", message.type}, {"Data", message.data}})));
  return lastRequestId_;
}

Task<> LocalBraskSdk::CoSendMessage(int32_t requestId, Json message) {
  auto& dialogs = services_.Get<ui::ILegacyDialogFactory>();
  // Without recipients the message is an invitation, which the player confirms first. A refusal
  // leaves the result at Cancel, and the completion event follows in either case.
  const bool isInvitation = message["To"].Size() == 0;
  MessagesSendResult result = MessagesSendResult::Cancel;
  if (!isInvitation || co_await CoConfirmInvitation(dialogs, co_await CoCall("messages/invitable"))) {
    const bool isSent = bool(co_await CoCall("messages/send", message));
    if (isInvitation) ShowInvitationOutcome(dialogs, isSent);
    result = isSent ? MessagesSendResult::Success : MessagesSendResult::Error;
  }
  events_.push_back({EventType::MessagesSendMessageCompleted, EventMessagesSendMessageCompleted{requestId, result}});
}

bool LocalBraskSdk::ServiceProcessQuery(uint32_t, uint32_t placement) {
  if (sessionKey_.empty()) return false;
  tasks_.Start(CoQuery(placement));
  // True means that the query is under way, not that there is something to show. If a message
  // comes, an event tells of it.
  return true;
}

Task<> LocalBraskSdk::CoQuery(uint32_t placement) {
  const std::string language = services_.Get<config::Localizer>().CurrentLanguageCode();
  const Json message =
      (co_await CoCall("service/query", Json::Object({{"Placement", placement}, {"Language", language}})))["Message"];
  // The files have to be on disk before the event is queued, because ServiceGetMessageResource
  // only works out a path and doesn't download.
  if (!message.IsObject() || !co_await CoDownloadResources(message)) co_return;
  events_.push_back({EventType::ServiceDisplayMessage, EventServiceDisplayMessage{AddServiceMessage(message)}});
}

std::filesystem::path LocalBraskSdk::FileOf(std::string_view url) const {
  // The name is the hash of the url in eight hex digits, so writer and reader arrive at the same
  // file without a table.
  return device_.Folder() / "partner" / fmt::format("{:08x}", Fnv1a(url));
}

Task<bool> LocalBraskSdk::CoDownloadResources(Json message) {
  for (const auto& [key, url] : message["Resources"].Members()) {
    const network::HttpReply reply =
        co_await network_.CoSendElsewhere(network::Request::Get(std::string(url.AsText(""))));
    // One failed download gives up the whole message, with its parts; files already written stay.
    if (reply.status != 200) co_return false;
    WriteFile(FileOf(url.AsText("")), reply.body);
  }
  for (const Json& part : message["SubMessages"].Items()) {
    if (!co_await CoDownloadResources(part)) co_return false;
  }
  co_return true;
}

uint32_t LocalBraskSdk::AddServiceMessage(Json message) {
  Json ids = Json::Array();
  // The parts go in first and are replaced by their ids. A new message with two new parts in an
  // empty list gets id 2, its parts 0 and 1. A repeat of it yields the same part ids, so the
  // comparison below recognises the whole.
  for (const Json& part : message["SubMessages"].Items()) ids.Append(AddServiceMessage(part));
  message.Set("SubMessages", ids);
  const auto known = std::ranges::find(serviceMessages_, message);  // services send the same ones again and again
  // The id is the position in the list, which a logout doesn't clear, so ids handed out earlier
  // stay valid.
  if (known != serviceMessages_.end()) return known - serviceMessages_.begin();
  serviceMessages_.push_back(message);
  return serviceMessages_.size() - 1;
}

Json LocalBraskSdk::FindServiceMessage(uint32_t messageId) const {
  return messageId < serviceMessages_.size() ? serviceMessages_[messageId] : Json();
}

std::optional<ServiceMessage> LocalBraskSdk::ServiceGetMessage(uint32_t messageId) const {
  const Json message = FindServiceMessage(messageId);
  if (!message) return std::nullopt;
  // The type is fixed, and a view type that has no matching name becomes Unknown.
  return ServiceMessage{
      messageId, ServiceMessageType::Spotlight,
      ParseEnum<ServiceMessageViewType>(message["ViewType"].AsText("")).value_or(ServiceMessageViewType::Unknown)};
}

uint32_t LocalBraskSdk::ServiceGetSubMessageCount(uint32_t messageId) const {
  return FindServiceMessage(messageId)["SubMessages"].Size();
}

uint32_t LocalBraskSdk::ServiceGetSubMessageByIndex(uint32_t messageId, uint32_t index) const {
  // The braces make the index a size_t, which selects by position and not by key. Without such a
  // part the result is kServiceNullMessageId.
  return FindServiceMessage(messageId)["SubMessages"][size_t{index}].AsLong(kServiceNullMessageId);
}

std::optional<std::string> LocalBraskSdk::ServiceGetMessageText(uint32_t messageId, std::string_view key) const {
  const Json text = FindServiceMessage(messageId)["Texts"][key];
  // Tells a missing text from an empty one, which is returned as it is.
  if (!text.IsText()) return std::nullopt;
  return std::string(text.AsText());
}

std::optional<ServiceResource> LocalBraskSdk::ServiceGetMessageResource(uint32_t messageId,
                                                                        std::string_view key) const {
  const Json url = FindServiceMessage(messageId)["Resources"][key];
  if (!url.IsText()) return std::nullopt;
  return ServiceResource{FileOf(url.AsText()).string()};
}

void LocalBraskSdk::ServiceMessageDisplayed(uint32_t messageId, bool isIconTouch, bool success) {
  tasks_.Start(
      CoPost("track", Json::Object({{"Displayed", messageId}, {"IsIconTouch", isIconTouch}, {"Success", success}})));
}

void LocalBraskSdk::ServiceExecuteMessageAction(uint32_t messageId, std::string_view actionKey) {
  tasks_.Start(CoPost("track", Json::Object({{"Message", messageId}, {"Action", actionKey}})));
  const Json link = FindServiceMessage(messageId)["Link"];
  // Each action is tracked, but only the link action opens an address, and only if the message has
  // one.
  if (actionKey == kServiceActionKeyLink && link.IsText()) tasks_.Start(CoOpenAddress(std::string(link.AsText())));
}

/// Without a browser a dialog tells the address, and would push back one that isn't closing yet.
Task<> LocalBraskSdk::CoOpenAddress(std::string address) {
  co_await NextFrame();
  device_.OpenAddress(address);
}

bool LocalBraskSdk::NotificationsIsPushSupported() const { return true; }
bool LocalBraskSdk::NotificationsIsPushEnabled() const { return isPushEnabled_; }

void LocalBraskSdk::NotificationsEnableForPush() {
  isPushEnabled_ = true;
  // The install id serves as the token. Each call queues another registration, even when push was
  // already enabled.
  events_.push_back(
      {EventType::NotificationsTokenRegistration, EventNotificationsTokenRegistration{TrackingGetInstallId()}});
}

/// Push messages wait at the server until the game returns to the foreground.
Task<> LocalBraskSdk::CoFetchPushes() {
  const Json pushes = (co_await CoCall("pushes"))["Pushes"];
  for (size_t i = 0; i < pushes.Size(); ++i) {
    // A push that doesn't say counts as clicked.
    const bool isClicked = pushes[i]["IsClicked"].AsBool(true);
    events_.push_back({isClicked ? EventType::NotificationsPushClicked : EventType::NotificationsPushReceived,
                       EventNotificationsPush{std::string(pushes[i]["Payload"].AsText(""))}});
  }
}

void LocalBraskSdk::TrackingTrackEvent(const std::string& json) {
  // The JSON travels as a text inside the body, not as a nested object.
  tasks_.Start(CoPost("track", Json::Object({{"Event", json}})));
}

std::string LocalBraskSdk::TrackingGetInstallId() const { return device_.Id(); }
// Keeps the last player's id after a logout until the next connect succeeds.
int64_t LocalBraskSdk::TrackingGetCoreUserId() const { return coreUserId_; }

}  // namespace velkor::social
