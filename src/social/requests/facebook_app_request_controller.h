#pragma once

#include "social/requests/app_request_controller.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor {
class Json;
}

namespace velkor::social {

class ISocialNetwork;

class FacebookAppRequestController final : public AppRequestController {
 public:
  INJECT(FacebookAppRequestController(ISocialNetwork& network, Services& services, CoroutineRunner& runner,
                                      Named<Logger, "SOCIAL"> log))
      : AppRequestController(services, runner, log), network_(network) {}

  Task<bool> CoSendAppRequest(OutgoingAppRequest request) override;
  std::vector<SocialUser> FilterFriendsAvailableForSending(std::vector<SocialUser> friends) const override {
    return friends;
  }

 private:
  Task<Items> CoFetch() override;
  Task<bool> CoDelete(std::string id) override;
  std::optional<AppRequestItem> ReadRequest(const Json& request);

  ISocialNetwork& network_;
};

}  // namespace velkor::social
