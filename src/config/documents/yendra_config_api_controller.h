#pragma once

#include "config/forward.h"
#include "network/controllers/api_controller.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

struct YendraManifestItem;

/// Fetches documents from the address that the manifest names. The replies are the documents' texts as they are.
/// Whoever needs a document tells the player when it is missing.
class YendraConfigApiController : public network::ApiController {
 public:
  INJECT(YendraConfigApiController(network::ApiDependencies& api, const YendraModel& model));

  network::ApiCall<network::HttpReply> LoadConfig(network::CallKind kind, std::string_view configId,
                                                  const YendraManifestItem& item);
  /// The reply is an object with a member for each document.
  network::ApiCall<network::HttpReply> LoadBatchConfig(
      network::CallKind kind, const std::vector<std::pair<std::string, YendraManifestItem>>& batch);

 private:
  network::ApiCall<network::HttpReply> Fetch(network::CallKind kind, std::string_view path);

  const YendraModel& model_;
};

}  // namespace velkor::config
