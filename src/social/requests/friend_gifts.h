#pragma once

#include "social/inbox/inbox_system.h"
#include "social/requests/social_request_controller.h"

#include <string>
#include <vector>

namespace velkor::social {

class GiftingApiController;
class GiftingMetaModel;
class InboxMetaModel;

/// The inbox's rows for gifts between friends: one for each gift that waits, and one that sends a gift to all friends
/// who may get one.
class FriendGifts final : public IInboxSource {
 public:
  INJECT(FriendGifts(ISocialRequestController& requests, GiftingApiController& api, GiftingMetaModel& gifting,
                     const InboxMetaModel& inbox, Services& services, CoroutineRunner& runner));

  std::vector<InboxRow> GetRows() override;
  void OnOpened() override { tasks_.Start(CoLoadFriends()); }

 private:
  Task<> CoLoadFriends();
  Task<> CoCollect(AppRequestItem gift);
  Task<> CoSend();
  std::vector<std::string> Recipients() const;

  ISocialRequestController& requests_;
  GiftingApiController& api_;
  GiftingMetaModel& gifting_;
  const InboxMetaModel& inbox_;
  Services& services_;
  std::vector<SocialUser> friends_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::social
