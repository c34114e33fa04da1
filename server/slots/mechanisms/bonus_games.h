#pragma once

#include "server/bonus/bonus_game.h"
#include "server/slots/mechanism.h"

#include <optional>
#include <span>
#include <string>

namespace velkor::server {

/// Paid spins win bonus games. The machine can't be spun until the game has been played and closed.
class BonusGames final : public Mechanism {
 public:
  BonusGames(const SlotRules& rules, const Json& settings);

  void OnEnd(Round& round, Random& random) override;
  void Report(const Round& last, Json& reply) const override;
  Json Save() const override { return open ? Write(*open) : Json(); }
  void Load(const Json& saved) override { open = saved ? std::optional(Read<BonusGame>(saved)) : std::nullopt; }

  /// Draws the open game anew, with these prizes first.
  void Force(std::span<const int> prizeIds, Random& random);

  std::optional<BonusGame> open;

 private:
  bool Triggers(const BonusRules& game, const Round& round, Random& random) const;
  void Open(std::string id, Decimal betMultiplier, Random& random, std::span<const int> forced = {});

  const SlotRules& rules_;
  const OrderedMap<std::string, BonusRules> games_;
};

}  // namespace velkor::server
