/*
 * Imitates the partner's store without taking money. A purchase opens a transaction, the client
 * asks for its transactions until one has ended, and a commit removes it. A control route sets
 * beforehand how the next purchase goes. The routes share one `Store` in memory, so open
 * transactions last no longer than the server runs.
 */
#include "base/reflect/field_rules.h"
#include "base/time/device_clock.h"
#include "network/transport/random_id.h"
#include "server/world.h"

#include <memory>

namespace velkor::server {
namespace {

/// rules/PartnerStore.json, as the partner's library reads it.
struct Catalogue {
  struct Price {
    std::string currency, display;
  };
  struct Product {
    int64_t id = 0;
    std::string externalId;
    Price price;
  };
  struct Products {
    std::vector<Product> products;
  };
  std::vector<Products> stores;
};
void Describe(Fields& f, Catalogue::Price& p) { f("Currency", p.currency)("Display", p.display); }
void Describe(Fields& f, Catalogue::Product& p) {
  f("Id", p.id)("ExternalId", p.externalId, Names<"product">)("Price", p.price);
}
void Describe(Fields& f, Catalogue::Products& p) { f("Products", p.products); }
void Describe(Fields& f, Catalogue& c) { f("Stores", c.stores); }

struct Transaction {
  std::string id, installId, status;
  Json productId, userData;
  TimeSpan paidAt;  // in uptime: a pending one succeeds then
};

struct Store {
  // Belongs to no install: whichever client buys next uses it up.
  Json next;  // how the next purchase ends
  std::vector<Transaction> open;
};

Json RecordOf(const Transaction& transaction, TimeSpan now) {
  // The stored status stays Pending and success is worked out on reading, so no timer is needed.
  // Bought at an uptime of 100 seconds with a delay of 30, it reads Success from 130 on. Any other
  // status never changes.
  const bool isPaid = transaction.status == "Pending" && transaction.paidAt <= now;
  return Json::Object({{"TransactionId", transaction.id},
                       {"Status", isPaid ? "Success" : transaction.status},
                       {"ProductId", transaction.productId},
                       {"UserData", transaction.userData}});
}

}  // namespace

/// The publishing partner's store, which takes no money. Its products are those of rules/PartnerStore.json.
void AddPartnerStore(Routes& routes, World& world) {
  world.rulesTypes.Add<Catalogue>("PartnerStore");
  const auto store = std::make_shared<Store>();
  routes.OnOpen("POST control/partner/purchase", [store](Call& call) { return store->next = call.body; });

  // Sends the rules as they were written, not a `Catalogue` turned back into JSON.
  routes.OnOpen("POST partner/store/products", [&world](Call&) { return world.ReadRules("PartnerStore"); });
  routes.OnOpen("POST partner/store/purchase", [&world, store](Call& call) {
    // Taken out, so it counts for one purchase. If nothing was set, the defaults below apply:
    // Success, and 30 seconds, which matter only to a pending purchase.
    const Json next = std::exchange(store->next, {});
    const TimeSpan now = world.clock.Uptime();
    store->open.push_back({network::MakeRandomId(), std::string(call.body["InstallId"].AsText()),
                           std::string(next["Status"].AsText("Success")), call.body["ProductId"], call.body["UserData"],
                           now + std::chrono::seconds(next["Seconds"].AsInt(30))});
    return RecordOf(store->open.back(), now);
  });
  routes.OnOpen("POST partner/store/transactions", [&world, store](Call& call) {
    Json open = Json::Array();
    for (const Transaction& transaction : store->open) {
      // Lists failed transactions as well, since nothing but a commit takes one away.
      if (transaction.installId == call.body["InstallId"].AsText())
        open.Append(RecordOf(transaction, world.clock.Uptime()));
    }
    return Json::Object({{"Transactions", open}});
  });
  routes.OnOpen("POST partner/store/commit", [store](Call& call) {
    // An unknown id removes nothing and gets the same reply, so a commit can be repeated.
    std::erase_if(store->open,
                  [&call](const Transaction& one) { return one.id == call.body["TransactionId"].AsText(); });
    return Json::Object();
  });
}

}  // namespace velkor::server
