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
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::social {

namespace BIEventsList = analytics::BIEventsList;

namespace {

constexpr char kAllGiftsRow[] = "AllGifts";
constexpr double kSecondsToSeeChips = 1.5;

std::string RowOf(const AppRequestItem& gift) { return "Gift" + gift.id; }

}  // namespace

FriendGifts::FriendGifts(ISocialRequestController& requests, GiftingApiController& api, GiftingMetaModel& gifting,
                         const InboxMetaModel& inbox, Dependencies services, CoroutineRunner& runner)
    : requests_(requests), api_(api), gifting_(gifting), inbox_(inbox), services_(services), tasks_(runner) {
  subscriptions_ += requests.ChangedSignal().AddListener([this] { changed.Dispatch(); });
  subscriptions_ += services.Get<EventManager>().resetPlayerStateSignal.AddListener([this] {
    tasks_.StopAll();
    friends_.clear();
    settled_.clear();
  });
}

std::vector<AppRequestItem> FriendGifts::Gifts() const {
  std::vector<AppRequestItem> gifts = requests_.GetCachedAppRequests();
  // Their senders wrote both, and they become the path of a request.
  std::erase_if(gifts, [this, &giftId = inbox_.Config().inboxGiftId](const AppRequestItem& item) {
    return item.type != giftId || settled_.contains(item.id) || !IsPlainFileName(item.data);
  });
  return gifts;
}

void FriendGifts::OnOpened() {
  offersAll_ = Gifts().size() > 1;
  requests_.Refresh();
  tasks_.Start(CoLoadFriends());
}

std::vector<InboxRow> FriendGifts::GetRows() {
  std::vector<InboxRow> rows;
  const std::vector<AppRequestItem> gifts = Gifts();
  if (gifts.size() > 1 || (offersAll_ && !gifts.empty())) {
    rows.push_back({kAllGiftsRow,
                    "INBOX/ALL_GIFTS_TITLE",
                    "INBOX/ALL_GIFTS_TEXT",
                    "INBOX/COLLECT",
                    {},
                    [this] { return tasks_.Start(CoCollectAll()); },
                    false});
  }
  for (const AppRequestItem& gift : gifts) {
    std::string name = gift.fromName;
    std::erase(name, '<');  // no markup
    const bool isReturned = !gifting_.IsSendGiftRestricted(gift.fromId, gift.type);
    rows.push_back({RowOf(gift),
                    "INBOX/GIFT_TITLE",
                    isReturned ? "INBOX/GIFT_RETURNED_TEXT" : "INBOX/GIFT_TEXT",
                    "INBOX/COLLECT",
                    {name},
                    [this, gift] { return tasks_.Start(CoCollect(gift)); }});
  }
  if (const int count = static_cast<int>(Recipients().size())) {
    rows.push_back({"SendGifts",
                    "INBOX/SEND_TITLE",
                    "INBOX/SEND_TEXT",
                    "INBOX/SEND",
                    {count},
                    [this] { return tasks_.Start(CoSendTo(Recipients())); },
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
  const Decimal chips = isCollected && reply->awardCurrencyType == "Credits" ? reply->amountCollected : 0;
  LogCollecting(isCollected, chips, reply && !isCollected ? reply->code : "");
  if (!reply) co_return;
  const std::vector<std::string> senders = Settle(RowOf(gift), {gift}, isCollected, chips);
  if (!senders.empty()) tasks_.Start(CoReturn(senders));
}

Task<> FriendGifts::CoCollectAll() {
  const std::vector<AppRequestItem> gifts = Gifts();
  const size_t batchSize = std::max(1, inbox_.Config().batchProcessingCount);
  std::vector<std::string> senders;
  for (size_t start = 0; start < gifts.size(); start += batchSize) {
    const auto first = gifts.begin() + start;
    const std::vector<AppRequestItem> batch(first, first + std::min(batchSize, gifts.size() - start));
    OrderedMap<std::string, std::vector<std::string>> sessionsByGift;
    for (const AppRequestItem& gift : batch) sessionsByGift[gift.type].push_back(gift.data);
    const auto reply = co_await api_.CollectGiftAll(sessionsByGift);
    const bool isCollected =
        reply && std::ranges::any_of(reply->awards, [](const auto& award) { return award.second.Sign() > 0; });
    const Decimal* credits = isCollected ? reply->awards.Find("Credits") : nullptr;
    const Decimal chips = credits ? *credits : 0;
    LogCollecting(isCollected, chips);
    if (!reply) break;
    for (std::string& sender : Settle(kAllGiftsRow, batch, isCollected, chips)) AddDistinct(senders, std::move(sender));
  }
  if (senders.empty()) co_return;
  co_await RealSeconds(kSecondsToSeeChips);
  for (std::string& id : Recipients()) AddDistinct(senders, std::move(id));
  AskToSend(std::move(senders));
}

void FriendGifts::LogCollecting(bool isCollected, const Decimal& chips, std::string errorCode) const {
  analytics::AWSBIEventDetails details;
  if (chips > 0) details.chipsUp = chips;
  if (!errorCode.empty()) details.errorCode = std::move(errorCode);
  services_.Get<analytics::IEventTracker>().LogEvent(
      isCollected ? BIEventsList::ReceivingGift : BIEventsList::ReceivingGiftError, details);
}

/// Gifts that the server no longer has are removed, too. Returns the senders of the others who may get one back.
std::vector<std::string> FriendGifts::Settle(const std::string& rowId, const std::vector<AppRequestItem>& gifts,
                                             bool isCollected, const Decimal& chips) {
  std::vector<std::string> senders;
  for (const AppRequestItem& gift : gifts) {
    settled_.insert(gift.id);
    tasks_.Start(CoDelete(gift.id));
    if (isCollected && !gifting_.IsSendGiftRestricted(gift.fromId, gift.type)) AddDistinct(senders, gift.fromId);
  }
  if (chips > 0) collected.Dispatch(rowId, chips);
  if (isCollected) {
    services_.Get<player::BalancesApiController>().Verify();
  } else {
    ui::ShowMessage(services_, ui::DialogPriority::SETTINGS, "INBOX/TITLE", "INBOX/GONE");
  }
  changed.Dispatch();
  return senders;
}

Task<> FriendGifts::CoDelete(std::string requestId) { co_await requests_.CoDeleteAppRequest(requestId); }

Task<> FriendGifts::CoReturn(std::vector<std::string> senders) {
  co_await CoSend(network::CallKind::Background, std::move(senders));
}

void FriendGifts::AskToSend(std::vector<std::string> recipients) {
  ui::GenericDialog question;
  question.title = "INBOX/SEND_TITLE";
  question.message = "INBOX/RETURN_ALL";
  question.ok = "INBOX/SEND";
  question.cancel = "DIALOG/BENEFITS_DECLINE";
  question.okPressed = [this, recipients = std::move(recipients)](ui::Dialog&) { tasks_.Start(CoSendTo(recipients)); };
  services_.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::SETTINGS, question);
}

Task<> FriendGifts::CoSendTo(std::vector<std::string> recipients) {
  bool isSent = false;
  {
    ui::WaitingAlertScope alert(services_.Get<EventManager>());
    alert.Show("ALERT/NETWORK_WAITING");
    isSent = co_await CoSend(network::CallKind::Interactive, std::move(recipients));
  }
  if (!isSent) ui::ShowMessage(services_, ui::DialogPriority::SETTINGS, "INBOX/SEND_TITLE", "INBOX/SEND_FAILED");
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
