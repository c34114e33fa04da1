#include "base/reflect/fields.h"
#include "server/slots/mechanism.h"

namespace velkor::server {

namespace {

struct Settings {
  std::string symbol;
  int goal = 0, spins = 0;
};
void Describe(Fields& f, Settings& s) { f("Symbol", s.symbol)("Goal", s.goal)("Spins", s.spins); }

/// Paid spins collect a symbol, and a full collection awards free spins. It reports itself full until the next spin.
class Accumulator final : public Mechanism {
 public:
  Accumulator(const SlotRules& rules, const Settings& settings)
      : symbol_(rules.SymbolId(settings.symbol, "Symbol")),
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
    if (count_ >= goal_) count_ = 0;
  }

  void OnWins(Round& round) override {
    gained_ = 0;
    if (round.isFree || round.tumblesAgain) return;
    gained_ = std::min(static_cast<int>(round.grid.Find(symbol_).size()), goal_ - count_);
    count_ += gained_;
    if (count_ == goal_) round.earnedFreeSpins = spins_;
  }

  void OnEnd(Round& round, Random&) override {
    // Clients collect the scatters that win free spins without being told.
    const bool isTold = collectsScatters_ && std::ranges::any_of(round.events, [](const Json& event) {
                          return event["Type"].AsText() == "FreeSpinBonusInstant";
                        });
    if (gained_ > 0 && !isTold) round.AddEvent("Accumulator", gained_);
  }

  void Report(const Round&, Json& reply) const override { reply.Set("FreeSpinAccumulatorSymbols", count_); }
  Json Save() const override { return count_; }
  void Load(const Json& saved) override { count_ = std::clamp(saved.AsInt(0), 0, goal_); }

 private:
  const int symbol_, goal_, spins_;
  const bool collectsScatters_;
  int count_ = 0, gained_ = 0;
};

}  // namespace

std::unique_ptr<Mechanism> MakeAccumulator(const SlotRules& rules, const Json& settings) {
  return std::make_unique<Accumulator>(rules, Read<Settings>(settings));
}

}  // namespace velkor::server
