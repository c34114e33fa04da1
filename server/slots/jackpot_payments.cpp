/*
 * Links one player's slot machine to the shared jackpot pools and reports both in the reply.
 * SettleRound credits and records a jackpot won by symbols at once. One in a bonus game gets its
 * price from PriceJackpots while its round is unplayed, and Close records it when the game is
 * over. Pool values leave out the bet multiplier, so both ways apply it before recording the win.
 */
#include "server/slots/jackpot_payments.h"

#include "server/bonus/bonus_game.h"
#include "server/slots/mechanisms/bonus_games.h"
#include "server/slots/mechanisms/jackpots.h"
#include "server/slots/slot_machine.h"
#include "server/world.h"

namespace velkor::server {

void JackpotPayments::AddPaidSpin() {
  const auto* jackpots = machine_.Find<Jackpots>();
  if (!jackpots) return;
  for (const auto& [id, pool] : jackpots->Pools()) world_.jackpots.AddSpin(id);
}

void JackpotPayments::SettleRound(Json& reply) {
  const auto* jackpots = machine_.Find<Jackpots>();
  const Round& round = machine_.LastRound();
  if (!jackpots || jackpots->LastSymbols().empty()) return;

  Json entries = Json::Array();
  for (const Jackpots::Symbols& symbols : jackpots->LastSymbols()) {
    Json positions = Json::Array();
    for (const Cell cell : symbols.cells) positions.Append(Json::Object({{"Pos", ToJson(cell)}}));
    Json entry = Json::Object({{"PoolId", symbols.poolId},
                               {"JackpotWon", symbols.isWon},
                               {"IsSubSymbol", true},
                               {"SymbolPositions", positions}});
    if (symbols.isWon) {
      // Read before RecordWin, which resets the pool.
      const Decimal amount = world_.jackpots.ValueFor(symbols.poolId, player_.Id()) * round.betMultiplier;
      player_.Add(Currency::Credits, amount, "ProgressiveJackpot");
      RecordWin(symbols.poolId, amount);
      entry.Set("AmountWon", amount);
    }
    entries.Append(std::move(entry));
  }
  // The reply may have no events yet, so the list is taken over or begun here and set again below.
  Json events = reply["ReelSpinEvents"] ? reply["ReelSpinEvents"] : Json::Array();
  events.Append(Json::Object({{"Type", "ProgressiveWin"}, {"Values", entries}}));
  reply.Set("ReelSpinEvents", events);
}

void PriceJackpots(BonusGame& game, JackpotPools& pools, std::string_view playerId) {
  for (int index = game.stagesPlayed; index < std::ssize(game.stages); ++index) {
    // Only the current stage has played rounds to skip: with stagesPlayed 1 and roundsPlayed 2,
    // stage 1 starts at its third round and stage 2 at its first.
    const int played = index == game.stagesPlayed ? game.roundsPlayed : 0;
    for (BonusGame::Round& round : std::span(game.stages[index].rounds).subspan(played)) {
      for (BonusPrize& prize : round.choices) {
        if (!prize.jackpot.empty()) prize.chips = {pools.ValueFor(prize.jackpot, playerId).ToInteger<int>()};
      }
    }
  }
}

void JackpotPayments::Close(const BonusGame& game) {
  for (const BonusGame::Stage& stage : game.stages) {
    for (const BonusGame::Round& round : std::span(stage.rounds).first(stage.roundsToPlay)) {
      // The game has to be finished, since each round up to roundsToPlay must have a selection by
      // now.
      const BonusPrize& prize = round.choices[*round.selected];
      // Records the win without crediting the player. A jackpot prize that was never priced is
      // passed over.
      if (!prize.jackpot.empty() && !prize.chips.empty())
        RecordWin(prize.jackpot, game.betMultiplier * prize.chips.front());
    }
  }
}

void JackpotPayments::Report(Json& reply) {
  if (!machine_.Find<Jackpots>()) return;
  const auto* games = machine_.Find<BonusGames>();
  // A bonus game can still win what the counter showed before the spin.
  const TimeSpan grace = games && games->open ? std::chrono::days(1) : TimeSpan(0);
  reply.Set("ProgressivePools", world_.jackpots.Report(player_.Id(), world_.accounts.Find(player_.Id())->socialUser,
                                                       world_.levels.BetMultipliersAt(player_.Level()), grace));
}

void JackpotPayments::RecordWin(const std::string& poolId, const Decimal& amount) {
  // The player must have an account, as the result of Find is dereferenced.
  world_.jackpots.RecordWin(poolId, player_.Id(), world_.accounts.Find(player_.Id())->socialUser, amount);
}

}  // namespace velkor::server
