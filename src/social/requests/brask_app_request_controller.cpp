/*
 * Turns the partner library's messages into app requests and sends new ones. Fetching and sending
 * get a request id from the library at once and learn the outcome later from an event, for which
 * CoOutcome waits. Once the fetch event has come, the messages are read from the library by index.
 * Deleting and looking up accounts give their result directly. Ids travel as text in the app
 * requests and are parsed back to numbers before a call.
 */
#include "social/requests/brask_app_request_controller.h"

#include "base/log/log.h"
#include "base/text/text.h"
#include "social/partner/brask_sdk_event_poller.h"
#include "social/partner/sdk/brask_sdk.h"
#include "social/time_limit.h"

namespace velkor::social {

using namespace brask;

// Listens while the poller runs, until a fitting event has set the result or the time is up. Type,
// payload and request id must all match, so the events of other requests pass by. The listener
// writes to a local of this coroutine, which is declared before it and therefore destroyed after
// it.
template <class Payload>
Task<std::optional<decltype(Payload::result)>> BraskAppRequestController::CoOutcome(EventType type, int32_t requestId,
                                                                                    double seconds) {
  std::optional<decltype(Payload::result)> result;
  const Subscription listener = poller_.BraskEventSignal().AddListener([&](const BraskSdkEvent& event) {
    const auto* payload = event.As<Payload>();
    if (event.type == type && payload && payload->requestId == requestId) result = payload->result;
  });
  co_await poller_.CoPollUntil([&result] { return result.has_value(); }, seconds);
  co_return result;
}

Task<AppRequestController::Items> BraskAppRequestController::CoFetch() {
  if (!co_await CoOutcome<EventRequestCompleted>(EventType::MessagesRequestMessagesCompleted,
                                                 sdk_.MessagesRequestMessages(), kSdkCallSeconds)) {
    // Without an event in time the base keeps its cache; an empty list would clear it instead.
    co_return std::nullopt;
  }
  co_return ReadMessages();
}

std::vector<AppRequestItem> BraskAppRequestController::ReadMessages() {
  const uint32_t count = sdk_.MessagesGetMessageCount(MessagesType::AppMessage);
  log_.Info("Brask OnMessagesReceived count : {}", count);
  std::vector<AppRequestItem> items;
  std::vector<std::string> invitations;  // deleted afterwards, since that changes the indices
  for (uint32_t i = 0; i < count; ++i) {
    const auto message = sdk_.MessagesGetMessageByIndex(i, MessagesType::AppMessage);
    const auto sender = message ? sdk_.AccountGetData(sdk_.MessagesGetMessageSender(message->messageId)) : std::nullopt;
    // A message whose content or sender the library can't give is skipped, not deleted.
    if (!sender) continue;
    AppRequestItem item{.id = std::to_string(message->messageId),
                        .fromId = std::to_string(sender->coreUserId),
                        .fromName = sender->displayName,
                        .data = sdk_.MessagesGetMessageData(message->messageId),
                        .type = sdk_.MessagesGetMessageType(message->messageId)};
    // Invitations never reach the cache: they are gathered here and deleted after the loop. Of
    // several messages with the same id, the first is kept.
    if (item.type == EnumName(AppRequestType::Invite)) {
      invitations.push_back(item.id);
    } else if (std::ranges::count(items, item.id, &AppRequestItem::id) > 0) {
      log_.Error("BraskSDK Error : duplicated MessageId {}", item.id);
    } else {
      items.push_back(std::move(item));
    }
  }
  for (const std::string& id : invitations) Delete(id);
  return items;
}

Task<bool> BraskAppRequestController::CoDelete(std::string id) {
  const std::optional<uint32_t> number = ParseInteger<uint32_t>(id);
  // Text that isn't a whole number in range gives false without a call to the library.
  co_return number&& sdk_.MessagesDeleteMessage(*number) == Result::Success;
}

// Requests carry core user ids, but the library sends to account ids. For "42" this looks up core
// user 42 and returns that account's id; "abc" doesn't parse and gives an empty result.
std::optional<int32_t> BraskAppRequestController::FindAccountId(std::string_view userId) const {
  const std::optional<int64_t> number = ParseInteger<int64_t>(userId);
  const std::optional<AccountData> account = number ? sdk_.AccountGetDataByCoreUserId(*number) : std::nullopt;
  return account ? std::optional(account->accountId) : std::nullopt;
}

// The result has three states: true when sent, empty on failure or when no answer comes in time,
// false for whatever else the library reports. Recipients without an account are dropped: with
// three ids of which one is unknown, the message goes to two. If none is left, nothing is sent,
// while a request that named nobody goes ahead with an empty list.
Task<std::optional<bool>> BraskAppRequestController::CoSendAppRequest(OutgoingAppRequest request) {
  std::vector<int32_t> recipients;
  for (const std::string& id : request.toIds) {
    if (const std::optional<int32_t> account = FindAccountId(id)) recipients.push_back(*account);
  }
  log_.Info("Ready to send message type:{} recpientIds count:{}", request.type, recipients.size());
  if (recipients.empty() && !request.toIds.empty()) co_return std::nullopt;  // the library would ask for others
  const int32_t requestId =
      sdk_.MessagesSendMessage({request.title, request.message, request.type, request.type, request.data}, recipients);
  if (requestId == -1) co_return log_.Error("BraskSdk.MessagesSendMessage failed!"), std::nullopt;
  const auto result = co_await CoOutcome<EventMessagesSendMessageCompleted>(EventType::MessagesSendMessageCompleted,
                                                                            requestId, kSdkDialogSeconds);
  log_.Info("BraskAppRequest-->OnMessageSend result:{}", result ? EnumName(*result) : "none");
  if (!result || *result == MessagesSendResult::Error) co_return std::nullopt;
  co_return *result == MessagesSendResult::Success;
}

std::vector<SocialUser> BraskAppRequestController::FilterFriendsAvailableForSending(
    std::vector<SocialUser> friends) const {
  std::erase_if(friends, [this](const SocialUser& user) {
    const std::optional<int32_t> account = FindAccountId(user.userId);
    // The account is tested first, since an empty one can't be dereferenced for the second
    // question.
    return !account || !sdk_.MessagesCanSendMessageTo(*account);
  });
  return friends;
}

}  // namespace velkor::social
