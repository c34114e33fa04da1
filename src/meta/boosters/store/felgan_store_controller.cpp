/*
 * Sells booster packages by one of two routes: a draw on the server for a price in a currency, or
 * an in-app purchase handed to the purchase flow. A draw takes the price from the local balance
 * first and then sends the request; when it fails, the price is given back only while that balance
 * is still as the payment left it. Both outcomes of a draw go to the analytics tracker. The dialog
 * that is open at the start is remembered, so that a later close can't hit another one.
 */
#include "meta/boosters/store/felgan_store_controller.h"

#include "analytics/events/award_details.h"
#include "analytics/events/bi_event_details.h"
#include "base/log/log.h"
#include "commerce/purchases/purchase_flow_controller.h"
#include "engine/scene/game_object.h"
#include "framework/event_manager.h"
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"
#include "meta/boosters/store/felgan_store_group_bi_tracker.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/consumables/quessa_signals.h"
#include "meta/draws/basic_gacha_api_controller.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"

namespace velkor::meta {

using network::DeltaCurrencyType;

TaskHandle FelganStoreController::ObtainFelganDrawPackage(const std::string& packageId, bool showAwarder) {
  if (packageId.empty()) return {};
  const FelganDrawConfig* package = packages_.GetFelganAwardPackage(packageId);
  if (!package) {
    analytics_.ReportFailBoosterPurchase(packageId, BoosterPurchaseFailReason::InternalError);
    log_.Error("There has been a problem trying to obtain information from this felganDrawPackageId:{}", packageId);
  } else if (const auto tier = packages_.GetDrawPackageCostTier(packageId)) {
    // The cost tier is looked up before the purchase package, so a package that has both is drawn
    // for currency and never reaches the in-app purchase.
    return tasks_.Start(CoDraw(packageId, package->gachaId, *tier, showAwarder));
  } else if (!package->purchasePackageId.empty()) {
    services_.Get<commerce::PurchaseFlowController>().Buy(package->purchasePackageId);
  } else {
    log_.Error("This felganDrawPackageId doesn't have a Purchase PackageId nor CostTier setup.");
  }
  // An empty handle also stands for an in-app purchase that has just been started, so a caller
  // can't wait for that one or tell it from an error.
  return {};
}

// The strings and the tier are taken by value because the coroutine goes on after its caller has
// returned; references would dangle after the first suspension.
Task<> FelganStoreController::CoDraw(std::string packageId, std::string gachaId,
                                     player::GachaCostTierInfo::CostTierInfo tier, bool showAwarder) {
  // Taken before the first wait, while the dialog the player bought from is still the current one.
  const Ref<GameObject> store = CurrentDialog();
  // Only the first currency of a tier is charged, so the tier must have at least one.
  const Price price = tier.currencies[0];
  if (const auto failure = TryPay(price)) {
    analytics_.ReportFailBoosterPurchase(packageId, *failure);
    co_await Close(store);
    co_return;
  }

  // Measured after the payment. With 100 held and a price of 30 this is 70: if a failed draw still
  // finds 70, the refund restores 100, and any other balance is left as it is.
  const Decimal left = Funds(price);
  const auto draw = co_await services_.Get<BasicGachaApiController>().DoDraw(
      gachaId, {tier.costTierId}, {.onFailure = &IsRefusal, .showsNotice = false});
  if (!draw || !draw->awardEvent) {
    if (draw) log_.Error("Result from Felgan Draw Package null");
    analytics_.ReportFailBoosterPurchase(packageId, BoosterPurchaseFailReason::InternalError);
    // Any reply since then has replaced the balance. Only the server knows whether it drew all the same.
    if (Funds(price) == left) Refund(price);
    // The failure has been reported and the refund settled by now; only the refreshes and the
    // messages are skipped.
    if (draw.hasEndedPlay) co_return;
    services_.Get<player::BalancesApiController>().Verify();
    services_.Get<QuessaConsumablesApiController>().Refresh();
    // A 4xx status is a refusal by the server. Everything else, such as a reply without an award
    // event, is treated as undecided.
    if (draw.status >= 400 && draw.status < 500) {
      ui::ShowMessage(services_, ui::DialogPriority::PURCHASE, "BOOSTERS/STORE_TITLE", "BOOSTERS/PURCHASE_FAILED");
    } else {  // it may have gone through, and the next try gets the missing answer
      services_.Get<network::INetworkErrorHandler>().ShowRequestFailedNotice(draw.status == 0);
    }
    co_return;
  }

  analytics_.ReportSuccessBoosterPurchase(packageId, analytics::GetBoosterBIData(*draw->awardEvent));
  if (showAwarder) {
    Close(store);  // the award follows while it closes, or else the inventory would count what is still to be unwrapped
    co_await services_.Get<ui::IFelganDialogDisplayer>().ShowAward(ui::AwardDialogType::FelganAward, *draw->awardEvent);
  }
  services_.Get<QuessaSignals>().consumablesUpdateCounter.Dispatch();
}

// The connection is checked first, so nothing is spent offline. A spend that fails and a price in
// a currency other than Premium or Credits both end as NotEnoughGems.
std::optional<BoosterPurchaseFailReason> FelganStoreController::TryPay(const Price& price) {
  if (!services_.Get<network::NetworkManager>().IsReachable()) {
    services_.Get<network::INetworkErrorHandler>().ShowNetworkUnreachableDialog({}, {});
    return BoosterPurchaseFailReason::NoInternetConnection;
  }
  auto& player = services_.Get<player::PlayerProgressManager>();
  if (price.currencyType == DeltaCurrencyType::Premium && player.SpendPremium(price.amount)) return std::nullopt;
  if (price.currencyType == DeltaCurrencyType::Credits && player.SpendCredits(price.amount)) return std::nullopt;
  return BoosterPurchaseFailReason::NotEnoughGems;
}

Decimal FelganStoreController::Funds(const Price& price) const {
  const auto& player = services_.Get<player::PlayerProgressManager>();
  // Whatever isn't Premium is read as Credits, which holds after TryPay has succeeded, since it
  // accepts only these two.
  return price.currencyType == DeltaCurrencyType::Premium ? player.PremiumBalance() : player.CreditsBalance();
}

// Undoes TryPay locally: it fills the one balance the price came from, then signals the currency
// display.
void FelganStoreController::Refund(const Price& price) {
  const bool isPremium = price.currencyType == DeltaCurrencyType::Premium;
  network::Balances refund;
  (isPremium ? refund.premium : refund.credits) = price.amount;
  services_.Get<player::PlayerProgressManager>().AddToBalances(refund);
  using enum network::MetaCurrencyTypes;
  services_.Get<EventManager>().updateCurrencyDisplaySignal.Dispatch(isPremium ? Premium : Chips, true, false);
}

GameObject* FelganStoreController::CurrentDialog() const {
  const ui::IActiveDialog* dialog = services_.Get<ui::IDialogQueueManager>().CurrentDialog();
  return dialog ? &dialog->Object() : nullptr;
}

/// Leaves alone a dialog that has opened since, such as an offer of gems.
TaskHandle FelganStoreController::Close(const Ref<GameObject>& dialog) {
  // The action below names no target, so this identity test is what ties it to the remembered
  // dialog.
  if (!dialog || &*dialog != CurrentDialog()) return {};
  return services_.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::CloseCurrentDialog);
}

}  // namespace velkor::meta
