/*
 * Supplies the social network's way to fetch, delete and send for the cache and refresh loop of
 * the base. Sending also logs its outcome, which is why it needs one more service than the base.
 */
#pragma once

#include "social/forward.h"
#include "social/requests/app_request_controller.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::social {

/// Invitations and gifts through the social network.
class FacebookAppRequestController final : public AppRequestController {
 public:
  using Dependencies = Uses<AppRequestController::Dependencies, analytics::IEventTracker>;

  INJECT(FacebookAppRequestController(ISocialNetwork& network, Dependencies services, CoroutineRunner& runner,
                                      Named<Logger, "SOCIAL"> log))
      : AppRequestController(services, runner, log), services_(services), network_(network) {}

  Task<std::optional<bool>> CoSendAppRequest(OutgoingAppRequest request) override;
  // Lets everyone through, so the caller's own filter decides alone.
  std::vector<SocialUser> FilterFriendsAvailableForSending(std::vector<SocialUser> friends) const override {
    return friends;
  }

 private:
  Task<Items> CoFetch() override;
  Task<bool> CoDelete(std::string id) override;
  std::optional<AppRequestItem> ReadRequest(const Json& request);

  // Hides the base's member of the same name, whose type doesn't list the event tracker.
  Dependencies services_;
  ISocialNetwork& network_;
};

}  // namespace velkor::social
