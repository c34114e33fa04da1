/*
 * Keeps the last total bet as text in the player prefs under a key with the account id, and skips
 * the save when the amount is unchanged.
 */
#include "games/slots/model/bets/last_bet.h"

#include "framework/prefs/player_prefs.h"
#include "player/player_progress_manager.h"

namespace velkor::slots {

std::optional<Decimal> LastBet::Get() const { return Decimal::Parse(prefs_.GetString(Key())); }

void LastBet::Set(const Decimal& totalBet) {
  if (Get() == totalBet) return;
  prefs_.SetString(Key(), totalBet.ToText());
  prefs_.Save();
}

std::string LastBet::Key() const { return "last_bet_" + player_.AccountId(); }

}  // namespace velkor::slots
