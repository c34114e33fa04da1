#pragma once

#include "base/reflect/inject.h"
#include "commerce/forward.h"
#include "commerce/purchases/i_store_purchaser.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/dialog_waits.h"

#include <functional>
#include <string>

namespace velkor::commerce {

/// Stands in for a store's payment sheet: the developer chooses how the payment ends. Its buttons are "Ok", the cancel
/// button and the back button.
class MockPaymentDialog final : public ui::Dialog {
 public:
  /// Called once, by a button.
  void SetCallback(const std::function<void(StoreResult::Outcome)>& callback);
};

/// The store of builds without a real one. No money changes hands.
class CheatStore final : public IStorePurchaser {
 public:
  using Dependencies = Uses<ConfigManager, ui::DialogServices>;

  INJECT(CheatStore(Dependencies services)) : services_(services) {}

  std::string GetCurrency() const override { return "USD"; }
  Task<StoreResult> CoPurchase(std::string productId, std::string /*payload*/) override;

 private:
  Dependencies services_;
};

}  // namespace velkor::commerce
