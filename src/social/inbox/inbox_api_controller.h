/*
 * Declares the inbox's server calls and the replies they bring. Only `GetServerMessages` changes
 * the model; after the others that is left to the caller.
 */
#pragma once

#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "social/inbox/inbox_meta_model.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

// Having a reply doesn't mean having an award: check `code` before `awardInfo` is shown.
struct InboxCollectResponse {
  std::string code;  // "Triggered" when the award was granted
  network::AwardInfo awardInfo;
  std::optional<network::CommonResponseBlock> common;
};
void Describe(Fields& f, InboxCollectResponse& r);

struct InboxReadResponse {
  struct Item {
    std::string code, id;
  };
  std::vector<Item> inboxItems;
};
void Describe(Fields& f, InboxReadResponse& r);

class InboxApiController : public network::ApiController {
 public:
  INJECT(InboxApiController(network::ApiDependencies& api, InboxMetaModel& model))
      : ApiController(api, api.endPoints.inbox), model_(model) {}

  /// The model has them before the caller goes on.
  network::ApiCall<InboxServerMessages> GetServerMessages();
  network::ApiCall<InboxReadResponse> Read(const std::vector<std::string>& ids);
  // Takes the unread ids from the model as it is now, so call this before marking them read there.
  // With none unread it still sends an empty list.
  network::ApiCall<InboxReadResponse> SetUnreadMessagesToRead();
  network::ApiCall<InboxCollectResponse> CollectAward(std::string_view id);

 private:
  // Not owned. It is used when replies come in, so it must outlive the calls.
  InboxMetaModel& model_;
};

}  // namespace velkor::social
