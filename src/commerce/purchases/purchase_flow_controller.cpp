/*
 * Takes a purchase from the buy button to the award and makes sure that a paid receipt reaches the
 * server. `CoBuy` lets the store take the payment, saves the receipt and hands it to `CoValidate`,
 * which removes it only once the server has accepted or refused it. Receipts without a clear
 * answer stay on the device, and `CoRetryPending` resends them with growing pauses. Late payments
 * from the store and receipts of an earlier run join at the same stored list.
 */
#include "commerce/purchases/purchase_flow_controller.h"

#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/events/purchase_details.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "commerce/purchases/purchase_package_store.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "network/account/i_native_bridge.h"
#include "network/award_info_utils.h"
#include "network/transport/network_manager.h"
#include "network/transport/random_id.h"
#include "player/player_progress_manager.h"
#include "sequencer/campaigns/i_tessivar_controller.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"
#include "ui/hud/i_main_view.h"
#include "ui/view_locker_manager.h"

namespace velkor::commerce {

using analytics::AWSBIEventDetails;
using analytics::IEventTracker;
namespace events = analytics::BIEventsList;

namespace {

// The pauses double up to the limit: 4, 8, 16, 32, 64, then 120 seconds each time.
constexpr double kFirstRetrySeconds = 4, kLongestRetrySeconds = 120;

/// Whether the server has judged the receipt itself: it is malformed, unpaid, someone else's or for something else. It
/// names the package then, while a proxy can answer with the same status.
bool IsRefusal(const network::ApiReply<PurchaseResponse>& reply, const std::string& packageId) {
  if (!Contains(std::array{400, 402, 409, 422}, reply.status)) return false;
  try {
    // The body of the error has to name the package. A 409 with an HTML page or with another id
    // proves nothing about the receipt, which then stays stored.
    return Read<PurchaseResponse>(Json::Parse(reply.errorText)).purchasePackageId == packageId;
  } catch (const JsonError&) {
    return false;
  }
}

/// What the player got for a package that is no longer offered.
network::AwardInfo DescribeCredited(Uses<network::AwardInfoUtils> services, const PurchaseResponse& reply) {
  // The reply may lack balances; the award is then made from empty ones instead of failing.
  const bool hasBalances = reply.common && reply.common->balances;
  network::AwardInfo award = services.Get<network::AwardInfoUtils>().CreateAwardItemFromBalances(
      hasBalances ? *reply.common->balances : network::NewBalances(), network::DeltaReason::Purchase);
  award.sourceType = "Purchase";
  return award;
}

}  // namespace

PurchaseFlowController::PurchaseFlowController(CoroutineRunner& runner, Dependencies services,
                                               const PurchasePackageStore& packages, PlayerPrefs& prefs,
                                               EventManager& events, Named<Logger, "IAP"> log)
    : services_(services), packages_(packages), events_(events), log_(log), receipts_(prefs, log), tasks_(runner) {
  // Picks up receipts that a crash or a lost connection left behind in an earlier run.
  loaded_ = events.initialLoadCompleteSignal.AddListener([this] { RetryPending(); });
  // The next player has bought nothing.
  reset_ = events.resetPlayerStateSignal.AddListener([this] { retrying_.Stop(); });
  latePayments_ = services.Get<IStorePurchaser>().latePayments.AddListener(
      [this](const StoreReceipt& receipt, const std::string& payload) { OnLatePayment(receipt, payload); });
}

void PurchaseFlowController::OnLatePayment(const StoreReceipt& receipt, const std::string& payload) {
  PurchaseRequest request;
  try {
    // The payload is what `CoBuy` wrote before the payment, so it names the package, the version
    // and the account that paid. An unreadable one leaves the request empty.
    request = Read<PurchaseRequest>(Json::Parse(payload));
  } catch (const JsonError&) {
  }
  // The server would refuse it, and a refusal closes the store's transaction.
  if (request.purchasePackageId.empty()) return log_.Error("A payment doesn't say what it was for; it stays open.");
  request.receipt = receipt;
  // `Add` ignores a receipt that is stored already, so the store may report the same payment more
  // than once.
  receipts_.Add(request);
  RetryPending();
}

void PurchaseFlowController::Buy(std::string packageId, const sequencer::EventAction& source) {
  if (IsInActivePurchaseFlow()) return log_.Info("A purchase is active; '{}' is not bought.", packageId);
  // The details are copied, because the action may be gone while the coroutine still runs.
  AWSBIEventDetails details = source.triggeringContext ? source.triggeringContext->loggingDetails : AWSBIEventDetails();
  buying_ = tasks_.Start(CoBuy(std::move(packageId), std::move(details)));
}

Task<> PurchaseFlowController::CoBuy(std::string packageId, AWSBIEventDetails details) {
  // Keeps the player from touching the views during the payment. It passes to `CoValidate`, or
  // ends with this coroutine on an early return.
  Subscription lock = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::Purchase);
  // The dialog with the buy button closes first.
  co_await NextFrame();
  const auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  co_await Until([&dialogs] { return !dialogs.CurrentDialog() || !dialogs.CurrentDialog()->IsClosing(); });

