/*
 * Builds the inbox rows for gifts between friends and runs what their buttons start. Gifts that
 * wait come from the request cache; collecting asks the gifting server, and Settle then hides and
 * deletes the requests and names the senders who may get a gift back. Giving takes two steps,
 * first the server and then a request to the friends. An outgoing gift is stored before and after
 * these steps, so that CoSendLeft can resume it where it stopped. Listeners learn through the
 * changed signal that the rows may differ.
 */
#include "social/requests/friend_gifts.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "config/localizer.h"
#include "framework/event_manager.h"
#include "framework/prefs/stored_list.h"
#include "framework/server_time.h"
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
constexpr std::chrono::days kUntilExpired(3);  // unless the server says when

// GetRows and CoCollect both use it, so an award is reported under the id of the row that was
// pressed.
std::string RowOf(const AppRequestItem& gift) { return "Gift" + gift.id; }

/// Its sender wrote it, and it becomes a segment of a request's path.
bool NamesSession(std::string_view text) { return !text.empty() && text != "." && text != ".."; }

}  // namespace

// The mark for being under way is left out, so a gift read back after a restart is free to be
// resumed.
static void Describe(Fields& f, OutgoingGift& g) {
  f("Account", g.account)("SessionId", g.sessionId)("GiftId", g.giftId)("Recipients", g.recipients);
  f("IsTaken", g.isTaken)("ExpireDate", g.expireDate);
}

FriendGifts::FriendGifts(ISocialRequestController& requests, GiftingApiController& api, GiftingMetaModel& gifting,
                         const InboxMetaModel& inbox, Dependencies services, CoroutineRunner& runner,
                         Named<Logger, "SOCIAL"> log)
    : requests_(requests), api_(api), gifting_(gifting), inbox_(inbox), services_(services), log_(log), tasks_(runner) {
  subscriptions_ += requests.ChangedSignal().AddListener([this] { changed.Dispatch(); });
  const auto stored = ReadStoredList<OutgoingGift>(services.Get<PlayerPrefs>(), PlayerPrefsKey::OutgoingGifts);
  outgoing_.assign(stored.begin(), stored.end());
  auto& events = services.Get<EventManager>();
  subscriptions_ += events.initialLoadCompleteSignal.AddListener([this] {
    // Loading friends also sends what is left over. With nothing left, it waits until the inbox
    // opens.
    if (!outgoing_.empty()) tasks_.Start(CoLoadFriends());
  });
  subscriptions_ += events.resetPlayerStateSignal.AddListener([this] {
    // A stopped task never gets to clear its gift's mark, so the loop below does it; otherwise
    // CoSendLeft would pass over that gift until a restart. The outgoing gifts themselves are
    // kept.
    tasks_.StopAll();
    friends_.clear();
    settled_.clear();
    for (OutgoingGift& gift : outgoing_) gift.isUnderWay = false;
  });
}

