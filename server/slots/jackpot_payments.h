#pragma once

#include "base/json/json.h"

#include <string>
#include <string_view>

namespace velkor::server {

class JackpotPools;
class Player;
class SlotMachine;
struct BonusGame;
struct World;

/// Sets the jackpots of the rounds that haven't been played to what this player would win now.
void PriceJackpots(BonusGame& game, JackpotPools& pools, std::string_view playerId);

/// Connects one request to a slot machine with the shared jackpot pools.
class JackpotPayments {
 public:
  JackpotPayments(World& world, Player& player, SlotMachine& machine)
      : world_(world), player_(player), machine_(machine) {}

  /// Feeds the machine's pools.
  void AddPaidSpin();
  /// After a round: pays the pools that are won, and adds the event of their symbols to its reply.
  void SettleRound(Json& reply);
  /// Resets the pools that a finished game has won. Not earlier, or the counter would give the result away.
  void Close(const BonusGame& game);
  /// Adds the pools, if the machine has any.
  void Report(Json& reply);

 private:
  void RecordWin(const std::string& poolId, const Decimal& amount);

  World& world_;
  Player& player_;
  SlotMachine& machine_;
};

}  // namespace velkor::server
