#pragma once

#include "base/random.h"
#include "base/time/device_clock.h"
#include "server/jackpot_pools.h"
#include "server/slots/slot_machine.h"

#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

namespace velkor::server {

class BonusGames;
class Jackpots;
struct BonusGame;

/// The limits of a measured figure.
struct TargetRange {
  bool Contains(double value) const { return value >= least && value <= most; }
  double least, most;
};

// What every machine should give in the long run, whoever plays it.
inline constexpr TargetRange kReturn{0.92, 0.97};       // of what is bet
inline constexpr TargetRange kHitRate{0.28, 0.39};      // paid spins that win anything
inline constexpr TargetRange kSpinsPerFeature{25, 36};  // paid spins to one that wins free spins or a bonus game

/// What paid spins have won, in bets, each with the tumbles, free spins, bonus games and jackpots that it led to.
struct WinSample {
  void Add(double win) {
    ++spins;
    won += win;
    wonSquared += win * win;
  }
  void Add(const WinSample& other) {
    spins += other.spins;
    won += other.won;
    wonSquared += other.wonSquared;
  }
  double Return() const { return won / static_cast<double>(spins); }
  double StandardError() const {
    const auto count = static_cast<double>(spins);
    return std::sqrt((wonSquared / count - Return() * Return()) / count);
  }

  int64_t spins = 0;
  double won = 0, wonSquared = 0;
};

/// Two players get the same spins. The beginner bets too little for some jackpots, and takes the first prize where the
/// prize is the player's doing, which is the lowest in a game of skill. The expert takes the highest.
struct Balance {
  void Add(const Balance& other);
  int64_t Spins() const { return expert.spins; }
  double HitRate() const { return static_cast<double>(hits) / static_cast<double>(Spins()); }
  double SpinsPerFeature() const { return static_cast<double>(Spins()) / static_cast<double>(features); }

  WinSample beginner, expert;
  int64_t hits = 0, features = 0;
  double fromFreeSpins = 0, fromBonusGames = 0, fromJackpots = 0;  // what the expert has won there, in bets
  std::vector<int64_t> tiers;  // paid spins whose own win is above each limit of the meter, but not the next
};

/// Plays a machine, with its jackpots, for as long as it is asked to.
///
///   BalanceMeter meter(rules, jackpots, 1);
///   while (meter.Measured().expert.StandardError() > 0.01) meter.PlaySpin();
class BalanceMeter {
 public:
  /// `tiers` are the limits of the client's win tiers, in bets, rising.
  BalanceMeter(const SlotRules& rules, const OrderedMap<std::string, JackpotRules>& jackpots, uint32_t seed,
               std::vector<double> tiers = {});

  /// A paid one, with all that it leads to. Throws a `ConfigException` when its free spins never end.
  void PlaySpin();
  const Balance& Measured() const { return balance_; }

 private:
  void FeedPools();
  /// Plays the tumbles, and what else the spin has won. Answers its own win.
  Pay FinishSpin();
  void WinJackpots();
  void PlayBonusGame(BonusGame game);
  double InBets(Pay pay) const { return static_cast<double>(pay) / rules_.costToPlay; }

  const SlotRules& rules_;
  const std::vector<double> tiers_;
  Random random_;
  ManualClock clock_;
  JackpotPools pools_;
  SlotMachine machine_;
  BonusGames* const bonus_;
  const Jackpots* const jackpots_;
  Balance balance_;
  Pay beginner_ = 0, expert_ = 0;  // of the present paid spin
};

}  // namespace velkor::server
