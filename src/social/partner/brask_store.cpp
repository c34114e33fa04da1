/*
 * Sells products through the partner's store. After the initial load it requests the catalogue,
 * and the reply fills the map from external product ids to the store's own numbers and passes on
 * the currency and prices. CoPurchase looks its product up there, records itself in `active_` and
 * polls until OnStorePurchase has written an outcome or the time is up. Successful payments that
 * no purchase is waiting for go out through `latePayments` instead.
 */
#include "social/partner/brask_store.h"

#include "base/log/log.h"
#include "commerce/i_store_currency_resolver.h"
#include "commerce/purchases/purchase_package_store.h"
#include "framework/event_manager.h"
#include "social/partner/brask_sdk_event_poller.h"
#include "social/partner/sdk/brask_sdk.h"
#include "social/time_limit.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/hud/i_main_view.h"
#include "ui/hud/main_view_hud_item.h"

namespace velkor::social {

using namespace brask;
using commerce::StoreResult;

namespace {

commerce::StoreReceipt ReceiptOf(std::string transactionId) {
  return {commerce::ReceiptKind::Brask, std::move(transactionId)};
}

}  // namespace

BraskStore::BraskStore(BraskSdk& sdk, BraskSdkEventPoller& poller, Dependencies services, CoroutineRunner& runner,
                       Named<Logger, "IAP"> log)
    : sdk_(sdk), poller_(poller), services_(services), log_(log), tasks_(runner) {
  subscriptions_ += services.Get<EventManager>().initialLoadCompleteSignal.AddOnce([this] { GetStoreProducts(); });
  subscriptions_ += poller.BraskEventSignal().AddListener([this](const BraskSdkEvent& event) { OnEvent(event); });
}

void BraskStore::GetStoreProducts() {
  // Any reply clears the flag, also a failed one, so a purchase that waits for the catalogue
  // doesn't sit out the whole time limit.
  isLoadingProducts_ = true;
  log_.Info("GetStoreProducts: RequestId={}", sdk_.StoreRequestProductData());
}

Task<StoreResult> BraskStore::CoPurchase(std::string productId, std::string payload) {
  using enum StoreResult::Outcome;
  // An unknown product gets one more try with a fresh catalogue; if it is still missing, the
  // purchase ends as an error.
  if (!products_.Contains(productId)) {
    GetStoreProducts();
    co_await poller_.CoPollUntil([this] { return !isLoadingProducts_; }, kSdkCallSeconds);
  }
  const uint32_t* product = products_.Find(productId);
  if (!product) co_return {.outcome = Error};

  // Set before the store is called, so that the outcome has a place to go. There is room for one
  // purchase at a time.
  active_ = Purchase{*product, payload};
  // Clears the purchase on every way out. A success that arrives afterwards is then treated as a
  // late payment.
  const Subscription end([this] { active_.reset(); });
  ui::WaitingAlertScope alert(services_.Get<EventManager>());  // the store's own window covers it
  alert.Show("ALERT/PURCHASE_WAITING");
  sdk_.StorePurchase(*product, payload);
  co_await poller_.CoPollUntil([this] { return active_->outcome.has_value(); }, kSdkDialogSeconds);
  // No answer in time counts as pending and not as an error, since the payment may still go
  // through.
  const StoreStatus status = active_->outcome ? active_->outcome->status : StoreStatus::Pending;
  if (status == StoreStatus::Success) co_return {Success, ReceiptOf(active_->outcome->transactionId)};
  co_return {.outcome = status == StoreStatus::Pending ? Pending : status == StoreStatus::Cancelled ? Cancel : Error};
}

// The receipt's data is the transaction id that ReceiptOf put there.
void BraskStore::Commit(const commerce::StoreReceipt& receipt) { sdk_.StoreCommitPurchase(receipt.data); }

void BraskStore::OnEvent(const BraskSdkEvent& event) {
  if (const auto* reply = event.As<EventStoreRequestProducts>()) OnStoreRequestProducts(*reply);
  if (const auto* purchase = event.As<EventStorePurchase>()) OnStorePurchase(*purchase);
  if (const auto* begun = event.As<EventStoreGenerateTransactionId>())
    log_.Info("EventStoreGenerateTransactionId: ProductId={} TransactionId={}", begun->productId, begun->transactionId);
}

void BraskStore::OnStoreRequestProducts(const EventStoreRequestProducts& reply) try {
  isLoadingProducts_ = false;
  const bool isSuccess = reply.status == StoreStatus::Success;
  (isSuccess ? log_.Info : log_.Error)("EventStoreRequestProducts: RequestId={} Status={}", reply.requestId,
                                       EnumName(reply.status));
  if (!isSuccess) return;
  const std::string catalogue = sdk_.StoreGetProductData();
  log_.Info("GetProductData={}", catalogue);
  const Json listed = Json::Parse(catalogue)["Stores"][0]["Products"];
  // The first product's currency stands for the whole catalogue.
  const std::string currency(listed[0]["Price"]["Currency"].AsText());
  // Filled apart from the members, so that a parse error in the middle leaves the previous
  // catalogue in use.
  OrderedMap<std::string, uint32_t> products;
  OrderedMap<std::string, std::string> prices;
  for (const Json& product : listed.Items()) {
    products[product["ExternalId"].AsText()] = product["Id"].AsLong();
    // A product without a display price can still be bought; it just gets no partner price.
    if (const auto price = product["Price"]["Display"].AsText(""); !price.empty())
      prices[product["ExternalId"].AsText()] = price;
  }
  products_ = std::move(products);
  services_.Get<commerce::IStoreCurrencyResolver>().SetCurrency(currency_ = currency);
  services_.Get<commerce::PurchasePackageStore>().SetPartnerPrices(std::move(prices));
} catch (const JsonError& error) {
  log_.Error("EventStoreRequestProducts: Fail to parse StoreGetProductData {}", error.what());
}

void BraskStore::OnStorePurchase(const EventStorePurchase& purchase) {
  using enum StoreStatus;
  const bool isOpen = purchase.status == Success || purchase.status == Pending;
  (isOpen                         ? log_.Info
   : purchase.status == Cancelled ? log_.Warn
                                  : log_.Error)("EventStorePurchase: ProductId={} TransactionId={} Status={}",
                                                purchase.productId, purchase.transactionId, EnumName(purchase.status));
  // A failed or cancelled transaction gives the caller no receipt to commit, so it is closed here.
  if (!isOpen && !purchase.transactionId.empty()) sdk_.StoreCommitPurchase(purchase.transactionId);

  // An older transaction may end meanwhile, also of the same product. Only a failure can come without the payload.
  const bool isAwaited = active_ && !active_->outcome &&
                         (purchase.userData == active_->payload ||
                          (!isOpen && purchase.userData.empty() && purchase.productId == active_->productId));
  // Say product 7 is active with payload "a". A success with "a" is its outcome, and so is a
  // failure for 7 with no payload; a success for 7 with "b" is a late payment. Pending also counts
  // as an outcome and ends the wait, so the success that follows it arrives late.
  if (isAwaited) {
    active_->outcome = purchase;
  } else if (purchase.status == Success) {
    tasks_.Start(CoReportLatePayment(purchase));
  }
}

// Takes the event by value, because the coroutine goes on after the dispatch that delivered it has
// ended.
Task<> BraskStore::CoReportLatePayment(EventStorePurchase purchase) {
  // Holds the report back until the main view's header bar exists and is shown.
  co_await Until(
      [&hud = services_.Get<ui::IMainView>()] { return hud.GetHeaderBar() && hud.GetHeaderBar()->IsShown(); });
  latePayments.Dispatch(ReceiptOf(purchase.transactionId), purchase.userData);
}

}  // namespace velkor::social
