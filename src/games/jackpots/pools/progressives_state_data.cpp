/*
 * Maps the jackpot records to the field names of the server's JSON and turns a reply's pools into
 * a state, or into nothing when they cannot be read.
 */
#include "games/jackpots/pools/progressives_state_data.h"

#include "base/log/static_logger.h"
#include "base/reflect/fields.h"

namespace velkor::jackpots {

ProgressiveWinnerData ProgressiveWinnerData::ForDisplay() const {
  // The values are set by position, so they must follow the order of the struct's members.
  return isAnonymous ? ProgressiveWinnerData{true, {}, {}, {}, winAmount, createdDate} : *this;
}

void Describe(Fields& f, ProgressiveWinnerData& w) {
  f("IsAnonymous", w.isAnonymous)("FirstName", w.firstName)("LastName", w.lastName)("FacebookId", w.facebookId);
  f("WinAmount", w.winAmount)("CreatedDate", w.createdDate);
}

void Describe(Fields& f, ProgressivePoolStateData& p) {
  f("Jackpot", p.jackpot)("ResetBaseValue", p.resetBaseValue)("ResetBaseValueByBetTiers", p.resetBaseValueByBetTiers);
  f("IncrementPool", p.incrementPool)("PoolType", p.poolType)("IsStandalonePool", p.isStandalonePool);
  f("LifetimeWinAmount", p.lifetimeWinAmount)("LifetimeWinCount", p.lifetimeWinCount)("LastWinners", p.lastWinners);
  f("IsCurrentPlayerWinning", p.isCurrentPlayerWinning);
}

std::optional<ProgressivesStateData> ReadProgressivesState(const Json& pools) {
  try {
    return Read<std::optional<ProgressivesStateData>>(pools);
  } catch (const JsonError& error) {
    QvLog::LogError(fmt::format("Cannot read the jackpot pools: {}", error.what()));
    return std::nullopt;
  }
}

}  // namespace velkor::jackpots
