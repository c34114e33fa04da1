#include "commerce/purchases/pending_receipts.h"

#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "framework/prefs/player_prefs.h"
#include "platform/persistent_player_prefs_manager.h"

namespace velkor::commerce {

namespace {

auto HasReceiptOf(const PurchaseRequest& request) {
  return [&request](const PurchaseRequest& other) { return other.receipt.data == request.receipt.data; };
}

}  // namespace

std::vector<PurchaseRequest> PendingReceipts::All() const {
  try {
    return Read<std::vector<PurchaseRequest>>(Json::Parse(prefs_.GetString(platform::kPendingPurchasesKey, "[]")));
  } catch (const JsonError&) {
    log_.Error("The stored receipts can't be read.");
    return {};
  }
}

std::vector<PurchaseRequest> PendingReceipts::OfAccount(std::string_view account) const {
  std::vector<PurchaseRequest> requests = All();
  std::erase_if(requests, [account](const PurchaseRequest& request) { return request.qvaId != account; });
  return requests;
}

void PendingReceipts::Add(const PurchaseRequest& request) {
  std::vector<PurchaseRequest> requests = All();
  if (std::ranges::any_of(requests, HasReceiptOf(request))) return;
  requests.push_back(request);
  Store(requests);
}

void PendingReceipts::Remove(const PurchaseRequest& request) {
  std::vector<PurchaseRequest> requests = All();
  std::erase_if(requests, HasReceiptOf(request));
  Store(requests);
}

void PendingReceipts::Store(const std::vector<PurchaseRequest>& requests) {
  prefs_.SetString(platform::kPendingPurchasesKey, Write(requests).ToText());
  if (!prefs_.SaveAndWait()) log_.Error("The receipts can't be stored.");
}

}  // namespace velkor::commerce
