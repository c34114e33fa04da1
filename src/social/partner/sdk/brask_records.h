/*
 * Value types that carry requests, replies and events between the game and the partner's library,
 * with no behaviour beyond one typed accessor. A request yields an id at once, and its outcome
 * arrives later as a BraskSdkEvent whose type says what happened and whose variant holds the
 * matching record. A receiver looks at the type first, then asks for that payload and compares its
 * requestId with the id it kept. Several enums start at 1 or skip numbers, so inserting or
 * reordering members changes the values that cross the border.
 */
#pragma once

#include "base/reflect/enum_names.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

/// What the game exchanges with the publishing partner's library. The numbers are the library's.
namespace velkor::social::brask {

// Counts from 1, so a zeroed value is neither Success nor Error.
enum class Result { Success = 1, Error };
ENUM_NAMES(Result, Success, Error)
enum class LogLevel { Error, Warning, Info, Debug };
ENUM_NAMES(LogLevel, Error, Warning, Info, Debug)
enum class Network { Unknown = 1, Braskhold, Facebook, Wechat = 5, Qq, Google, Tarnel };
// The names are wire text as well: LocalBraskSdk sends them in its connect call, so renaming a
// member changes the request.
ENUM_NAMES(Network, Unknown, Braskhold, Facebook, Wechat, Qq, Google, Tarnel)
enum class NetworkConnectionState { Disconnected = 1, Connecting, Cancelled, AuthenticationError, Error, Connected };
ENUM_NAMES(NetworkConnectionState, Disconnected, Connecting, Cancelled, AuthenticationError, Error, Connected)
enum class NetworkConnectResult {
  // The count runs on from 1, which makes CoreUserForgotten 7.
  Success = 1,
  UnknownError,
  UserCancelled,
  AuthenticationFailed,
  Failed,
  InvalidToken,
  CoreUserForgotten
};
// LocalBraskSdk finds the server's "Result" text among these names and takes one that it doesn't
// find as Failed.
ENUM_NAMES(NetworkConnectResult, Success, UnknownError, UserCancelled, AuthenticationFailed, Failed, InvalidToken,
           CoreUserForgotten)
enum class StoreStatus {
  Success = 1,
  Busy,
  Error,
  Cancelled,
  UnknownProduct,
  Pending,
  CannotUnlockContent,
  InvalidReceipt
};
ENUM_NAMES(StoreStatus, Success, Busy, Error, Cancelled, UnknownProduct, Pending, CannotUnlockContent, InvalidReceipt)
enum class MessagesSendResult { Success = 1, Cancel, Error };
ENUM_NAMES(MessagesSendResult, Success, Cancel, Error)
enum class MessagesType { AppMessage = 1, AppLink };
// Counts within its hundreds: ReadBirthday is 103, and PublishActions starts again at 200.
enum class FacebookPermission { ReadFriends = 100, ReadPublicProfile, ReadEmail, ReadBirthday, PublishActions = 200 };
// Each flag is a bit of its own.
enum class AccountFlag : uint32_t { None = 0, AppUser = 1, NonAppUser = 2, NonFriendUser = 4 };
enum class ServiceMessageType { Unknown, Alert, Version, Properties, Broadcast, Spotlight };
ENUM_NAMES(ServiceMessageType, Unknown, Alert, Version, Properties, Broadcast, Spotlight)
enum class ServiceMessageViewType {
  // The numbers have gaps: Web is 2, Alert 5, Multilink5 7, and from Video at 9 the count runs on
  // to BundledScene at 15.
  Unknown,
  Simple,
  Web,
  Alert = 5,
  Multilink5 = 7,
  Video = 9,
  WaitingAnimation,
  GameButton,
  Survey,
  StaticImageAd,
  FullscreenWeb,
  BundledScene
};
ENUM_NAMES(ServiceMessageViewType, Unknown, Simple, Web, Alert, Multilink5, Video, WaitingAnimation, GameButton, Survey,
           StaticImageAd, FullscreenWeb, BundledScene)

enum class ConfigKey {
  // Each key states its number because the sequence has holes, such as 106 between SslPemFilePath
  // and OrrimundServerUrl.
  ScreenWidth = 100,
  ScreenHeight = 101,
  BraskAppId = 102,
  ClientVersion = 103,
  ServerUrl = 104,
  SslPemFilePath = 105,
  OrrimundServerUrl = 107,
  UseMetagraph = 114,
  ServerSupportsSsl = 118,
  ServiceBuildVariation = 202,
  FacebookAppId = 300,
  GooglePlayPublicKey = 401,
  UseTestTransactions = 404,
  UseStore = 405,
  FacebookDevelopmentAccessToken = 601,
  NotificationEnabled = 1201,
};

// These need the full unsigned range: 4099649075 is above 2147483647, the largest int32_t.
inline constexpr uint32_t kServiceContextStartapp = 4099649075, kServiceContextTransition = 827763855;
inline constexpr uint32_t kServicePlacementNoPlacement = 423982911, kServicePlacementBackToMainMenu = 3295175559;
// The largest uint32_t stands for no message, since 0 is a real id in LocalBraskSdk.
inline constexpr uint32_t kServiceNullMessageId = 4294967295;
inline constexpr std::string_view kServiceTextKeyTitle = "TITLE", kServiceTextKeyDescription = "MESSAGE",
                                  kServiceTextKeyButton = "BUTTON";
inline constexpr std::string_view kServiceResourceKeyIcon = "ICON", kServiceResourceKeyBackground = "BACKGROUND";
// The link action has the same text as kServiceTextKeyButton, but one names an action and the
// other looks up a text.
inline constexpr std::string_view kServiceActionKeyIcon = "SL_ICON", kServiceActionKeyClose = "SL_CLOSE",
                                  kServiceActionKeyLink = "BUTTON";

// Numbers and booleans travel as text too, so the sender has to format them.
struct InitParameter {
  ConfigKey key;
  std::string value;
};

// An accountId of 0 means no account; LocalBraskSdk hands out ids from 1.
struct AccountData {
  int32_t accountId = 0;  // the library's own, for this run
  int64_t coreUserId = 0;
  AccountFlag accountFlags = AccountFlag::None;
  std::string displayName, firstName, lastName;
};

// Only a handle: sender, type and data are asked of the library by this id.
struct MessagesIncoming {
  uint32_t messageId = 0;
};

struct MessagesOutgoing {
  std::string title, message, type, trackingType, data;
};

struct ServiceMessage {
  uint32_t messageId = 0;
  ServiceMessageType type = ServiceMessageType::Unknown;
  ServiceMessageViewType viewType = ServiceMessageViewType::Unknown;
};

struct ServiceResource {
  std::string filename;
};

/// The payload of every event that says no more than this.
struct EventRequestCompleted {
  int32_t requestId;
  Result result;
};
// After a failed connect the last two fields keep their defaults.
struct EventNetworkConnectCompleted {
  int32_t requestId;
  Network networkId;
  NetworkConnectResult result;
  int64_t coreUserId = 0;
  std::string sessionKey = {};
};
struct EventNetworkConnectionStatusUpdated {
  NetworkConnectionState connectionState;
  Network network, requestedNetwork;
};
struct EventMessagesSendMessageCompleted {
  int32_t requestId;
  MessagesSendResult result;
};
// Carries only the id, with which the receiver asks the library for the content.
struct EventServiceDisplayMessage {
  uint32_t messageId;
};
struct EventStoreRequestProducts {
  int32_t requestId;
  StoreStatus status;
};
struct EventStoreGenerateTransactionId {
  std::string transactionId;
  uint32_t productId;
};
// There is no requestId, because StorePurchase returns none. A paid transaction that wasn't
// committed is reported again at the next start, so a report can come without a purchase in this
// run.
struct EventStorePurchase {
  std::string transactionId;
  StoreStatus status;
  uint32_t productId;
  std::string userData;
};
/// Received or clicked.
struct EventNotificationsPush {
  std::string payload;
};
struct EventNotificationsTokenRegistration {
  std::string token;
};

/// Those that the game handles; the library has others.
enum class EventType : uint32_t {
  StoreRequestProducts = 666,
  StorePurchase = 667,
  StoreGenerateTransactionId = 668,
  ServiceDisplayMessage = 2003,
  AccountRequestAppFriendsCompleted = 5000,
  AccountRequestCurrentCompleted = 5001,
  AccountRequestUsersCompleted = 5012,
  MessagesRequestMessagesCompleted = 5200,
  MessagesSendMessageCompleted = 5201,
  NetworkConnectCompleted = 5301,
  NetworkLogoutCompleted = 5303,
  NetworkConnectionStatusUpdated = 5304,
  FacebookExtendPermissionsCompleted = 5500,
  NotificationsPushReceived = 8000,
  NotificationsPushClicked = 8001,
  NotificationsTokenRegistration = 8002,
};

}  // namespace velkor::social::brask

namespace velkor::social {

// Type and payload are set independently and nothing ties them together. Types can share a
// payload: a logout and a loaded friend list both carry EventRequestCompleted.
struct BraskSdkEvent {
  brask::EventType type;
  std::variant<std::monostate, brask::EventRequestCompleted, brask::EventNetworkConnectCompleted,
               brask::EventNetworkConnectionStatusUpdated, brask::EventMessagesSendMessageCompleted,
               brask::EventServiceDisplayMessage, brask::EventStoreRequestProducts,
               brask::EventStoreGenerateTransactionId, brask::EventStorePurchase, brask::EventNotificationsPush,
               brask::EventNotificationsTokenRegistration>
      data = {};

  /// Null when the event came without its payload.
  template <class Payload>
  const Payload* As() const {
    // Also null when the variant holds another payload than the one asked for, so check the result
    // even after checking the type. The pointer leads into this event and ends with it.
    return std::get_if<Payload>(&data);
  }
};

}  // namespace velkor::social
