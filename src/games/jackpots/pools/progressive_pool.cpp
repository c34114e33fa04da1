/*
 * Turns a pool's server record into its value at a bet, and lets a displayed amount run after that
 * value. A new record sets the value and rescales, restarts or keeps the counter; Tick then moves
 * it by a share of the distance and signals when a new record is wanted. UpdatePoolData also
 * processes the winners, whereas the update by bet tier leaves them to a separate call.
 */
#include "games/jackpots/pools/progressive_pool.h"

#include "base/log/log.h"
#include "framework/server_time.h"

namespace velkor::jackpots {

namespace {

constexpr std::chrono::seconds kRequestCooldown(30);

/// Without a tier, the highest.
std::optional<Decimal> BaseOf(const ProgressivePoolStateData& data, std::optional<int> betTier) {
  const auto& byTier = data.resetBaseValueByBetTiers;
  if (byTier.IsEmpty()) return data.jackpot ? data.jackpot : data.resetBaseValue;
  if (!betTier) return std::ranges::max(byTier, {}, [](const auto& entry) { return entry.second; }).second;
  // A tier that the record doesn't list has a base of 0, which counts as found and logs no error.
  const Decimal* base = byTier.Find(std::to_string(*betTier));
  return base ? *base : Decimal();
}

}  // namespace

void ProgressivePool::UpdatePoolData(const ProgressivePoolStateData& data, const Decimal& betMultiplier) {
  lastUpdateTime_ = time_.GetServerTime();
  if (SetValue(data, std::nullopt, betMultiplier)) UpdateAndProcessWinners(data);
}

Decimal ProgressivePool::UpdateAndGetProgressivePoolValueByBetTiers(const ProgressivePoolStateData& data,
                                                                    int currentBetTier, const Decimal& betMultiplier) {
  return SetValue(data, currentBetTier, betMultiplier) ? value_ : Decimal();
}

bool ProgressivePool::SetValue(const ProgressivePoolStateData& data, std::optional<int> betTier,
                               const Decimal& betMultiplier) {
  const std::optional<Decimal> base = BaseOf(data, betTier);
  if (!base) {
    log_.Error("baseJackpot not found");
    return false;
  }
  const Decimal value = GetJackPot(data.poolType, *base, data.incrementPool, betMultiplier);
  // Replaced only once a base is found, so a record without one leaves the bet as it was.
  const Bet before = std::exchange(bet_, Bet(betTier, betMultiplier));
  if (!config_) {
    displayed_ = value.Floor();
  } else {
    // Another bet changes the scale, not how far the counter has come. A lower value at the same bet was won.
    if (bet_ != before && value_ > 0) {
      // Keeps the proportion: 80 shown of 100 becomes 240 when the value at the new bet is 300,
      // unless the high bound is lower. The test for a positive old value also prevents a division
      // by zero.
      displayed_ = std::min((displayed_ * value / value_).Ceiling(), (value * config_->boundHighPercent).Floor());
    } else if (value < value_) {
      // The low bound below lifts this again: with a value of 50 and a factor of 0.5, the counter
      // restarts at 25.
      displayed_ = 0;
    } else if (value_ == 0) {
      displayed_ = value.Floor();  // or the counter would begin below what it showed before a restart
    }
    displayed_ = std::max(displayed_, (value * config_->boundLowPercent).Floor());
  }
  // Stored last, because the branches above compare with the old value.
  value_ = value;
  return true;
}

Decimal ProgressivePool::GetJackPot(ProgreeivePoolType type, const Decimal& base, const Decimal& increment,
                                    const Decimal& betMultiplier) const {
  // A base of 100, an increment of 5 and a multiplier of 2 give 100, 205 and 210 in the order of
  // these cases.
  switch (type) {
    case ProgreeivePoolType::FixedReset:
      return base;
    case ProgreeivePoolType::MultiplyResetOnly:
      return base * betMultiplier + increment;
    case ProgreeivePoolType::MultiplyResetAndIncrement:
      return (base + increment) * betMultiplier;
  }
  log_.Error("Progreeive PoolType not found");
  return 0;
}

void ProgressivePool::UpdateAndProcessWinners(const ProgressivePoolStateData& data) {
  const std::optional<int> before = std::exchange(lifetimeWinCount_, data.lifetimeWinCount);
  recentWinners_.clear();
  for (const auto& winner : data.lastWinners) {
    if (winner) recentWinners_.push_back(winner->ForDisplay());
  }
  // The first record merely sets the count, so earlier wins aren't announced. The newest entry
  // must be present, since empty ones are skipped above and the front would be an older winner.
  if (before && lifetimeWinCount_ > before && !data.lastWinners.empty() && data.lastWinners.front()) {
    someoneWon_.Dispatch(id_, recentWinners_.front(), data.isCurrentPlayerWinning);
  }
}

void ProgressivePool::Tick(const Decimal& deltaTime) {
  if (!config_) return;
  const auto limit = [this](const Decimal& factor) { return (value_ * factor).Floor(); };
  // With 900 shown of 1000, a rate of 0.1 and one second, the next amount is 910. The distance has
  // no sign, so a counter above the value climbs on to the high bound.
  const Decimal next = (displayed_ + deltaTime * (value_ - displayed_).Abs() * config_->counterChangeRate).Floor();
  if (next > limit(config_->triggerRefreshPercent)) RequestUpdateIfDue();
  displayed_ = std::min(std::max(next, limit(config_->boundLowPercent)), limit(config_->boundHighPercent));
}

void ProgressivePool::RequestUpdateIfDue() {
  const DateTime now = time_.GetServerTime();
  // The later of both times counts, so an unanswered request also holds back the next: after one
  // at 40 seconds, another can follow once 70 have passed.
  if (now - std::max(lastUpdateTime_, lastRequestTime_) <= kRequestCooldown) return;
  lastRequestTime_ = now;
  nearUpperBound_.Dispatch(id_);
}

}  // namespace velkor::jackpots
