#include "network/open_orders.h"

#include "base/containers/collections.h"
#include "base/reflect/fields.h"
#include "base/text/hash.h"
#include "framework/prefs/player_prefs.h"
#include "network/transport/random_id.h"

namespace velkor::network {

namespace {

constexpr std::string_view kPrefsKey = "OpenOrders";
/// Later, the player means a new order, such as the next hour's gift.
constexpr std::chrono::minutes kLongest{30};

}  // namespace

static void Describe(Fields& f, OpenOrders::Order& o) { f("What", o.what)("RequestId", o.requestId)("Time", o.time); }

OpenOrders::OpenOrders(PlayerPrefs& prefs) : prefs_(prefs) {
  try {
    orders_ = Read<std::vector<Order>>(Json::Parse(prefs.GetString(kPrefsKey, "[]")));
  } catch (const JsonError&) {  // then they are new ones
  }
}

OpenOrders::Order OpenOrders::Begin(std::string_view what, DateTime now) {
  std::erase_if(orders_, [now](const Order& order) { return order.isLost && now - order.time > kLongest; });
  const Order asked{Fnv1a(what), MakeRandomId(), now, false};
  Order* open = FindBy(orders_, asked.what, &Order::what);
  if (open && !open->isLost) return asked;  // given twice at once
  if (!open) open = &orders_.emplace_back(asked);
  const Order order = *open;
  open->isLost = false;
  open->time = now;
  Store();
  return order;
}

void OpenOrders::Lose(std::string_view requestId, DateTime now) {
  Order* order = FindBy(orders_, requestId, &Order::requestId);
  if (!order) return;
  order->isLost = true;
  order->time = now;
  Store();
  prefs_.Save();
}

void OpenOrders::End(std::string_view requestId) {
  if (std::erase_if(orders_, [&](const Order& order) { return order.requestId == requestId; }) > 0) Store();
}

void OpenOrders::Store() const {
  prefs_.SetString(kPrefsKey, Write(orders_).ToText());
  prefs_.DelaySave();
}

}  // namespace velkor::network
