#pragma once

#include "base/async/task.h"
#include "base/time/date_time.h"
#include "network/forward.h"
#include "network/transport/transaction.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::network {

/// What the latest reply says about an order:
///
/// | Reply | State |
/// |---|---|
/// | the expected record, also one that the game can't use | `Done` |
/// | a JSON object with a status from 400 to 499, if no attempt before it was lost | `Refused` |
/// | none, a web page, a demand for another session or another attempt | `Unknown` |
///
/// After a lost attempt, a proxy may have written the refusal.
OrderState StateAfter(const Transaction& transaction);

/// The orders whose result the player sees at once, such as a roll, until the server has answered. Whoever asks for the
/// same again after a lost reply, also after a restart, sends the same request and gets its first reply.
class OpenOrders {
 public:
  struct Order {
    uint32_t what = 0;  // a hash of the path and the body, which may hold secrets
    std::string path;   // with its account: "1001 Velkor/LanternMoor/spin"
    std::string requestId;
    DateTime time;       // of the first request, by the server's clock
    bool isLost = true;  // otherwise it is in flight
  };

  explicit OpenOrders(PlayerPrefs& prefs);

  /// The lost order, or else a new one. It is on the disk before its request leaves: a program that is killed before
  /// the reply would pay again.
  Task<Order> CoBegin(std::string account, Request request, DateTime now);
  void End(const std::string& requestId, OrderState state);
  /// For a call that continues a game, such as a free spin: the game has gone on from its lost orders, too.
  void GoOn(std::string_view account, const Request& request);

 private:
  void Store() const;

  PlayerPrefs& prefs_;
  std::vector<Order> orders_;
};

}  // namespace velkor::network
