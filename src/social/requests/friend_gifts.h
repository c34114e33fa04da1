#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/time/date_time.h"
#include "network/call_kind.h"
#include "social/forward.h"
#include "social/inbox/inbox_system.h"
#include "social/requests/social_request_controller.h"

#include <list>
#include <set>
#include <string>
#include <vector>

namespace velkor::social {

class GiftingApiController;
class GiftingMetaModel;

/// A gift that the player gives. The device keeps it until the friends have heard of it or it has expired, also after a
/// restart.
struct OutgoingGift {
  std::string account, sessionId, giftId;  // the last two name it, also when another session has begun
  std::vector<std::string> recipients;
  bool isTaken = false;  // by the server
  DateTime expireDate;
  bool isUnderWay = false;
};

/// The inbox's rows for gifts between friends: one for each gift that waits, one that collects all of them, and one
/// that sends a gift to all friends who may get one. Whoever sent a collected gift gets one back; after collecting all,
/// the player is asked first.
class FriendGifts final : public IInboxSource {
 public:
  using Dependencies = Uses<player::BalancesApiController, ui::DialogServices, EventManager, analytics::IEventTracker,
                            ui::ILegacyDialogFactory, network::ISignInFlow, ISocialSdkController, config::Localizer,
                            player::PlayerProgressManager, PlayerPrefs, ServerTime>;

  INJECT(FriendGifts(ISocialRequestController& requests, GiftingApiController& api, GiftingMetaModel& gifting,
                     const InboxMetaModel& inbox, Dependencies services, CoroutineRunner& runner,
                     Named<Logger, "SOCIAL"> log));

  std::vector<InboxRow> GetRows() override;
  void OnOpened() override;

 private:
  using Awards = OrderedMap<std::string, Decimal>;  // by currency, as the server names it

  /// Those that wait for the player.
  std::vector<AppRequestItem> Gifts() const;
  Task<> CoLoadFriends();
  Task<> CoCollect(AppRequestItem gift);
  Task<> CoCollectAll();
  void LogCollecting(bool isCollected, const Awards& awards, std::string errorCode = {}) const;
  std::vector<std::string> Settle(const std::string& rowId, const std::vector<AppRequestItem>& gifts, bool isCollected,
                                  const Awards& awards);
  Task<> CoDelete(std::string requestId);
  Task<> CoReturn(std::vector<std::string> senders);
  void AskToSend(std::vector<std::string> recipients);
  Task<> CoSendTo(std::vector<std::string> recipients);
  Task<std::string> CoSend(network::CallKind kind, std::vector<std::string> recipients);
  /// Returns what to tell the player; empty when the friends have heard of it, or the player doesn't want them to.
  Task<std::string> CoSend(network::CallKind kind, std::list<OutgoingGift>::iterator gift);
  /// What an earlier try has left.
  Task<> CoSendLeft();
  void StoreOutgoing() const;
  std::vector<std::string> Recipients() const;

  ISocialRequestController& requests_;
  GiftingApiController& api_;
  GiftingMetaModel& gifting_;
  const InboxMetaModel& inbox_;
  Dependencies services_;
  Logger& log_;
  std::vector<SocialUser> friends_;
  bool offersAll_ = false;         // until the last gift is collected
  std::set<std::string> settled_;  // requests that are being deleted
  std::list<OutgoingGift> outgoing_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::social
