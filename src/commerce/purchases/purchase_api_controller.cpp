/*
 * Translates purchases between the game, the device's storage and the server. `Describe` gives the
 * stored form of a request, which also travels as the store's payload, while
 * `IAP_ValidatePurchaseReceipt` builds the body that the server expects for each kind of store.
 */
#include "commerce/purchases/purchase_api_controller.h"

#include "base/reflect/fields.h"
#include "network/account/device_profile.h"

namespace velkor::commerce {

// `isRetry` is not stored: a request that is read back has it false, and whoever resends it must
// set it.
void Describe(Fields& f, PurchaseRequest& r) {
  f("Kind", r.receipt.kind)("Receipt", r.receipt.data)("Signature", r.receipt.signature)("PurchasePackageId",
                                                                                         r.purchasePackageId);
  f("LevelsDefinitionVersion", r.levelsDefinitionVersion)("QvaId", r.qvaId);
}

void Describe(Fields& f, PurchaseResponse& r) {
  f("PurchasePackageId", r.purchasePackageId)("PricingPackageId", r.pricingPackageId);
  f("LevelsDefinitionVersion", r.levelsDefinitionVersion)("PurchaseBonus", r.purchaseBonus)("Common", r.common);
}

network::ApiCall<PurchaseResponse> PurchaseApiController::IAP_ValidatePurchaseReceipt(const PurchaseRequest& request) {
  // Indexed by the enum's value, so a new `ReceiptKind` needs its entry here at the same position.
  constexpr std::string_view kStores[] = {"cheat", "apple", "google", "brask"};  // by `ReceiptKind`
  const StoreReceipt& receipt = request.receipt;
  const bool isSigned = receipt.kind == ReceiptKind::Cheat || receipt.kind == ReceiptKind::Google;
  Json body = isSigned ? Json::Object({{"Data", receipt.data}, {"Signature", receipt.signature}})
                       : Json::Object({{"PurchaseReceipt", receipt.data}});
  body.Set("PurchasePackageId", request.purchasePackageId)
      .Set("LevelsDefinitionVersion",
           request.levelsDefinitionVersion ? Json(*request.levelsDefinitionVersion) : Json(nullptr))
      .Set("QvaId", request.qvaId)
      .Set("IsRetry", request.isRetry);
  const std::string_view store = kStores[static_cast<size_t>(receipt.kind)];
  // A reply for another package must not settle this payment. The id is copied, because the check
  // runs after this function has returned.
  const auto accept = [asked = request.purchasePackageId](const PurchaseResponse& reply) {
    if (reply.purchasePackageId != asked)
      throw JsonError(fmt::format("the reply is for \"{}\", not \"{}\"", reply.purchasePackageId, asked));
    return network::ApiCallbackResult::Ok;
  };
  // A retry goes out in the background and to the store's "retry" path, for example "google" and
  // then "retry". The request carries the account that paid, which need not be the one playing
  // now.
  return Send<PurchaseResponse>(
      request.isRetry ? Background : Interactive, Result,
      network::Request::Post(request.isRetry ? GetPath(store, "retry") : GetPath(store), body, device_.GetHeaders()),
      {.onFailure = [](const network::Transaction& failed) { return failed.ErrorCode() != kUnauthorized; },
       .showsNotice = false,
       .accountId = request.qvaId},
      accept);
}

}  // namespace velkor::commerce
