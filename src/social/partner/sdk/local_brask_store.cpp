/*
 * Simulates the partner's store with calls to the local server. Loading the products keeps their
 * text and starts a poll of the open transactions unless one is running; a purchase sends an order
 * and restarts the poll if the outcome is still unknown. Purchase and poll both go through
 * `ReportTransaction`, which uses `transactions_` to keep an unchanged status from being announced
 * again.
 */
#include "social/partner/sdk/local_brask_sdk.h"

namespace velkor::social {

using namespace brask;

namespace {

constexpr double kSecondsBetweenTransactionChecks = 3;

/// A failure closes the transaction, which may be paid: a status that can't be read is none.
StoreStatus StatusOf(const Json& transaction) {
  return ParseEnum<StoreStatus>(transaction["Status"].AsText("")).value_or(StoreStatus::Pending);
}

/// A damaged reply could belong to no purchase.
bool IsReplyTo(const Json& order, const Json& reply) {
  return reply["UserData"] == order["UserData"] && !reply["TransactionId"].AsText("").empty();
}

}  // namespace

int32_t LocalBraskSdk::StoreRequestProductData() {
  tasks_.Start(CoLoadProducts(++lastRequestId_));
  return lastRequestId_;
}

Task<> LocalBraskSdk::CoLoadProducts(int32_t requestId) {
  const Json reply = co_await CoCall("store/products");
  if (reply) products_ = reply.ToText();
  events_.push_back({EventType::StoreRequestProducts,
                     EventStoreRequestProducts{requestId, reply ? StoreStatus::Success : StoreStatus::Error}});
  // Picks up transactions that the server still lists as open, even if nothing was bought in this
  // run.
  if (!watching_.IsRunning()) watching_ = tasks_.Start(CoWatchTransactions());
}

std::string LocalBraskSdk::StoreGetProductData() const { return products_; }

void LocalBraskSdk::StorePurchase(uint32_t productId, const std::string& userData) {
  tasks_.Start(CoPurchase(productId, userData));
}

Task<> LocalBraskSdk::CoPurchase(uint32_t productId, std::string userData) {
  const Json order = Json::Object({{"ProductId", productId}, {"UserData", userData}});
  Json reply = co_await CoCall("store/purchase", order);
  // A reply to another order is dropped here and from then on handled like no reply at all.
  if (!IsReplyTo(order, reply)) reply = Json();
  if (reply) {
    // Queued before the report below, so that the game knows the transaction id by the time its
    // status arrives.
    events_.push_back({EventType::StoreGenerateTransactionId,
                       EventStoreGenerateTransactionId{std::string(reply["TransactionId"].AsText("")), productId}});
  }
  // The copied order keeps the product id and user data in the error event. It has no transaction
  // id, so `ReportTransaction` lets it through.
  ReportTransaction(reply ? reply : Json(order).Set("Status", EnumName(StoreStatus::Error)));
  // Without a reply it may have been paid all the same.
  if (reply && StatusOf(reply) != StoreStatus::Pending) co_return;
  // A poll already under way might hold a list from before this purchase and end on it, so a new
  // one starts with a fresh request.
  watching_.Stop();
  watching_ = tasks_.Start(CoWatchTransactions());
}

// Searches the first store of the kept catalogue. Empty text means that no catalogue has been
// loaded or that it has no such product.
std::string LocalBraskSdk::StoreGetPurchasedProductData(uint32_t productId) const {
  if (products_.empty()) return {};
  for (const Json& product : Json::Parse(products_)["Stores"][0]["Products"].Items()) {
    if (product["Id"].AsLong() == productId) return product.ToText();
  }
  return {};
}

/// Reports the open transactions, until none is pending.
Task<> LocalBraskSdk::CoWatchTransactions() {
  for (;;) {
    const Json open = (co_await CoCall("store/transactions"))["Transactions"];
    // A failed call gives no array. That counts as pending, so the loop tries again after the
    // pause instead of ending.
    bool isPending = !open.IsArray();
    for (size_t i = 0; i < open.Size(); ++i) {
      ReportTransaction(open[i]);
      isPending |= StatusOf(open[i]) == StoreStatus::Pending;
    }
    if (!isPending) co_return;
    co_await RealSeconds(kSecondsBetweenTransactionChecks);
  }
}

void LocalBraskSdk::ReportTransaction(const Json& transaction) {
  const std::string id(transaction["TransactionId"].AsText(""));
  const StoreStatus status = StatusOf(transaction);
  // Stores the new status and compares it with the previous one in a single step: a transaction
  // found Pending at two checks in a row adds no event at the second.
  if (!id.empty() && std::exchange(transactions_[id], status) == status) return;
  events_.push_back({EventType::StorePurchase,
                     EventStorePurchase{id, status, static_cast<uint32_t>(transaction["ProductId"].AsLong(0)),
                                        std::string(transaction["UserData"].AsText(""))}});
}

void LocalBraskSdk::StoreCommitPurchase(const std::string& transactionId) {
  tasks_.Start(CoPost("store/commit", Json::Object({{"TransactionId", transactionId}})));
}

}  // namespace velkor::social
