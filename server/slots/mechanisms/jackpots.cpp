/*
 * Draws jackpot symbols for each pool after a paid spin, without changing the grid. OnEnd goes
 * through the pools and stores each result in `symbols_`, where Draw looks for cells that earlier
 * pools have taken, so a result must be stored before the next is drawn. A forced outcome given to
 * Load replaces the chances until the next Load.
 */
#include "server/slots/mechanisms/jackpots.h"

#include "base/containers/collections.h"
#include "base/random.h"
#include "base/reflect/field_rules.h"
#include "base/text/nearest_name.h"

#include <set>

namespace velkor::server {

void Describe(Fields& f, Jackpots::PoolRules& r) {
  f("Reels", r.reels)("Chances", r.chances, Share & Positive);
  f("LeastBetMultiplier", r.leastBetMultiplier, NotNegative);
}

void Describe(Fields& f, Jackpots::Forced& s) { f("Pool", s.pool)("Symbols", s.symbols, NotNegative); }

Jackpots::Jackpots(const SlotRules& rules, const Json& settings)
    : rows_(rules.rows), pools_(Read<OrderedMap<std::string, PoolRules>>(settings)) {
  for (const auto& [id, pool] : pools_) {
    const auto isReel = [&](int reel) { return reel >= 0 && reel < rules.ReelCount(); };
    const bool hasReelTwice = std::set(pool.reels.begin(), pool.reels.end()).size() < pool.reels.size();
    // Draw relies on these rules. A pool puts at most one symbol on a reel, so with 3 rows and 3
    // pools the third finds at most 2 cells taken, and its search for a free row ends. Draw
    // doesn't compare a pool's own cells, which is why its reels must differ.
    if (pool.chances.size() != pool.reels.size() || !std::ranges::all_of(pool.reels, isReel) || hasReelTwice ||
        std::cmp_greater(pools_.Size(), rows_)) {
      throw JsonError("needs different reels of this machine, a chance for each, and a free row", id);
    }
  }
}

void Jackpots::Load(const Json& saved) {
  symbols_.clear();
  forced_.reset();
  if (!saved) return;
  forced_ = Read<Forced>(saved);
  if (!pools_.Contains(forced_->pool))
    throw JsonError(fmt::format("the machine has no pool \"{}\"{}", forced_->pool, SuggestKey(forced_->pool, pools_)),
                    "Pool");
}

void Jackpots::OnEnd(Round& round, Random& random) {
  // Cleared before the return, so that a tumble or free spin doesn't keep the symbols of an
  // earlier round.
  symbols_.clear();
  if (round.isTumble || round.isFree) return;
  for (const auto& [id, pool] : pools_) {
    if (Symbols symbols = Draw(id, round, random); !symbols.cells.empty()) symbols_.push_back(std::move(symbols));
  }
}

Jackpots::Symbols Jackpots::Draw(const std::string& poolId, const Round& round, Random& random) const {
  const PoolRules& pool = pools_.At(poolId);
  Symbols drawn{poolId, {}};
  // A forced outcome shuts out the other pools and ignores the least bet.
  const bool isPossible = forced_ ? forced_->pool == poolId : round.betMultiplier >= pool.leastBetMultiplier;
  for (int index = 0; isPossible && index < std::ssize(pool.reels); ++index) {
    // Forced symbols fill the reels in the order listed: 2 of 3 land on the first two, and the
    // pool isn't won.
    if (forced_ ? index >= forced_->symbols : !Happens(pool.chances[index], random)) continue;
    Cell cell{pool.reels[index], random.Between(0, rows_ - 1)};
    const auto isTaken = [&](const Symbols& other) { return Contains(other.cells, cell); };
    while (std::ranges::any_of(symbols_, isTaken)) cell.row = (cell.row + 1) % rows_;
    drawn.cells.push_back(cell);
  }
  // Also true for a pool without reels, but OnEnd drops a result without cells.
  drawn.isWon = drawn.cells.size() == pool.reels.size();
  return drawn;
}

std::unique_ptr<Mechanism> MakeJackpots(const SlotRules& rules, const Json& settings) {
  return std::make_unique<Jackpots>(rules, settings);
}

}  // namespace velkor::server
