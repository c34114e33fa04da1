#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "commerce/purchases/i_store_purchaser.h"
#include "social/forward.h"
#include "social/partner/sdk/brask_records.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor::social {

/// The publishing partner's store. A transaction stays open while it is pending, and until the game server has its
/// receipt; the receipt is the transaction's id.
class BraskStore final : public commerce::IStorePurchaser {
 public:
  using Dependencies =
      Uses<EventManager, ui::IMainView, commerce::IStoreCurrencyResolver, commerce::PurchasePackageStore>;

  INJECT(BraskStore(BraskSdk& sdk, BraskSdkEventPoller& poller, Dependencies services, CoroutineRunner& runner,
                    Named<Logger, "IAP"> log));

  /// The start-up doesn't wait for the catalogue, which corrects this.
  std::string GetCurrency() const override { return currency_; }
  Task<commerce::StoreResult> CoPurchase(std::string productId, std::string payload) override;
  void Commit(const commerce::StoreReceipt& receipt) override;

 private:
  struct Purchase {
    uint32_t productId;
    std::string payload;
    std::optional<brask::EventStorePurchase> outcome = {};
  };

  void GetStoreProducts();
  void OnEvent(const BraskSdkEvent& event);
  void OnStoreRequestProducts(const brask::EventStoreRequestProducts& reply);
  void OnStorePurchase(const brask::EventStorePurchase& purchase);
  Task<> CoReportLatePayment(brask::EventStorePurchase purchase);

  BraskSdk& sdk_;
  BraskSdkEventPoller& poller_;
  Dependencies services_;
  Logger& log_;
  std::string currency_ = "USD";
  OrderedMap<std::string, uint32_t> products_;  // the partner's ids, by the game's
  bool isLoadingProducts_ = false;
  std::optional<Purchase> active_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::social
