#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "commerce/forward.h"
#include "commerce/purchases/pending_receipts.h"
#include "commerce/purchases/purchase_messages.h"
#include "sequencer/routing/i_action_responder.h"

#include <string>
#include <vector>

namespace velkor::commerce {

/// Takes a purchase from the buy button through the store and the server to its award dialog. A receipt stays on the
/// device until the server has accepted or refused it, and the server awards each receipt once.
class PurchaseFlowController {
 public:
  using Dependencies =
      Uses<network::AwardInfoUtils, ConfigManager, ui::DialogServices, analytics::IEventTracker,
           ui::IDialogQueueManager, ui::IFelganDialogDisplayer, ui::IMainView, network::INativeBridge, IStorePurchaser,
           sequencer::ITessivarController, network::NetworkManager, player::PlayerProgressManager,
           PurchaseApiController, PurchaseFailureServices, ui::ViewLockerManager>;

  INJECT(PurchaseFlowController(CoroutineRunner& runner, Dependencies services, const PurchasePackageStore& packages,
                                PlayerPrefs& prefs, EventManager& events, Named<Logger, "IAP"> log));

  /// Ignored while another purchase is active. `source` tells analytics what was pressed.
  void Buy(std::string packageId, const sequencer::EventAction& source = {});
  bool IsInActivePurchaseFlow() const { return buying_.IsRunning(); }
  /// Whether this account has paid for a package that hasn't arrived yet.
  bool IsPackageOnItsWay() const { return !PendingOfAccount().empty(); }

  ReadOnlySignal<std::string /*packageId*/>& PurchaseStartedSignal() { return started_; }
  /// The server has accepted a receipt.
  ReadOnlySignal<>& StorePurchaseSuccess() { return accepted_; }
  /// And the player has seen its award.
  ReadOnlySignal<const PurchaseResponse&>& PurchaseCompletedSignal() { return completed_; }

 private:
  Task<> CoBuy(std::string packageId, analytics::AWSBIEventDetails details);
  /// False when the outcome is unknown, and the receipt has to be sent again.
  Task<bool> CoValidate(PurchaseRequest request, analytics::AWSBIEventDetails details, Subscription lock = {});
  void AddPackage(analytics::AWSBIEventDetails& details, const std::string& packageId) const;
  void OnLatePayment(const StoreReceipt& receipt, const std::string& payload);
  void RetryPending();
  Task<> CoRetryPending();
  std::vector<PurchaseRequest> PendingOfAccount() const;

  Dependencies services_;
  const PurchasePackageStore& packages_;
  EventManager& events_;
  Logger& log_;
  PendingReceipts receipts_;
  Signal<std::string> started_;
  Signal<> accepted_;
  Signal<const PurchaseResponse&> completed_;
  TaskHandle buying_, retrying_;
  TaskScope tasks_;
  Subscription loaded_, reset_, latePayments_;
};

/// "Buy", for the package that the action id names.
class InAppPurchaseSystem final : public sequencer::IActionResponder {
 public:
  INJECT(InAppPurchaseSystem(PurchaseFlowController& flow, Named<Logger, "IAP"> log)) : flow_(flow), log_(log) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override;

 private:
  PurchaseFlowController& flow_;
  Logger& log_;
};

}  // namespace velkor::commerce
