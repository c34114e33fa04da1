#pragma once

#include "commerce/forward.h"
#include "commerce/purchases/i_store_purchaser.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>

namespace velkor::commerce {

/// A payment that the server has to confirm.
struct PurchaseRequest {
  StoreReceipt receipt;
  std::string purchasePackageId;
  std::optional<int> levelsDefinitionVersion;
  std::string qvaId;  // the account
  bool isRetry = false;
};
/// As the device stores it; the server gets another form for each store.
void Describe(Fields& f, PurchaseRequest& r);

struct PurchaseResponse {
  std::string purchasePackageId, pricingPackageId;
  std::optional<int> levelsDefinitionVersion;
  Json purchaseBonus;
  std::optional<network::CommonResponseBlock> common;
};
void Describe(Fields& f, PurchaseResponse& r);

class PurchaseApiController : public network::ApiController {
 public:
  static constexpr int kUnauthorized = 401;

  INJECT(PurchaseApiController(network::ApiDependencies& api, const network::DeviceProfile& device))
      : ApiController(api, api.endPoints.purchase), device_(device) {}

  /// An expired session is recovered. Every other failure is the caller's to deal with.
  network::ApiCall<PurchaseResponse> IAP_ValidatePurchaseReceipt(const PurchaseRequest& request);

 private:
  const network::DeviceProfile& device_;
};

}  // namespace velkor::commerce
