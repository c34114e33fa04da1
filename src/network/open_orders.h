#pragma once

#include "base/time/date_time.h"
#include "network/forward.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::network {

/// What the player has asked the server for, until it has answered: it may be done and paid. Whoever asks for the same
/// again, also after a restart, sends the same request and gets its first reply.
class OpenOrders {
 public:
  struct Order {
    uint32_t what = 0;  // a hash: the text may hold secrets
    std::string requestId;
    DateTime time;       // by the server's clock
    bool isLost = true;  // otherwise it is in flight
  };

  explicit OpenOrders(PlayerPrefs& prefs);

  /// The lost order, or else a new one.
  Order Begin(std::string_view what, DateTime now);
  /// The reply hasn't come, or may not be the server's last word.
  void Lose(std::string_view requestId, DateTime now);
  void End(std::string_view requestId);

 private:
  void Store() const;

  PlayerPrefs& prefs_;
  std::vector<Order> orders_;
};

}  // namespace velkor::network
