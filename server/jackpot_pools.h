#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/forward.h"
#include "base/json/json.h"
#include "base/random.h"
#include "base/time/device_clock.h"

#include <chrono>
#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

/// An entry of rules/Jackpots.json. Amounts are in units of the bet multiplier.
struct JackpotRules {
  Decimal base;
  Decimal seed;  // what the pool holds beyond its base after a win
  Decimal growthPerSpin, growthPerSecond;
  int otherWinSeconds = 0;  // the mean time between two wins of other players; 0 for none
  bool isStandalone = false;
};
void Describe(Fields& f, JackpotRules& r);

/// The progressive jackpots, which all players share. They begin anew with each start of the server.
class JackpotPools {
 public:
  JackpotPools(const DeviceClock& clock, const OrderedMap<std::string, JackpotRules>& rules);

  /// The member "ProgressivePools" of a reply to this player: the pools' values at each of these bets. The player wins
  /// no less; and for `grace` no less than was told before, for a spin that crosses with the reply.
  Json Report(std::string_view playerId, std::string_view socialUser, std::span<const Decimal> betMultipliers,
              TimeSpan grace = std::chrono::seconds(2));

  // These refuse the call for an unknown pool.
  /// Times the bet multiplier, it is what the pool holds now.
  Decimal Value(std::string_view poolId);
  /// The same for this player, whose counter may not show yet that somebody else has won.
  Decimal ValueFor(std::string_view poolId, std::string_view playerId);
  void Grow(std::string_view poolId, const Decimal& units);
  void AddSpin(std::string_view poolId);
  /// Lists the player as its newest winner and resets it. Paying is the caller's job.
  void RecordWin(std::string_view poolId, std::string_view playerId, std::string_view socialUser,
                 const Decimal& amount);
  void LetSomebodyWin(std::string_view poolId, bool isAnonymous);

 private:
  struct Told {
    Decimal value, former;
    TimeSpan formerEnds;  // in uptime
  };
  struct Winner {
    std::string playerId, socialUser;  // the first is empty for a simulated one, the second for a guest
    Decimal amount;
    DateTime time;
  };
  struct Pool {
    JackpotRules rules;
    Decimal increment, amountWon;
    int winCount = 0;
    OrderedMap<std::string, Told> told;  // by player
    std::deque<Winner> winners;          // the newest first
    TimeSpan updated, nextOtherWin;      // in uptime
  };

  /// With the growth and the wins of the time that has passed.
  Pool& Get(std::string_view poolId);
  void AddWinner(Pool& pool, Winner winner);
  void AddOtherWinner(Pool& pool, bool isAnonymous, DateTime time);

  const DeviceClock& clock_;
  Random random_{1};  // its own, so that the games' outcomes don't depend on the time
  OrderedMap<std::string, Pool> pools_;
};

}  // namespace velkor::server
