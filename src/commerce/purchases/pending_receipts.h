#pragma once

#include "commerce/forward.h"
#include "commerce/purchases/purchase_api_controller.h"

#include <string_view>
#include <vector>

namespace velkor::commerce {

/// The receipts that the server has neither accepted nor refused yet. They are on the device, so they survive a crash.
class PendingReceipts {
 public:
  PendingReceipts(PlayerPrefs& prefs, Logger& log) : prefs_(prefs), log_(log) {}

  std::vector<PurchaseRequest> All() const;
  std::vector<PurchaseRequest> OfAccount(std::string_view account) const;
  /// Does nothing when it is there already.
  void Add(const PurchaseRequest& request);
  void Remove(const PurchaseRequest& request);

 private:
  void Store(const std::vector<PurchaseRequest>& requests);

  PlayerPrefs& prefs_;
  Logger& log_;
};

}  // namespace velkor::commerce
