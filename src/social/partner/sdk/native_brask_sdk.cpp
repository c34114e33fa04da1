/*
 * Forwards the SDK interface to the C functions of the partner's shared library, which `Call`
 * looks up by name each time. Arguments pass through `ToNative` to get their C types; results come
 * back as numbers, C strings or pointers to packed records. Text and records are copied into C++
 * values before a method returns, so the game holds no pointer into the library's memory.
 * `PollEvent` does the same for events and then gives the original back to the library.
 */
#include "social/partner/sdk/native_brask_sdk.h"

#include "base/not_supported_exception.h"

#include <dlfcn.h>

#include <cstddef>
#include <cstring>

namespace velkor::social {

using namespace brask;

namespace {

// Without a slash in the name, `dlopen` looks through the dynamic linker's search path.
constexpr const char* kLibrary = "libbrask-sdk.so";

// The C functions take flags and enumerations as 32-bit integers.
int32_t ToNative(bool value) { return value; }
// The overloads that change nothing are needed for an exact match: without the 64-bit one, for
// example, passing a core user id would be ambiguous between the others.
int32_t ToNative(int32_t value) { return value; }
uint32_t ToNative(uint32_t value) { return value; }
int64_t ToNative(int64_t value) { return value; }
const char* ToNative(const char* text) { return text; }
const void* ToNative(const void* records) { return records; }
// The result is signed for every enumeration. A caller whose C function takes an unsigned value
// casts before the call, as `AccountGetCount` does.
template <class Enum>
  requires std::is_enum_v<Enum>
int32_t ToNative(Enum value) {
  return static_cast<int32_t>(value);
}

// Keeps a null pointer apart from empty text. Callers that don't need the difference add
// `value_or("")`.
std::optional<std::string> CopyText(const char* text) { return text ? std::optional<std::string>(text) : std::nullopt; }

/// Copies the fields of one of the library's records, which follow each other without padding.
class PackedFields {
 public:
  explicit PackedFields(const void* record) : next_(static_cast<const std::byte*>(record)) {}
  // Reads the next field and moves on by its size, so the calls must follow the record's order and
  // name its exact types; nothing checks the record's length. Text is stored as a pointer, so it
  // takes up a pointer's size however long it is.
  template <class T>
  T Take() {
    if constexpr (std::same_as<T, std::string>) {
      return CopyText(Take<const char*>()).value_or("");
    } else {
      T value;
      // Without padding a field may lie at an address that its type isn't aligned for. Copying
      // bytes works there, while reading through a cast pointer would be undefined.
      std::memcpy(&value, next_, sizeof value);
      next_ += sizeof value;
      return value;
    }
  }

