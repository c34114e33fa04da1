/*
 * Holds the jackpot pools in memory, grows them with spins and with uptime, and lets simulated
 * players win them. The methods reach a pool through `Get`, which first books the time that has
 * passed, so even asking for a value can reset a pool. Real and simulated wins both end in
 * `AddWinner`, which returns the pool to its seed and draws the time of the next simulated win.
 * `Report` remembers what it tells each player, and `ValueFor` keeps to that.
 */
#include "server/jackpot_pools.h"

#include "base/reflect/field_rules.h"
#include "server/call.h"
#include "server/players/people.h"

namespace velkor::server {

namespace {

constexpr size_t kListedWinners = 5;
constexpr int kOthersBetMultipliers[] = {25, 50, 100, 250};

}  // namespace

void Describe(Fields& f, JackpotRules& r) {
  f("Base", r.base, Positive)("Seed", r.seed, NotNegative)("GrowthPerSpin", r.growthPerSpin, NotNegative);
  f("GrowthPerSecond", r.growthPerSecond, NotNegative)("OtherWinSeconds", r.otherWinSeconds, NotNegative)(
      "IsStandalone", r.isStandalone);
}

JackpotPools::JackpotPools(const DeviceClock& clock, const OrderedMap<std::string, JackpotRules>& rules)
    : clock_(clock) {
  const DateTime now = clock.UtcNow();
  for (const auto& [id, entry] : rules) {
    Pool& pool = pools_[id];
    pool.rules = entry;
    pool.updated = clock.Uptime();
    // Past wins from the oldest to the newest: 130 to 180 minutes ago, then 70 to 120, then 10 to
    // 60. `Report` relies on them, as it reads the front of the winners without a check.
    for (int hoursAgo = 3; hoursAgo > 0; --hoursAgo) {
      pool.increment = (entry.base * random_.Between(0, 400) / 1000).Floor();
      AddOtherWinner(pool, hoursAgo == 2, now - std::chrono::minutes(60 * hoursAgo - random_.Between(0, 50)));
    }
    // Has to follow the wins, since each of them sets the increment back to the seed.
    pool.increment = entry.seed + (entry.base * random_.Between(50, 150) / 1000).Floor();
  }
}

JackpotPools::Pool& JackpotPools::Get(std::string_view poolId) {
  Pool* pool = pools_.Find(poolId);
  if (!pool) throw Refusal(404, fmt::format("There is no jackpot pool {}.", poolId));
  const TimeSpan now = clock_.Uptime();
  // Bounded, so that a long pause of the server doesn't inflate the pool.
  const auto passed = std::chrono::floor<std::chrono::seconds>(now - pool->updated);
  // After five hours without a call the pool grows by one hour's worth, yet `updated` moves by all
  // five, so the rest isn't made up later.
  pool->increment += pool->rules.growthPerSecond * std::clamp<int64_t>(passed.count(), 0, 3600);
  pool->updated += passed;
  // At most one win for each call, however much time has passed.
  if (pool->rules.otherWinSeconds > 0 && now >= pool->nextOtherWin)
    AddOtherWinner(*pool, random_.Between(0, 3) == 0, clock_.UtcNow());
  return *pool;
}

Json JackpotPools::Report(std::string_view playerId, std::string_view socialUser,
                          std::span<const Decimal> betMultipliers, TimeSpan grace) {
  const Person* self = FindPerson(socialUser);
  Json report = Json::Object();
  for (auto& [id, pool] : pools_) {
    const Decimal value = Value(id);
    // Has to be read before the next line replaces what the player was told. Told 1200 before
    // somebody else's win brought the pool to 1000, the player still gets 1200 during `grace` and
    // 1000 after it.
    const Decimal former = ValueFor(id, playerId);
    pool.told[playerId] = {value, former, clock_.Uptime() + grace};
    Json winners = Json::Array(), values = Json::Object();
    for (const Winner& winner : pool.winners) {
      const Person* person = FindPerson(winner.socialUser);
      // The player hasn't won what a simulated player of the same name has.
      if (person == self && winner.playerId != playerId) person = nullptr;
      Json record =
          Json::Object({{"IsAnonymous", !person}, {"WinAmount", winner.amount}, {"CreatedDate", winner.time.ToIso()}});
      if (person) {
        record.Set("FirstName", person->firstName).Set("LastName", person->lastName);
        record.Set("FacebookId", winner.socialUser);
      }
      winners.Append(record);
    }
    // The keys are positions in `betMultipliers`, from "0" on, so the caller's order decides which
    // bet a value belongs to.
    for (int tier = 0; const Decimal& multiplier : betMultipliers)
      values.Set(std::to_string(tier++), value * multiplier);
    report.Set(id, Json::Object({{"ResetBaseValueByBetTiers", values},
                                 {"PoolType", "FixedReset"},
                                 {"IsStandalonePool", pool.rules.isStandalone},
                                 {"LifetimeWinAmount", pool.amountWon},
                                 {"LifetimeWinCount", pool.winCount},
                                 {"LastWinners", winners},
                                 {"IsCurrentPlayerWinning", pool.winners.front().playerId == playerId}}));
  }
  return report;
}

Decimal JackpotPools::Value(std::string_view poolId) {
  const Pool& pool = Get(poolId);
  // Shows whole units only; the fraction stays in the increment and goes on growing.
  return pool.rules.base + pool.increment.Floor();
}

Decimal JackpotPools::ValueFor(std::string_view poolId, std::string_view playerId) {
  const Told* told = Get(poolId).told.Find(playerId);
  if (!told) return Value(poolId);
  // The current value wins when it is higher, so a pool that has grown since the report pays the
  // growth too.
  return std::max(Value(poolId), clock_.Uptime() < told->formerEnds ? told->former : told->value);
}

void JackpotPools::Grow(std::string_view poolId, const Decimal& units) { Get(poolId).increment += units; }

void JackpotPools::AddSpin(std::string_view poolId) { Grow(poolId, Get(poolId).rules.growthPerSpin); }

void JackpotPools::RecordWin(std::string_view poolId, std::string_view playerId, std::string_view socialUser,
                             const Decimal& amount) {
  AddWinner(Get(poolId), {std::string(playerId), std::string(socialUser), amount, clock_.UtcNow()});
}

void JackpotPools::LetSomebodyWin(std::string_view poolId, bool isAnonymous) {
  AddOtherWinner(Get(poolId), isAnonymous, clock_.UtcNow());
}

void JackpotPools::AddOtherWinner(Pool& pool, bool isAnonymous, DateTime time) {
  std::span<const Person> people = People();
  std::span<const int> multipliers = kOthersBetMultipliers;
  // The amount is worked out from the increment before `AddWinner` resets it.
  AddWinner(pool, {"", isAnonymous ? "" : std::to_string(random_.Pick(people).coreUserId),
                   (pool.rules.base + pool.increment.Floor()) * random_.Pick(multipliers), time});
}

void JackpotPools::AddWinner(Pool& pool, Winner winner) {
  pool.amountWon += winner.amount;
  pool.winners.push_front(std::move(winner));
  if (pool.winners.size() > kListedWinners) pool.winners.pop_back();
  ++pool.winCount;
  pool.increment = pool.rules.seed;
  const int mean = pool.rules.otherWinSeconds;
  // Between half and one and a half times the mean: 300 to 900 seconds for a mean of 600. A real
  // win postpones the next simulated one as well.
  pool.nextOtherWin = clock_.Uptime() + std::chrono::seconds(random_.Between(mean / 2, mean * 3 / 2));
}

}  // namespace velkor::server
