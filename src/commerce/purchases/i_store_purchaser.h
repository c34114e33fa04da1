#pragma once

#include "base/async/signal.h"
#include "base/async/task.h"
#include "base/reflect/enum_names.h"

#include <cstdint>
#include <string>

namespace velkor::commerce {

/// Who has taken a payment. It decides where and in which form the server gets the receipt.
enum class ReceiptKind : uint8_t { Cheat, Apple, Google, Brask };
ENUM_NAMES(ReceiptKind, Cheat, Apple, Google, Brask)

/// Proof of a payment.
struct StoreReceipt {
  ReceiptKind kind = ReceiptKind::Cheat;
  std::string data = {};       // differs for each payment
  std::string signature = {};  // only of the kinds "Cheat" and "Google"
};

struct StoreResult {
  enum class Outcome : uint8_t { Success, Cancel, Error, Pending };

  Outcome outcome = Outcome::Error;
  StoreReceipt receipt = {};
};

/// The store that takes the player's money.
class IStorePurchaser {
 public:
  virtual ~IStorePurchaser() = default;

  /// The currency in which it sells; empty as long as it doesn't know.
  virtual std::string GetCurrency() const = 0;
  /// Shows its payment sheet. Always ends. The store keeps the payload with the transaction; no two purchases have the
  /// same.
  virtual Task<StoreResult> CoPurchase(std::string productId, std::string payload) = 0;
  /// The game server has accepted or refused the receipt, so the store can close its transaction.
  virtual void Commit(const StoreReceipt& /*receipt*/) {}

  /// A payment has been made that no `CoPurchase` waits for: a pending one, or one of an earlier run.
  Signal<StoreReceipt, std::string /*payload*/> latePayments;
};

}  // namespace velkor::commerce