  const PurchasePackageAward* award = packages_.Packages().packageAwards.Find(packageId);
  // Checked before the store is involved, so that nobody pays for a package that the game can't
  // name.
  const std::optional<std::string> productId = award ? packages_.FindProductId(award->pricingPackageId) : std::nullopt;
  if (!productId) {
    log_.Error("The package '{}' is not for sale.", packageId);
    co_return ShowPurchaseFailure(services_);
  }
  auto& tracker = services_.Get<IEventTracker>();
  AddPackage(details, packageId);
  tracker.LogEvent(events::IAPStart, details);
  tracker.TrackingIAPStart();

  tracker.LogEvent(events::IAPStorePurchaseRequest, details);
  started_.Dispatch(packageId);
  // The account is fixed before the payment: whoever plays when the receipt is finally sent, it is
  // credited to the one who bought.
  PurchaseRequest request{{},
                          packageId,
                          packages_.Packages().levelsDefinitionVersion,
                          services_.Get<player::PlayerProgressManager>().AccountId()};
  // The random id makes the payload unique even when the same package is bought twice, as
  // `IStorePurchaser` requires.
  const Json payload = Write(request).Set("Id", network::MakeRandomId());
  StoreResult result = co_await services_.Get<IStorePurchaser>().CoPurchase(*productId, payload.ToText());
  // Nothing is stored yet, as there is no receipt. Once the payment is made, the store reports it
  // through `latePayments`, and `OnLatePayment` takes over.
  if (result.outcome == StoreResult::Outcome::Pending)
    co_return ShowPurchaseMessage(services_, "DIALOG/PURCHASE_AWAITS_PAYMENT");
  if (result.outcome == StoreResult::Outcome::Cancel) {
    tracker.LogEvent(events::IAPCancel, details);
    tracker.TrackingIAPCancel();
    co_return ShowPurchaseMessage(services_, "DIALOG/PURCHASE_CANCELLED");
  }
  if (result.outcome == StoreResult::Outcome::Error) {
    tracker.LogEvent(events::IAPStorePurchaseFailure, details);
    tracker.TrackingIAPCancel();
    co_return ShowPurchaseFailure(services_);
  }

  request.receipt = std::move(result.receipt);
  // Saved before the server is asked: if the game ends during the request, the next run finds the
  // receipt and sends it again.
  receipts_.Add(request);
  tracker.LogEvent(events::IAPStorePurchaseSuccess, details);

  // False means that the outcome is unknown, not that the purchase failed. The player is told that
  // it is pending, and the stored receipt is retried.
  if (co_await CoValidate(request, details, std::move(lock))) co_return;
  ShowPurchaseMessage(services_, "DIALOG/PURCHASE_PENDING");
  RetryPending();
}

// Returns whether the payment is settled, which a refusal is too. False leaves the receipt in
// storage for another attempt.
Task<bool> PurchaseFlowController::CoValidate(PurchaseRequest request, AWSBIEventDetails details, Subscription lock) {
  auto& tracker = services_.Get<IEventTracker>();
  // The reply may bring other packages.
  const PurchasePackageAward* offered = packages_.Packages().packageAwards.Find(request.purchasePackageId);
  const PurchasePackageAward award = offered ? *offered : PurchasePackageAward();

  // Held until this function ends, so the meters change only after the award dialog. A retry works
  // unseen and leaves them alone.
  const Subscription meters = request.isRetry ? Subscription() : services_.Get<ui::IMainView>().HoldMeters();
  ui::WaitingAlertScope alert(events_);
  if (!request.isRetry) alert.Show("ALERT/PURCHASE_WAITING");
  tracker.LogEvent(request.isRetry ? events::IAPPurchaseValidationRetryRequest : events::IAPPurchaseValidationRequest,
                   details);
  const network::ApiReply<PurchaseResponse> reply =
      co_await services_.Get<PurchaseApiController>().IAP_ValidatePurchaseReceipt(request);
  // A 402 that names the package settles the payment for good; a 503, or no answer at all, does
  // not.
  const bool isSettled = reply || IsRefusal(reply, request.purchasePackageId);
  if (isSettled) {
    receipts_.Remove(request);
    tracker.LogEvent(events::IAPConfirmPurchaseRequest, details);
    // Closes the transaction at the store, so it must not happen while the outcome is unknown: an
    // unsettled payment has to stay open there.
    services_.Get<IStorePurchaser>().Commit(request.receipt);
  }
  co_await alert.CoHide();
  // Given back before the dialogs that follow, which the player has to be able to use.
  lock = {};
  if (!reply) {
    details.errorCode = std::to_string(reply.status);
    tracker.LogEvent(events::IAPPurchaseValidationFailure, details);
    // An unsettled failure is silent here. `CoBuy` shows its own message, and a retry shows none.
    if (isSettled) ShowPurchaseFailure(services_);
    co_return isSettled;
  }

  tracker.LogEvent(events::IAPPurchaseValidationSuccess, details);
  details.chipsUp = award.chips.total;
  details.loyaltyUp = award.loyalty.total;
  details.premiumUp = award.premium.total;
  tracker.LogEvent(events::IAPComplete, details);
  // The price belongs to the pricing package that the server names, and without a known price no
  // revenue is tracked.
  if (const auto price = packages_.GetPrice(reply->pricingPackageId))
    tracker.TrackingIAPComplete(price->value, price->currency);
  services_.Get<player::PlayerProgressManager>().SetMonetizer(true);
  accepted_.Dispatch();
  services_.Get<sequencer::ITessivarController>().TriggerEvent("SuccessfullyPurchased");
  // By now the player may be busy with a dialog that the award would close.
  if (request.isRetry) co_await services_.Get<ui::IDialogQueueManager>().WaitForAllDialogsFinished();
  // `offered` may point to a replaced package by now. It is only compared with null, and the data
  // come from the copy made before the request.
  co_await services_.Get<ui::IFelganDialogDisplayer>().ShowAward(
      ui::AwardDialogType::IAPAward, offered ? award.ToAwardInfo() : DescribeCredited(services_, *reply));
  // Listeners of `accepted_` hear of the purchase as soon as it is confirmed, those of
  // `completed_` only after the award was shown.
  completed_.Dispatch(*reply);
  co_return true;
}

