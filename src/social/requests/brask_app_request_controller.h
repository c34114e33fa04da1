/*
 * Supplies the partner's way to fetch, delete and send, while the base keeps the cache, the
 * refresh loop and the change signal. Fetching and sending wait for events from the poller; the
 * rest asks the library directly.
 */
#pragma once

#include "social/forward.h"
#include "social/partner/sdk/brask_records.h"
#include "social/requests/app_request_controller.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// Invitations and gifts through the publishing partner.
class BraskAppRequestController final : public AppRequestController {
 public:
  INJECT(BraskAppRequestController(BraskSdk& sdk, BraskSdkEventPoller& poller, Dependencies services,
                                   CoroutineRunner& runner, Named<Logger, "SOCIAL"> log))
      : AppRequestController(services, runner, log), sdk_(sdk), poller_(poller) {}

  Task<std::optional<bool>> CoSendAppRequest(OutgoingAppRequest request) override;
  std::vector<SocialUser> FilterFriendsAvailableForSending(std::vector<SocialUser> friends) const override;

 private:
  Task<Items> CoFetch() override;
  Task<bool> CoDelete(std::string id) override;
  std::vector<AppRequestItem> ReadMessages();
  // Empty when the text is no number or the library knows no such account.
  std::optional<int32_t> FindAccountId(std::string_view userId) const;
  /// The result of the event that ends that request; empty when none comes in time.
  template <class Payload>
  Task<std::optional<decltype(Payload::result)>> CoOutcome(brask::EventType type, int32_t requestId, double seconds);

  // Held by reference, so the library and the poller must outlive this controller and its running
  // tasks.
  BraskSdk& sdk_;
  BraskSdkEventPoller& poller_;
};

}  // namespace velkor::social
