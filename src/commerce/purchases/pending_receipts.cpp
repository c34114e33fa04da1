/*
 * Keeps unsettled purchase requests as one list in the player prefs, for all accounts of the
 * device. Nothing is cached: each change reads the list, alters it and writes it back whole.
 */
#include "commerce/purchases/pending_receipts.h"

#include "base/log/log.h"
#include "framework/prefs/stored_list.h"

namespace velkor::commerce {

namespace {

// The receipt's data identifies a payment, so a request matches its stored form even after
// `isRetry` was set. The result refers to `request` and must not outlive it.
auto HasReceiptOf(const PurchaseRequest& request) {
  return [&request](const PurchaseRequest& other) { return other.receipt.data == request.receipt.data; };
}

}  // namespace

std::vector<PurchaseRequest> PendingReceipts::All() const {
  return ReadStoredList<PurchaseRequest>(prefs_, PlayerPrefsKey::PendingPurchases);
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
  StoreList(prefs_, PlayerPrefsKey::PendingPurchases, requests);
  // Waits for the write, since a paid receipt that is only in memory would be lost in a crash.
  if (!prefs_.SaveAndWait()) log_.Error("The receipts can't be stored.");
}

}  // namespace velkor::commerce
