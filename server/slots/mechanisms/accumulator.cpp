#include "base/reflect/fields.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct Settings {
  std::string symbol;
  int goal = 0, spins = 0;
};
void Describe(Fields& f, Settings& s) { f("Symbol", s.symbol)("Goal", s.goal)("Spins", s.spins); }

/// Paid spins collect a symbol, and a full collection awards free spins at the average bet of its symbols. It reports
/// itself full until the next spin.
class Accumulator final : public Mechanism {
 public:
  Accumulator(const SlotRules& rules, const Settings& settings)
      : rules_(rules),
        symbol_(rules.SymbolId(settings.symbol, "Symbol")),
        goal_(settings.goal),
        spins_(settings.spins),
        collectsScatters_(symbol_ == rules.scatter) {
    if (goal_ < 1 || spins_ < 1) throw JsonError("Goal and Spins must be positive");
    bool followsFreeSpins = false, isReached = false;
    for (const auto& [name, other] : rules.mechanisms) {
      isReached |= name == "Accumulator";
      followsFreeSpins |= name == "FreeSpins" && !isReached;
    }
    if (!followsFreeSpins) throw JsonError("FreeSpins must come before it");
  }

  void OnStart(Round&) override {
    if (std::ssize(bets_) >= goal_) bets_.clear();
  }

  void OnWins(Round& round) override {
    gained_ = 0;
    if (round.isFree || round.tumblesAgain) return;
    gained_ = std::min(static_cast<int>(round.grid.Find(symbol_).size()), goal_ - static_cast<int>(bets_.size()));
    bets_.insert(bets_.end(), gained_, round.betMultiplier);
    if (std::ssize(bets_) < goal_) return;
    round.earnedFreeSpins = spins_;
    round.earnedFreeSpinsBet = AverageBet(round.betMultiplier);
  }

  void OnEnd(Round& round, Random&) override {
    // Clients collect the scatters that win free spins without being told.
    const bool isTold = collectsScatters_ && std::ranges::any_of(round.events, [](const Json& event) {
                          return event["Type"].AsText() == "FreeSpinBonusInstant";
                        });
    if (gained_ > 0 && !isTold) round.AddEvent("Accumulator", gained_);
  }

  void Report(const Round&, Json& reply) const override { reply.Set("FreeSpinAccumulatorSymbols", bets_.size()); }
  Json Save() const override { return Write(bets_); }
  /// Forced outcomes and older accounts have only the number of symbols.
  void Load(const Json& saved) override {
    saved.IsArray() ? ReadInto(saved, bets_) : bets_.assign(std::clamp(saved.AsInt(0), 0, goal_), 0);
    if (std::ssize(bets_) > goal_) bets_.resize(goal_);
  }

 private:
  /// The closest one that the machine has. Symbols of an unknown bet count as collected at the last one.
  Decimal AverageBet(const Decimal& last) const {
    Decimal sum;
    for (const Decimal& bet : bets_) sum += bet > 0 ? bet : last;
    const auto distance = [average = sum / goal_](const Decimal& bet) { return (bet - average).Abs(); };
    return rules_.betMultipliers.empty() ? last : *std::ranges::min_element(rules_.betMultipliers, {}, distance);
  }

  const SlotRules& rules_;
  const int symbol_, goal_, spins_;
  const bool collectsScatters_;
  std::vector<Decimal> bets_;  // the multipliers at which the symbols were collected
  int gained_ = 0;
};

}  // namespace

std::unique_ptr<Mechanism> MakeAccumulator(const SlotRules& rules, const Json& settings) {
  return std::make_unique<Accumulator>(rules, Read<Settings>(settings));
}

}  // namespace velkor::server
