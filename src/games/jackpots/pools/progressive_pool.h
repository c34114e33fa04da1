#pragma once

#include "base/async/signal.h"
#include "games/forward.h"
#include "games/jackpots/pools/progressives_meta_config.h"
#include "games/jackpots/pools/progressives_state_data.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::jackpots {

/// One jackpot: its value at the bet in force, and the amount that counters show on their way to that value.
class ProgressivePool {
 public:
  using WonSignal = ReadOnlySignal<std::string /*poolId*/, ProgressiveWinnerData, bool /*isCurrentPlayer*/>;

  ProgressivePool(std::string id, const ServerTime& time, Logger& log) : id_(std::move(id)), time_(time), log_(log) {}

  /// Without settings, counters show the value itself. Listeners stay when the settings change.
  void InitFromConfig(const PoolConfig& config) { config_ = config; }

  /// Outside slots: takes the highest tier's base, and the winners.
  void UpdatePoolData(const ProgressivePoolStateData& data, const Decimal& betMultiplier);
  /// In a slot. Returns the new value; 0, with nothing changed, for a record without a base.
  Decimal UpdateAndGetProgressivePoolValueByBetTiers(const ProgressivePoolStateData& data, int currentBetTier,
                                                     const Decimal& betMultiplier);
  void UpdateAndProcessWinners(const ProgressivePoolStateData& data);
  void Tick(const Decimal& deltaTime);

  const Decimal& GetCurrentCreditsAmount() const { return displayed_; }
  /// The newest first. Anonymous ones have neither names nor a social id.
  const std::vector<ProgressiveWinnerData>& RecentWinners() const { return recentWinners_; }

  /// The counter is about to reach the value: a new state is wanted.
  ReadOnlySignal<std::string>& NearUpperBoundSignal() { return nearUpperBound_; }
  WonSignal& SomeoneWonSignal() { return someoneWon_; }

 private:
  bool SetValue(const ProgressivePoolStateData& data, std::optional<int> betTier, const Decimal& betMultiplier);
  Decimal GetJackPot(ProgreeivePoolType type, const Decimal& base, const Decimal& increment,
                     const Decimal& betMultiplier) const;
  void RequestUpdateIfDue();

  using Bet = std::pair<std::optional<int> /*tier*/, Decimal /*multiplier*/>;
  const std::string id_;
  const ServerTime& time_;
  Logger& log_;
  std::optional<PoolConfig> config_;
  Bet bet_;  // that the value is for
  Decimal value_, displayed_;
  DateTime lastUpdateTime_, lastRequestTime_;
  std::optional<int> lifetimeWinCount_;
  std::vector<ProgressiveWinnerData> recentWinners_;
  Signal<std::string> nearUpperBound_;
  Signal<std::string, ProgressiveWinnerData, bool> someoneWon_;
};

}  // namespace velkor::jackpots
