#pragma once

#include "base/reflect/fields.h"
#include "server/slots/mechanism.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::server {

/// The pools that a machine feeds, and the symbols by which they are won on its reels.
class Jackpots final : public Mechanism {
 public:
  /// A pool without reels is won elsewhere, such as in a bonus game.
  struct PoolRules {
    std::vector<int> reels;       // a symbol on each of them wins
    std::vector<double> chances;  // of a symbol, for each of these reels
    Decimal leastBetMultiplier;
  };
  /// The symbols of one pool in the latest round.
  struct Symbols {
    std::string poolId;
    std::vector<Cell> cells;
    bool isWon = false;
  };

  /// Symbols that a forced outcome asks for.
  struct Forced {
    std::string pool;
    int symbols = 0;
  };

  Jackpots(const SlotRules& rules, const Json& settings);

  void OnEnd(Round& round, Random& random) override;
  /// It remembers nothing, but a forced outcome can give it {"Pool": id, "Symbols": how many}. Throws a `JsonError` for
  /// a pool that this machine hasn't.
  void Load(const Json& saved) override;

  const OrderedMap<std::string, PoolRules>& Pools() const { return pools_; }
  const std::vector<Symbols>& LastSymbols() const { return symbols_; }

 private:
  Symbols Draw(const std::string& poolId, const Round& round, Random& random) const;

  const int rows_;
  const OrderedMap<std::string, PoolRules> pools_;
  std::optional<Forced> forced_;
  std::vector<Symbols> symbols_;
};
void Describe(Fields& f, Jackpots::PoolRules& r);
void Describe(Fields& f, Jackpots::Forced& s);

}  // namespace velkor::server
