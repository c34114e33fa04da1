#pragma once

#include "network/controllers/api_controller.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

class YendraModel;
struct YendraManifestItem;

/// Fetches documents from the address that the manifest names. The replies are the documents' texts as they are.
class YendraConfigApiController : public network::ApiController {
 public:
  INJECT(YendraConfigApiController(network::ApiServices& api, const YendraModel& model));

  network::ApiCall<network::HttpReply> LoadConfig(std::string_view configId, const YendraManifestItem& item);
  /// The reply is an object with a member for each document.
  network::ApiCall<network::HttpReply> LoadBatchConfig(
      const std::vector<std::pair<std::string, YendraManifestItem>>& batch);

 private:
  network::ApiCall<network::HttpReply> Fetch(std::string_view path);

  const YendraModel& model_;
};

}  // namespace velkor::config
