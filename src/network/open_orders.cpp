/*
 * Remembers orders in memory and in the preferences, so that one whose reply was lost can be sent
 * again under its first request ID. `CoBegin` hands out the order to send, `StateAfter` judges the
 * reply, and `End` takes that judgement and either forgets the order or leaves it to be repeated.
 * `GoOn` drops lost orders that a game has moved past.
 */
#include "network/open_orders.h"

#include "base/containers/collections.h"
#include "base/reflect/fields.h"
#include "base/text/hash.h"
#include "framework/prefs/stored_list.h"
#include "network/transport/random_id.h"

#include <array>

namespace velkor::network {

namespace {

constexpr std::string_view kPrefsKey = "OpenOrders";
/// Later, the player means a new order, such as the next hour's gift.
constexpr std::chrono::minutes kLongest{30};
// These statuses leave the order undecided although they lie between 400 and 499, so it is kept
// and can be repeated.
constexpr std::array kNotYet{401, 408, 429};

std::string PathOf(std::string_view account, const Request& request) {
  return fmt::format("{} {}", account, request.uri);
}

}  // namespace

// Success is tested first, so it counts even after a lost attempt. A 403 with a JSON object gives
// `Refused`, but `Unknown` if the state was `Unknown` before; a 429 or 502 gives `Unknown` in
// either case.
OrderState StateAfter(const Transaction& transaction) {
  if (transaction.Success()) return OrderState::Done;
  const int status = transaction.reply.status;
  const bool isRefusal = status >= 400 && status < 500 && !Contains(kNotYet, status) && transaction.json.IsObject();
  return isRefusal && transaction.state != OrderState::Unknown ? OrderState::Refused : OrderState::Unknown;
}

// `isLost` is left out on purpose: an order read back after a restart has the default `true`, as
// no request of the earlier run can still be in flight.
static void Describe(Fields& f, OpenOrders::Order& o) {
  f("What", o.what)("Path", o.path)("RequestId", o.requestId)("Time", o.time);
}

OpenOrders::OpenOrders(PlayerPrefs& prefs) : prefs_(prefs), orders_(ReadStoredList<Order>(prefs, kPrefsKey)) {}

Task<OpenOrders::Order> OpenOrders::CoBegin(std::string account, Request request, DateTime now) {
  // Orders in flight stay whatever their age, because `End` must still find them. A repeat keeps
  // the first time: an order lost at 12:00 can be repeated until 12:30 and is gone at 12:31.
  std::erase_if(orders_, [now](const Order& order) { return order.isLost && now - order.time > kLongest; });
  const std::string path = PathOf(account, request);
  const uint32_t what = Fnv1a(fmt::format("{}\n{}", path, request.postData.value_or("")));
  const Order asked{what, path, MakeRandomId(), now, false};
  Order* open = FindBy(orders_, asked.what, &Order::what);
  // The second of two equal orders in flight gets its own request ID and isn't recorded, so `End`
  // finds nothing to do for it.
  if (open && !open->isLost) co_return asked;  // given twice at once
  if (!open) open = &orders_.emplace_back(asked);
  // Copied before the flag changes, so `isLost` is true in the result for a repeated order and
  // false for a new one. The copy is also needed because other calls may change the list during
  // the save, which would leave `open` dangling.
  const Order order = *open;
  open->isLost = false;
  Store();
  co_await prefs_.CoSave();
  co_return order;
}

void OpenOrders::End(const std::string& requestId, OrderState state) {
  Order* order = FindBy(orders_, requestId, &Order::requestId);
  if (!order) return;
  order->isLost = true;
  // Nothing to store here: the order is in the preferences already, and the flag isn't saved.
  if (state == OrderState::Unknown) return;
  std::erase_if(orders_, [&](const Order& open) { return open.requestId == requestId; });
  Store();
  prefs_.Save();
}

void OpenOrders::GoOn(std::string_view account, const Request& request) {
  // The lost order "1001 Velkor/LanternMoor/spin" is cut to "1001 Velkor/LanternMoor/", which
  // matches any call of account 1001 below that path. Keeping the slash stops it from matching a
  // game named "LanternMoor2".
  const auto isOfGame = [path = PathOf(account, request)](const Order& order) {
    const size_t slash = order.path.rfind('/');
    return order.isLost && slash != order.path.npos && path.starts_with(order.path.substr(0, slash + 1));
  };
  if (std::erase_if(orders_, isOfGame) == 0) return;
  Store();
  prefs_.Save();
}

void OpenOrders::Store() const { StoreList(prefs_, kPrefsKey, orders_); }

}  // namespace velkor::network
