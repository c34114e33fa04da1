#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "meta/forward.h"
#include "player/unlock_configs.h"
#include "ui/dialogs/dialog_waits.h"

#include <cstdint>
#include <optional>
#include <string>

namespace velkor::meta {

enum class BoosterPurchaseFailReason : uint8_t;

/// Buys packs of boosters. One for the application, so that a purchase outlives the screen that began it.
class FelganStoreController {
 public:
  using Dependencies = Uses<player::BalancesApiController, BasicGachaApiController, ui::DialogServices, EventManager,
                            sequencer::IActionRouter, ui::IDialogQueueManager, ui::IFelganDialogDisplayer,
                            network::INetworkErrorHandler, network::NetworkManager, player::PlayerProgressManager,
                            commerce::PurchaseFlowController, QuessaConsumablesApiController, QuessaSignals>;

  INJECT(FelganStoreController(CoroutineRunner& runner, Dependencies services,
                               const FelganDrawPackagesMetaModel& packages, FelganStoreGroupBITracker& analytics,
                               Named<Logger, "FELGAN"> log))
      : services_(services), packages_(packages), analytics_(analytics), log_(log), tasks_(runner) {}

  /// Draws it for its price in a currency, or else starts its in-app purchase. The dialog that is open closes when the
  /// player can't pay, and before the award is shown.
  TaskHandle ObtainFelganDrawPackage(const std::string& packageId, bool showAwarder);

 private:
  using Price = player::GachaCostTierInfo::CurrencyInfo;

  Task<> CoDraw(std::string packageId, std::string gachaId, player::GachaCostTierInfo::CostTierInfo tier,
                bool showAwarder);
  /// Empty when it is paid.
  std::optional<BoosterPurchaseFailReason> TryPay(const Price& price);
  /// In the price's currency.
  Decimal Funds(const Price& price) const;
  void Refund(const Price& price);
  GameObject* CurrentDialog() const;
  TaskHandle Close(const Ref<GameObject>& dialog);

  Dependencies services_;
  const FelganDrawPackagesMetaModel& packages_;
  FelganStoreGroupBITracker& analytics_;
  Logger& log_;
  TaskScope tasks_;
};

}  // namespace velkor::meta