 private:
  const std::byte* next_;
};

/// A record whose first fields have these types, in the library and here. Empty when there is none.
template <class Record, class... Field>
std::optional<Record> CopyRecord(const void* record) {
  if (!record) return std::nullopt;
  PackedFields fields(record);
  return Record{fields.Take<Field>()...};  // braces keep their order
}

// The types alone give the offsets: the 32-bit field is at 0, the 64-bit one at 4 and the flags at
// 12. An ordinary struct on a 64-bit platform would have the second at 8, which is why the record
// can't simply be cast.
std::optional<AccountData> CopyAccount(const void* account) {
  return CopyRecord<AccountData, int32_t, int64_t, AccountFlag, std::string, std::string, std::string>(account);
}

template <class Payload, class... Field>
BraskSdkEvent CopyEvent(EventType type, const void* data) {
  BraskSdkEvent event{type};
  // An event without data is still passed on with its type, and `event.data` then keeps its
  // default value.
  if (auto payload = CopyRecord<Payload, Field...>(data)) event.data = *std::move(payload);
  return event;
}

// Goes through a struct of its own because the library's record and the game's event don't have
// the same fields.
BraskSdkEvent CopyStatusEvent(const void* data) {
  struct Status {
    NetworkConnectionState state;
    Network network;
    // Read only to step over it: the event has no place for it, but `requestedNetwork` comes after
    // it in the record.
    int32_t requestId;
    Network requestedNetwork;
  };
  BraskSdkEvent event{EventType::NetworkConnectionStatusUpdated};
  if (const auto status = CopyRecord<Status, NetworkConnectionState, Network, int32_t, Network>(data))
    event.data = EventNetworkConnectionStatusUpdated{status->state, status->network, status->requestedNetwork};
  return event;
}

// Picks the record's layout by the event's type. Each list of types must match what the library
// sends for that event, as a wrong one would read the wrong bytes. Calls that name a payload go to
// the template above, and calls that name none come here, since the payload can't be deduced.
BraskSdkEvent CopyEvent(EventType type, const void* data) {
  // There is no default label, so compilers can warn about enumerators without a case.
  switch (type) {
    case EventType::StoreRequestProducts:
      return CopyEvent<EventStoreRequestProducts, int32_t, StoreStatus>(type, data);
    case EventType::StorePurchase:
      return CopyEvent<EventStorePurchase, std::string, StoreStatus, uint32_t, std::string>(type, data);
    case EventType::StoreGenerateTransactionId:
      return CopyEvent<EventStoreGenerateTransactionId, std::string, uint32_t>(type, data);
    case EventType::ServiceDisplayMessage:
      return CopyEvent<EventServiceDisplayMessage, uint32_t>(type, data);
    case EventType::MessagesSendMessageCompleted:
      return CopyEvent<EventMessagesSendMessageCompleted, int32_t, MessagesSendResult>(type, data);
    case EventType::NetworkConnectCompleted:
      return CopyEvent<EventNetworkConnectCompleted, int32_t, Network, NetworkConnectResult, int64_t, std::string>(
          type, data);
    case EventType::NetworkConnectionStatusUpdated:
      return CopyStatusEvent(data);
    case EventType::NotificationsPushReceived:
    case EventType::NotificationsPushClicked:
      return CopyEvent<EventNotificationsPush, std::string>(type, data);
    case EventType::NotificationsTokenRegistration:
      return CopyEvent<EventNotificationsTokenRegistration, std::string>(type, data);
    // These completions share one layout, a 32-bit number and a `Result`; the event's type tells
    // them apart.
    case EventType::AccountRequestAppFriendsCompleted:
    case EventType::AccountRequestCurrentCompleted:
    case EventType::AccountRequestUsersCompleted:
    case EventType::MessagesRequestMessagesCompleted:
    case EventType::NetworkLogoutCompleted:
    case EventType::FacebookExtendPermissionsCompleted:
      return CopyEvent<EventRequestCompleted, int32_t, Result>(type, data);
  }
  return {type};  // one that the game doesn't handle
}

}  // namespace

std::unique_ptr<BraskSdk> NativeBraskSdk::TryLoad() {
  // `RTLD_NOW` resolves the library's undefined functions at once, so one that can't be linked
  // fails here and gives null, not in the middle of a later call. `RTLD_LOCAL` keeps its symbols
  // from being used to link libraries loaded afterwards.
  void* library = dlopen(kLibrary, RTLD_NOW | RTLD_LOCAL);  // stays loaded: it may have threads of its own
  if (!library) return nullptr;
  // The object gets only a way to find functions by name. `dlsym` returns null for an unknown one,
  // which `Call` turns into an exception.
  return std::make_unique<NativeBraskSdk>([library](const char* name) { return dlsym(library, name); });
}

template <class Returned, class... Arguments>
Returned NativeBraskSdk::Call(const char* function, Arguments... arguments) const {
  using Function = Returned (*)(decltype(ToNative(arguments))...);
  // The cast is unchecked. `Returned` and the converted argument types must agree with the C
  // function's signature, since neither the compiler nor the linker can compare them.
  const auto call = reinterpret_cast<Function>(find_(function));
  // Checked for each call, so a library that lacks one function can still serve the others.
  if (!call) throw NotSupportedException(fmt::format("The partner's library has no function {}.", function));
  return call(ToNative(arguments)...);
}

void NativeBraskSdk::SetLogLevel(LogLevel level) { Call("qsdk_set_log_level", level); }

Result NativeBraskSdk::Init(const std::vector<InitParameter>& parameters) {
  // Packed because the library expects the pointer right after the key, without the padding that a
  // compiler may insert before it.
  struct [[gnu::packed]] Parameter {
    ConfigKey key;
    const char* value;
  };
  std::vector<Parameter> packed;
  // The pointers lead into the strings of `parameters`, so they hold only while that vector is
  // left unchanged.
  for (const InitParameter& parameter : parameters) packed.push_back({parameter.key, parameter.value.c_str()});
  return static_cast<Result>(
      Call<int32_t>("qsdk_init", static_cast<const void*>(packed.data()), static_cast<uint32_t>(packed.size())));
}

void NativeBraskSdk::OnAppStart() { Call("qsdk_on_app_start"); }
void NativeBraskSdk::OnAppPause() { Call("qsdk_on_app_pause"); }
void NativeBraskSdk::OnAppResume() { Call("qsdk_on_app_resume"); }
void NativeBraskSdk::OnAppTerminate() { Call("qsdk_on_app_terminate"); }
// The interface has no use for the result, but its type is still given so that the function is
// called as one that returns an integer.
void NativeBraskSdk::Term() { Call<int32_t>("qsdk_term"); }
void NativeBraskSdk::Update() { Call("qsdk_update"); }

std::optional<BraskSdkEvent> NativeBraskSdk::PollEvent() {
  const auto* event = Call<const void*>("qsdk_poll_event");
  if (!event) return std::nullopt;
  PackedFields fields(event);
  // Taken in a statement of its own: the order in which function arguments are evaluated is
  // unspecified, so two `Take` calls in one argument list could read the fields the wrong way
  // round.
  const auto type = fields.Take<EventType>();
  // Has to come before `qsdk_free_event`: the payload and its text may not be read once the event
  // has been given back.
  BraskSdkEvent copy = CopyEvent(type, fields.Take<const void*>());
  Call<const void*>("qsdk_free_event", event);
  return copy;
}

int32_t NativeBraskSdk::NetworkConnect(Network network) { return Call<int32_t>("qsdk_network_connect", network); }
void NativeBraskSdk::NetworkSetAutoConnectRetries(bool isEnabled) {
  Call<int32_t>("qsdk_network_set_auto_connect_retries", isEnabled);
}
int32_t NativeBraskSdk::NetworkLogout() { return Call<int32_t>("qsdk_network_logout"); }

int32_t NativeBraskSdk::AccountRequestCurrent() { return Call<int32_t>("qsdk_account_request_current"); }
int32_t NativeBraskSdk::AccountRequestAppFriends() { return Call<int32_t>("qsdk_account_request_app_friends"); }
int32_t NativeBraskSdk::AccountRequestUsers(const std::vector<int64_t>& coreUserIds) {
  // For an empty list `data()` may be null, and the count of 0 goes with it.
  return Call<int32_t>("qsdk_account_request_users", static_cast<const void*>(coreUserIds.data()),
                       static_cast<uint32_t>(coreUserIds.size()));
}
uint32_t NativeBraskSdk::AccountGetCount(AccountFlag mask) const {
  // Cast here because `ToNative` would make the enumeration signed, while this function takes an
  // unsigned mask.
  return Call<uint32_t>("qsdk_account_get_count", static_cast<uint32_t>(mask));
}
int32_t NativeBraskSdk::AccountGetIdByIndex(uint32_t index, AccountFlag mask) const {
  return Call<int32_t>("qsdk_account_get_id_by_index", index, static_cast<uint32_t>(mask));
}
int32_t NativeBraskSdk::AccountGetCurrent() const { return Call<int32_t>("qsdk_account_get_current"); }
std::optional<AccountData> NativeBraskSdk::AccountGetData(int32_t accountId) const {
  return CopyAccount(Call<const void*>("qsdk_account_get_data", accountId));
}
std::optional<AccountData> NativeBraskSdk::AccountGetDataByCoreUserId(int64_t coreUserId) const {
  return CopyAccount(Call<const void*>("qsdk_account_get_data_by_core_user_id", coreUserId));
}
std::string NativeBraskSdk::AccountGetAvatarUrl(int32_t accountId) const {
  return CopyText(Call<const char*>("qsdk_account_get_avatar_url", accountId, "")).value_or("");
}
bool NativeBraskSdk::FacebookHasPermission(FacebookPermission permission) const {
  // The library answers yes or no with an integer, and anything but 0 counts as yes.
  return Call<int32_t>("qsdk_facebook_has_permission", permission) != 0;
}
int32_t NativeBraskSdk::FacebookExtendPermissions(const std::vector<FacebookPermission>& permissions) {
  // The elements go out as they lie in memory, without `ToNative`, so the enumeration's size must
  // be the one the library expects.
  return Call<int32_t>("qsdk_facebook_extend_permissions", static_cast<const void*>(permissions.data()),
                       static_cast<uint32_t>(permissions.size()));
}

int32_t NativeBraskSdk::MessagesRequestMessages() { return Call<int32_t>("qsdk_messages_request_messages"); }
uint32_t NativeBraskSdk::MessagesGetMessageCount(MessagesType type) const {
  return Call<uint32_t>("qsdk_messages_get_message_count", type);
}
std::optional<MessagesIncoming> NativeBraskSdk::MessagesGetMessageByIndex(uint32_t index, MessagesType type) const {
  // Takes only the first field of the record. Sender, type and data are fetched by message id with
  // the calls below.
  return CopyRecord<MessagesIncoming, uint32_t>(Call<const void*>("qsdk_messages_get_message_by_index", index, type));
}
int32_t NativeBraskSdk::MessagesGetMessageSender(uint32_t messageId) const {
  return Call<int32_t>("qsdk_messages_get_message_sender", messageId);
}
std::string NativeBraskSdk::MessagesGetMessageType(uint32_t messageId) const {
  return CopyText(Call<const char*>("qsdk_messages_get_message_type", messageId)).value_or("");
}
std::string NativeBraskSdk::MessagesGetMessageData(uint32_t messageId) const {
  return CopyText(Call<const char*>("qsdk_messages_get_message_data", messageId)).value_or("");
}
Result NativeBraskSdk::MessagesDeleteMessage(uint32_t messageId) {
  return static_cast<Result>(Call<int32_t>("qsdk_messages_delete_message", messageId));
}
bool NativeBraskSdk::MessagesCanSendMessageTo(int32_t accountId) const {
  return Call<int32_t>("qsdk_messages_can_send_message_to", accountId) != 0;
}
int32_t NativeBraskSdk::MessagesSendMessage(const MessagesOutgoing& message, const std::vector<int32_t>& recipients) {
  // An array of pointers has the same layout as the library's record of six texts. The image is
  // not given but must keep its place, or the type and all that follows would move up by one. The
  // pointers are valid as long as `message` is.
  const char* const fields[] = {message.title.c_str(), message.message.c_str(),      nullptr /*image*/,
                                message.type.c_str(),  message.trackingType.c_str(), message.data.c_str()};
  return Call<int32_t>("qsdk_messages_send_message", static_cast<const void*>(fields),
                       static_cast<const void*>(recipients.data()), static_cast<uint32_t>(recipients.size()));
}

bool NativeBraskSdk::ServiceProcessQuery(uint32_t context, uint32_t placement) {
  return Call<int32_t>("qsdk_service_process_query", context, placement) != 0;
}
std::optional<ServiceMessage> NativeBraskSdk::ServiceGetMessage(uint32_t messageId) const {
  return CopyRecord<ServiceMessage, uint32_t, ServiceMessageType, ServiceMessageViewType>(
      Call<const void*>("qsdk_service_get_message", messageId));
}
uint32_t NativeBraskSdk::ServiceGetSubMessageCount(uint32_t messageId) const {
  return Call<uint32_t>("qsdk_service_get_sub_message_count", messageId);
}
uint32_t NativeBraskSdk::ServiceGetSubMessageByIndex(uint32_t messageId, uint32_t index) const {
  return Call<uint32_t>("qsdk_service_get_sub_message_by_index", messageId, index);
}
std::optional<std::string> NativeBraskSdk::ServiceGetMessageText(uint32_t messageId, std::string_view key) const {
  // A `string_view` need not end in a null character, so the key is copied into a string first.
  // That temporary lives until the end of the whole expression, which covers both the call and the
  // copying of its result.
  return CopyText(Call<const char*>("qsdk_service_get_message_text", messageId, std::string(key).c_str()));
}
std::optional<ServiceResource> NativeBraskSdk::ServiceGetMessageResource(uint32_t messageId,
                                                                         std::string_view key) const {
  return CopyRecord<ServiceResource, std::string>(
      Call<const void*>("qsdk_service_get_message_resource", messageId, std::string(key).c_str()));
}
void NativeBraskSdk::ServiceMessageDisplayed(uint32_t messageId, bool isIconTouch, bool success) {
  // The two flags travel as 32-bit integers, 0 or 1, by way of `ToNative`.
  Call<int32_t>("qsdk_service_message_displayed", messageId, isIconTouch, success);
}
void NativeBraskSdk::ServiceExecuteMessageAction(uint32_t messageId, std::string_view actionKey) {
  Call<int32_t>("qsdk_service_execute_message_action", messageId, std::string(actionKey).c_str());
}

bool NativeBraskSdk::NotificationsIsPushSupported() const {
  return Call<int32_t>("qsdk_notifications_is_push_supported") != 0;
}
bool NativeBraskSdk::NotificationsIsPushEnabled() const {
  return Call<int32_t>("qsdk_notifications_is_push_enabled") != 0;
}
void NativeBraskSdk::NotificationsEnableForPush() { Call("qsdk_notifications_enable_for_push"); }

int32_t NativeBraskSdk::StoreRequestProductData() {
  // Passes no list of products. The casts are needed: a bare `nullptr` would fit both pointer
  // overloads of `ToNative`, and a bare 0 would be passed as signed.
  return Call<int32_t>("qsdk_store_request_product_data", static_cast<const void*>(nullptr), uint32_t(0));
}
std::string NativeBraskSdk::StoreGetProductData() const {
  return CopyText(Call<const char*>("qsdk_store_get_product_data")).value_or("");
}
// Returns nothing about the outcome, which arrives later through `PollEvent` as store events.
void NativeBraskSdk::StorePurchase(uint32_t productId, const std::string& userData) {
  Call("qsdk_store_purchase", productId, userData.c_str());
}
std::string NativeBraskSdk::StoreGetPurchasedProductData(uint32_t productId) const {
  return CopyText(Call<const char*>("qsdk_store_get_purchased_product_data", productId)).value_or("");
}
void NativeBraskSdk::StoreCommitPurchase(const std::string& transactionId) {
  // Expects the transaction id as the store events delivered it.
  Call("qsdk_store_commit_purchase", transactionId.c_str());
}

void NativeBraskSdk::TrackingTrackEvent(const std::string& json) { Call("qsdk_tracking_track_event", json.c_str()); }
std::string NativeBraskSdk::TrackingGetInstallId() const {
  return CopyText(Call<const char*>("qsdk_tracking_get_install_id")).value_or("");
}
// The 64-bit return type matters: called as a function returning `int32_t`, it would lose the
// upper half of the id.
int64_t NativeBraskSdk::TrackingGetCoreUserId() const { return Call<int64_t>("qsdk_tracking_get_core_user_id"); }

}  // namespace velkor::social