/// What is bought, where, for how much, and what it gives.
void PurchaseFlowController::AddPackage(AWSBIEventDetails& details, const std::string& packageId) const {
  details.storeName = services_.Get<network::INativeBridge>().GetStoreName();
  details.purchasePackageId = packageId;
  const PurchasePackageAward* award = packages_.Packages().packageAwards.Find(packageId);
  // A stored receipt can be for a package that is gone; the event then has just the store and the
  // package id.
  if (!award) return;
  details.pricingPackageId = award->pricingPackageId;
  analytics::PackageAward given{.chips = award->chips.total,
                                .loyalty = award->loyalty.total,
                                .premium = award->premium.total,
                                .premiumSilver = award->premiumSilver.total,
                                .premiumGold = award->premiumGold.total};
  for (const auto& [id, amount] : award->consumables) given.boosters.push_back({id, std::to_string(amount)});
  const CurrencyInfo price = packages_.GetPrice(award->pricingPackageId).value_or(CurrencyInfo());
  const analytics::StoreProduct product{price.currency, price.value};
  analytics::AddPurchaseInfo(details, &product, &given, {price.currency, price.value.ToText()},
                             services_.Get<ConfigManager>().Config().storeType);
}

// The server's answer changes the player's balances, so only receipts of the account that is
// playing are sent.
std::vector<PurchaseRequest> PurchaseFlowController::PendingOfAccount() const {
  return receipts_.OfAccount(services_.Get<player::PlayerProgressManager>().AccountId());
}

void PurchaseFlowController::RetryPending() {
  // One loop is enough, as it reads the list anew in each round and so finds receipts added later.
  // Those of other accounts start it too, but it ends at the first round online that finds none of
  // this account.
  if (!retrying_.IsRunning() && !receipts_.All().empty()) retrying_ = tasks_.Start(CoRetryPending());
}

/// Sends the receipts of this account whose outcome is unknown, without disturbing the player.
Task<> PurchaseFlowController::CoRetryPending() {
  for (double wait = kFirstRetrySeconds;; wait = std::min(2 * wait, kLongestRetrySeconds)) {
    co_await RealSeconds(wait);
    // A running purchase validates its own receipt, and sending it from here as well would put the
    // same payment to the server twice.
    co_await Until([this] { return !IsInActivePurchaseFlow(); });
    // An offline round counts as well: the next pause is longer.
    if (!services_.Get<network::NetworkManager>().IsReachable()) continue;
    std::vector<PurchaseRequest> pending = PendingOfAccount();
    if (pending.empty()) co_return;
    // `pending` is a copy, so `CoValidate` can remove settled receipts from storage during the
    // loop. The next round sees what is left.
    for (PurchaseRequest& request : pending) {
      request.isRetry = true;
      AWSBIEventDetails details;
      AddPackage(details, request.purchasePackageId);
      co_await CoValidate(request, details);
    }
  }
}

TaskHandle InAppPurchaseSystem::StartAction(const sequencer::EventAction& action) {
  // The action's id is the package to buy. Nothing waits for the purchase, as the returned handle
  // is empty.
  if (action.systemType == "Buy") {
    flow_.Buy(action.actionId, action);
  } else {
    log_.Error("No InAppPurchaseAction exists for {}. Returning null.", action.systemType);
  }
  return {};
}

}  // namespace velkor::commerce
