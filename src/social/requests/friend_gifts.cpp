#include "social/requests/friend_gifts.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "base/files.h"
#include "config/localizer.h"
#include "framework/event_manager.h"
#include "network/account/i_sign_in_flow.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"
#include "social/auth/social_sdk_controller.h"
#include "social/gifts/gifting_api_controller.h"
#include "social/inbox/inbox_meta_model.h"
#include "ui/dialogs/dialog_waits.h"

namespace velkor::social {

namespace BIEventsList = analytics::BIEventsList;

FriendGifts::FriendGifts(ISocialRequestController& requests, GiftingApiController& api, GiftingMetaModel& gifting,
                         const InboxMetaModel& inbox, Services& services, CoroutineRunner& runner)
    : requests_(requests), api_(api), gifting_(gifting), inbox_(inbox), services_(services), tasks_(runner) {
  subscriptions_ += requests.ChangedSignal().AddListener([this] { changed.Dispatch(); });
  subscriptions_ += services.Get<EventManager>().resetPlayerStateSignal.AddListener([this] {
    tasks_.StopAll();
    friends_.clear();
  });
}

std::vector<AppRequestItem> FriendGifts::Gifts() const {
  std::vector<AppRequestItem> gifts = requests_.GetCachedAppRequests();
  // Their senders wrote both, and they become the path of a request.
  std::erase_if(gifts, [&giftId = inbox_.Config().inboxGiftId](const AppRequestItem& item) {
    return item.type != giftId || !IsPlainFileName(item.data);
  });
  return gifts;
}

std::vector<InboxRow> FriendGifts::GetRows() {
  std::vector<InboxRow> rows;
  const std::vector<AppRequestItem> gifts = Gifts();
  if (gifts.size() > 1) {
    rows.push_back({"INBOX/ALL_GIFTS_TITLE",
                    "INBOX/ALL_GIFTS_TEXT",
                    "INBOX/COLLECT",
                    {static_cast<int>(gifts.size())},
                    [this] { return tasks_.Start(CoCollectAll()); },
                    false});
  }
  for (const AppRequestItem& gift : gifts) {
    std::string name = gift.fromName;
    std::erase(name, '<');  // no markup
    rows.push_back({"INBOX/GIFT_TITLE", "INBOX/GIFT_TEXT", "INBOX/COLLECT", {name}, [this, gift] {
                      return tasks_.Start(CoCollect(gift));
                    }});
  }
  if (const int count = static_cast<int>(Recipients().size())) {
    rows.push_back({"INBOX/SEND_TITLE",
                    "INBOX/SEND_TEXT",
                    "INBOX/SEND",
                    {count},
                    [this] { return tasks_.Start(CoSendToAll()); },
                    false});
  }
  return rows;
}

std::vector<std::string> FriendGifts::Recipients() const {
  std::vector<std::string> ids;
  for (const SocialUser& user : requests_.FilterFriendsAvailableForSending(
           gifting_.FilterFriendForSendGift(friends_, inbox_.Config().inboxGiftId))) {
    ids.push_back(user.userId);
  }
  return ids;
}

Task<> FriendGifts::CoLoadFriends() {
  if (!services_.Get<network::ISignInFlow>().IsLoggedIn()) co_return;
  ISocialSdkController::Users friends = co_await services_.Get<ISocialSdkController>().CoGetFriends();
  if (!friends || friends->empty() || !co_await api_.GetGiftRestrictions()) co_return;
  friends_ = *std::move(friends);
  std::erase_if(friends_, [](const SocialUser& user) { return !user.appInstalled; });
  changed.Dispatch();
}

Task<> FriendGifts::CoCollect(AppRequestItem gift) {
  const auto reply = co_await api_.CollectGift(gift.data, gift.type);
  const bool isCollected = reply && reply->code == "Collected";
  analytics::AWSBIEventDetails details;
  if (isCollected && reply->awardCurrencyType == "Credits") details.chipsUp = reply->amountCollected;
  if (reply && !isCollected) details.errorCode = reply->code;
  LogCollecting(isCollected, details);
  if (reply) co_await CoFinishCollecting({std::move(gift)}, isCollected);
}

Task<> FriendGifts::CoCollectAll() {
  const std::vector<AppRequestItem> gifts = Gifts();
  const size_t batchSize = std::max(1, inbox_.Config().batchProcessingCount);
  for (size_t start = 0; start < gifts.size(); start += batchSize) {
    const auto first = gifts.begin() + start;
    std::vector<AppRequestItem> batch(first, first + std::min(batchSize, gifts.size() - start));
    OrderedMap<std::string, std::vector<std::string>> sessionsByGift;
    for (const AppRequestItem& gift : batch) sessionsByGift[gift.type].push_back(gift.data);
    const auto reply = co_await api_.CollectGiftAll(sessionsByGift);
    const bool isCollected =
        reply && std::ranges::any_of(reply->awards, [](const auto& award) { return award.second.Sign() > 0; });
    analytics::AWSBIEventDetails details;
    if (const Decimal* chips = isCollected ? reply->awards.Find("Credits") : nullptr) details.chipsUp = *chips;
    LogCollecting(isCollected, details);
    if (!reply) co_return;
    co_await CoFinishCollecting(std::move(batch), isCollected);
  }
}

void FriendGifts::LogCollecting(bool isCollected, const analytics::AWSBIEventDetails& details) const {
  services_.Get<analytics::IEventTracker>().LogEvent(
      isCollected ? BIEventsList::ReceivingGift : BIEventsList::ReceivingGiftError, details);
}

/// Gifts that the server no longer has are removed, too. The senders of the others get one back.
Task<> FriendGifts::CoFinishCollecting(std::vector<AppRequestItem> gifts, bool isCollected) {
  if (isCollected) {
    co_await services_.Get<player::BalancesApiController>().GetBalances();
  } else {
    ui::ShowMessage(services_, ui::DialogPriority::SETTINGS, "INBOX/TITLE", "INBOX/GONE");
  }
  std::vector<std::string> senders;
  for (const AppRequestItem& gift : gifts) {
    co_await requests_.CoDeleteAppRequest(gift.id);
    if (isCollected && !gifting_.IsSendGiftRestricted(gift.fromId, gift.type)) AddDistinct(senders, gift.fromId);
  }
  if (!senders.empty()) co_await CoSend(network::CallKind::Background, std::move(senders));
}

Task<> FriendGifts::CoSendToAll() {
  const bool isSent = co_await CoSend(network::CallKind::Interactive, Recipients());
  ui::ShowMessage(services_, ui::DialogPriority::SETTINGS, "INBOX/SEND_TITLE",
                  isSent ? "INBOX/SENT" : "INBOX/SEND_FAILED");
}

Task<bool> FriendGifts::CoSend(network::CallKind kind, std::vector<std::string> recipients) {
  const std::string giftId = inbox_.Config().inboxGiftId;
  const auto reply = co_await api_.SendGift(kind, giftId, recipients);
  // Friends are notified only once the server has the gift. If that fails the row stays; a retry is safe.
  bool isSent = reply && reply->code == "Added";
  if (isSent) {
    isSent = co_await requests_.CoSendAppRequest(
        {.message = services_.Get<config::Localizer>().GetTranslation("INBOX/GIFT_MESSAGE"),
         .data = services_.Get<player::PlayerProgressManager>().SessionId(),
         .type = giftId,
         .toIds = recipients});
  }
  analytics::AWSBIEventDetails details;
  details.facebookRequestSentCount = static_cast<int>(recipients.size());
  if (reply && reply->code != "Added") details.errorCode = reply->code;
  services_.Get<analytics::IEventTracker>().LogEvent(
      isSent ? BIEventsList::SendingGift : BIEventsList::SendingGiftError, details);
  if (isSent) {
    for (const std::string& id : recipients) gifting_.AddSendRestriction(giftId, id);
    changed.Dispatch();
  }
  co_return isSent;
}

}  // namespace velkor::social
