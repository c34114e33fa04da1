/*
 * Opens a bonus game at the end of a paid spin. OnEnd waits until the tumbles are over, then tries
 * the configured games in turn and stops at the first that triggers, so a spin opens at most one.
 * The drawn game lives in `open`, which Report shows, Save and Load carry along and Force draws
 * again.
 */
#include "server/slots/mechanisms/bonus_games.h"

namespace velkor::server {

BonusGames::BonusGames(const SlotRules& rules, const Json& settings)
    : rules_(rules), games_(Read<OrderedMap<std::string, BonusRules>>(settings)) {
  for (const auto& [id, game] : games_) {
    try {
      game.Validate();
      // Only the check matters here: a JsonError for the symbol gets the game's id added below.
      if (!game.symbol.empty()) rules.SymbolId(game.symbol, "Symbol");
    } catch (const JsonError& error) {
      throw error.Within(id);
    }
  }
}

void BonusGames::OnEnd(Round& round, Random& random) {
  if (round.tumblesAgain || round.isFree) return;
  for (const auto& [id, game] : games_) {
    if (!Triggers(game, round, random)) continue;
    round.events.push_back(Json::Object({{"Type", game.trigger}, {"Id", id}}));
    return Open(id, round.betMultiplier, random);
  }
}

bool BonusGames::Triggers(const BonusRules& game, const Round& round, Random& random) const {
  if (!game.symbol.empty()) {
    // The bounds are inclusive: a count of [3, 5] takes 3 to 5 symbols, and [3] takes 3 or more.
    // Chance is drawn only after the count fits.
    const auto count = std::ssize(round.grid.Find(rules_.SymbolId(game.symbol, "Symbol")));
    if (count < game.count[0] || (game.count.size() > 1 && count > game.count[1])) return false;
  }
  return Happens(game.chance, random);
}

// The id is taken by value because Force passes `open->id`, which the first assignment replaces.
void BonusGames::Open(std::string id, Decimal betMultiplier, Random& random, std::span<const int> forced) {
  open = BonusGame::Draw(games_.At(id), random, forced);
  open->id = std::move(id);
  open->betMultiplier = betMultiplier;
}

// Needs an open game, whose id and bet it keeps.
void BonusGames::Force(std::span<const int> prizeIds, Random& random) {
  Open(open->id, open->betMultiplier, random, prizeIds);
}

void BonusGames::Report(const Round&, Json& reply) const {
  if (open) reply.Set("BonusGame", open->trigger).Set("BonusId", open->id);
}

std::unique_ptr<Mechanism> MakeBonusGames(const SlotRules& rules, const Json& settings) {
  return std::make_unique<BonusGames>(rules, settings);
}

}  // namespace velkor::server