std::vector<AppRequestItem> FriendGifts::Gifts() const {
  std::vector<AppRequestItem> gifts = requests_.GetCachedAppRequests();
  std::erase_if(gifts, [this, &giftId = inbox_.Config().inboxGiftId](const AppRequestItem& item) {
    // The cache lists a settled gift until its deletion succeeds; without this check it could be
    // collected twice.
    if (item.type != giftId || settled_.contains(item.id)) return true;
    if (NamesSession(item.data)) return false;
    log_.Warn("The gift {} can't be collected: \"{}\" is no session.", item.id, item.data);
    return true;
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
  // With three gifts at opening, the row stays when two have been collected singly and goes with
  // the last. With one at opening, it appears only once a second arrives.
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
    // The same test as in Settle, so the text promises a gift back only to a sender who would get
    // one.
    const bool isReturned = !gifting_.IsSendGiftRestricted(gift.fromId, gift.type);
    rows.push_back({RowOf(gift),
                    "INBOX/GIFT_TITLE",
                    isReturned ? "INBOX/GIFT_RETURNED_TEXT" : "INBOX/GIFT_TEXT",
                    "INBOX/COLLECT",
                    {name},
                    [this, gift] { return tasks_.Start(CoCollect(gift)); }});
  }
  // No row when nobody can get a gift. The button asks for the recipients again, so friends
  // restricted since the row was built are left out.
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

// Two filters in turn: first the restrictions on giving, then whom the provider can reach.
std::vector<std::string> FriendGifts::Recipients() const {
  std::vector<std::string> ids;
  for (const SocialUser& user : requests_.FilterFriendsAvailableForSending(
           gifting_.FilterFriendForSendGift(friends_, inbox_.Config().inboxGiftId))) {
    ids.push_back(user.userId);
  }
  return ids;
}

// The friends are stored last, so on the first load the row for sending can't appear before
// leftover gifts have been tried and the restrictions asked for. Each early return leaves the
// earlier list in place.
Task<> FriendGifts::CoLoadFriends() {
  if (!services_.Get<network::ISignInFlow>().IsLoggedIn()) co_return;
  ISocialSdkController::Users friends = co_await services_.Get<ISocialSdkController>().CoGetFriends();
  if (!friends || friends->empty()) co_return;
  co_await CoSendLeft();
  const auto restrictions = co_await api_.GetGiftRestrictions();
  if (!restrictions && restrictions.status != 404) co_return;  // a server that restricts nobody may lack the call
  friends_ = *std::move(friends);
  std::erase_if(friends_, [](const SocialUser& user) { return !user.appInstalled; });
  changed.Dispatch();
}

// Without a reply the gift stays and can be tried again. The code "Collected" brings the award and
// may send a gift back. Any other code removes the gift without an award.
Task<> FriendGifts::CoCollect(AppRequestItem gift) {
  const auto reply = co_await api_.CollectGift(gift.data, gift.type);
  const bool isCollected = reply && reply->code == "Collected";
  Awards awards;
  if (isCollected) awards[reply->awardCurrencyType] = reply->amountCollected;
  LogCollecting(isCollected, awards, reply && !isCollected ? reply->code : "");
  if (!reply) co_return;
  const std::vector<std::string> senders = Settle(RowOf(gift), {gift}, isCollected, awards);
  // A task of its own, so the row's task ends without waiting for the gift that goes back.
  if (!senders.empty()) tasks_.Start(CoReturn(senders));
}

Task<> FriendGifts::CoCollectAll() {
  const std::vector<AppRequestItem> gifts = Gifts();
  // At least one, since a step of zero would never end the loop. With 25 gifts and a size of 10,
  // the batches hold 10, 10 and 5.
  const size_t batchSize = std::max(1, inbox_.Config().batchProcessingCount);
  std::vector<std::string> senders;
  for (size_t start = 0; start < gifts.size(); start += batchSize) {
    const auto first = gifts.begin() + start;
    const std::vector<AppRequestItem> batch(first, first + std::min(batchSize, gifts.size() - start));
    OrderedMap<std::string, std::vector<std::string>> sessionsByGift;
    for (const AppRequestItem& gift : batch) sessionsByGift[gift.type].push_back(gift.data);
    const auto reply = co_await api_.CollectGiftAll(sessionsByGift);
    // The batch is judged as a whole: one award above zero counts all its gifts as collected, and
    // none settles them all without an award.
    const bool isCollected =
        reply && std::ranges::any_of(reply->awards, [](const auto& award) { return award.second.Sign() > 0; });
    const Awards awards = isCollected ? reply->awards : Awards();
    LogCollecting(isCollected, awards);
    // This batch and the later ones keep waiting, while the senders of earlier batches still get
    // their question below.
    if (!reply) break;
    for (std::string& sender : Settle(kAllGiftsRow, batch, isCollected, awards))
      AddDistinct(senders, std::move(sender));
  }
  if (senders.empty()) co_return;
  co_await RealSeconds(kSecondsToSeeChips);
  // The player is asked once for everybody: with senders A and B and possible recipients B and C,
  // the question covers A, B and C.
  for (std::string& id : Recipients()) AddDistinct(senders, std::move(id));
  AskToSend(std::move(senders));
}

void FriendGifts::LogCollecting(bool isCollected, const Awards& awards, std::string errorCode) const {
  analytics::AWSBIEventDetails details;
  const auto add = [&awards](std::string_view currency, auto& amount) {
    // Zero and missing awards leave their field untouched.
    if (const Decimal* award = awards.Find(currency); award && *award > 0) amount = *award;
  };
  add("Credits", details.chipsUp);
  add("Premium", details.premiumUp);
  add("PremiumSilver", details.premiumSilverUp);
  add("PremiumGold", details.premiumGoldUp);
  if (!errorCode.empty()) details.errorCode = std::move(errorCode);
  services_.Get<analytics::IEventTracker>().LogEvent(
      isCollected ? BIEventsList::ReceivingGift : BIEventsList::ReceivingGiftError, details);
}

/// Gifts that the server no longer has are removed, too. Returns the senders of the others who may get one back.
std::vector<std::string> FriendGifts::Settle(const std::string& rowId, const std::vector<AppRequestItem>& gifts,
                                             bool isCollected, const Awards& awards) {
  std::vector<std::string> senders;
  for (const AppRequestItem& gift : gifts) {
    // Marked before the deletion starts, so the row is gone at the changed signal below, however
    // long the deletion takes or if it fails.
    settled_.insert(gift.id);
    tasks_.Start(CoDelete(gift.id));
    if (isCollected && !gifting_.IsSendGiftRestricted(gift.fromId, gift.type)) AddDistinct(senders, gift.fromId);
  }
  // The HUD shows no other currency.
  for (const auto& [name, currency] : {std::pair("Credits", network::MetaCurrencyTypes::Chips),
                                       std::pair("Premium", network::MetaCurrencyTypes::Premium)}) {
    if (const Decimal* award = awards.Find(name); award && *award > 0) collected.Dispatch(rowId, currency, *award);
  }
  services_.Get<player::BalancesApiController>().Verify();  // also when an earlier reply was lost
  if (!isCollected) ui::ShowMessage(services_, ui::DialogPriority::SETTINGS, "INBOX/TITLE", "INBOX/GONE");
  changed.Dispatch();
  return senders;
}

Task<> FriendGifts::CoDelete(std::string requestId) { co_await requests_.CoDeleteAppRequest(requestId); }

Task<> FriendGifts::CoReturn(std::vector<std::string> senders) {
  // The text for the player is dropped, as nobody pressed a button for this; a gift that didn't
  // get through stays stored for a later try.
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
  std::string problem;
  {
    // The block ends the waiting alert before a message about a problem is shown.
    ui::WaitingAlertScope alert(services_.Get<EventManager>());
    alert.Show("ALERT/NETWORK_WAITING");
    problem = co_await CoSend(network::CallKind::Interactive, std::move(recipients));
  }
  if (!problem.empty()) ui::ShowMessage(services_, ui::DialogPriority::SETTINGS, "INBOX/SEND_TITLE", problem);
}

Task<std::string> FriendGifts::CoSend(network::CallKind kind, std::vector<std::string> recipients) {
  const auto& player = services_.Get<player::PlayerProgressManager>();
  // Marked as under way from the start, so that CoSendLeft, running at the same time, doesn't send
  // it as well.
  outgoing_.push_back({.account = player.AccountId(),
                       .sessionId = player.SessionId(),
                       .giftId = inbox_.Config().inboxGiftId,
                       .recipients = std::move(recipients),
                       .expireDate = {},
                       .isUnderWay = true});
  co_return co_await CoSend(kind, std::prev(outgoing_.end()));
}

// The iterator must survive several waits during which other gifts come and go, which a list
// allows and a vector wouldn't.
Task<std::string> FriendGifts::CoSend(network::CallKind kind, std::list<OutgoingGift>::iterator gift) {
  const auto& time = services_.Get<ServerTime>();
  // A default date means that none is set yet. Storing before the first call lets a restart in the
  // middle of it find the gift.
  if (gift->expireDate == DateTime()) gift->expireDate = time.GetServerTime() + kUntilExpired;
  StoreOutgoing();
  analytics::AWSBIEventDetails details;
  details.facebookRequestSentCount = static_cast<int>(gift->recipients.size());
  bool isRefused = false;
  // A resumed gift that the server already took goes straight to telling the friends.
  if (!gift->isTaken) {
    const auto reply = co_await api_.SendGift(kind, gift->sessionId, gift->giftId, gift->recipients);
    gift->isTaken = reply && reply->code == "Added";
    // Refused means a reply with another code, or no reply with a status from 400 to 499. After a
    // 404 the gift is given up; after a 503 or a lost connection it can be tried again.
    isRefused = !gift->isTaken && (reply || (reply.status >= 400 && reply.status < 500));
    if (isRefused && reply) details.errorCode = reply->code;
    if (reply && reply->expireDate != DateTime()) gift->expireDate = reply->expireDate;
    // Stored again, so that a restart while the friends are being told doesn't offer the gift to
    // the server twice.
    StoreOutgoing();
  }
  std::optional<bool> isSent;
  if (gift->isTaken) {
    isSent = co_await requests_.CoSendAppRequest(
        {.message = services_.Get<config::Localizer>().GetTranslation("INBOX/GIFT_MESSAGE"),
         .data = gift->sessionId,
         .type = gift->giftId,
         .toIds = gift->recipients});
  }
  services_.Get<analytics::IEventTracker>().LogEvent(
      isSent == true ? BIEventsList::SendingGift : BIEventsList::SendingGiftError, details);
  if (!isRefused) {
    // Also when the outcome is open: the gift may still go out, so the rows mustn't offer it to
    // the same friends meanwhile.
    for (const std::string& id : gift->recipients) gifting_.AddSendRestriction(gift->giftId, id);
    changed.Dispatch();
  }
  gift->isUnderWay = false;
  const bool isExpired = time.GetServerTime() >= gift->expireDate;
  // Kept only while a later try makes sense: not refused, no answer yet from the request to the
  // friends, and not expired. A player who cancels has answered, so that gift goes, too. Erasing
  // ends the iterator, so it is used no more after this.
  if (isRefused || isSent.has_value() || isExpired) outgoing_.erase(gift);
  StoreOutgoing();
  co_return isSent.has_value() ? "" : isRefused ? "INBOX/SEND_FAILED" : "INBOX/SEND_LATER";
}

Task<> FriendGifts::CoSendLeft() {
  const std::string& account = services_.Get<player::PlayerProgressManager>().AccountId();
  std::vector<std::list<OutgoingGift>::iterator> left;
  for (auto gift = outgoing_.begin(); gift != outgoing_.end(); ++gift) {
    // All are marked before the first wait, so a second run finds none of them. Another account's
    // gifts are neither sent nor marked.
    if (gift->account == account && !std::exchange(gift->isUnderWay, true)) left.push_back(gift);
  }
  // One after another; an expired gift still gets this try, since its date is checked only
  // afterwards.
  for (const auto gift : left) co_await CoSend(network::CallKind::Background, gift);
}

void FriendGifts::StoreOutgoing() const {
  auto& prefs = services_.Get<PlayerPrefs>();
  // Rewrites the whole list, including the gifts of other accounts.
  StoreList(prefs, PlayerPrefsKey::OutgoingGifts, std::vector(outgoing_.begin(), outgoing_.end()));
  prefs.Save();
}

}  // namespace velkor::social
