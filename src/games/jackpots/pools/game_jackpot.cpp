/*
 * Ties the records of a single game's jackpot to the server's field names, with one Describe
 * overload per type. JackpotState names its balance and payouts as whole fields, whose contents
 * are described by the overloads of their own types.
 */
#include "games/jackpots/pools/game_jackpot.h"

#include "base/reflect/fields.h"

namespace velkor::jackpots {

void Describe(Fields& f, GameJackpotWinEvent& e) {
  f("FacebookAppScopedId", e.facebookAppScopedId)("AmountWon", e.amountWon);
}

void Describe(Fields& f, GameJackpot& j) {
  f("GameId", j.gameId)("Balance", j.balance)("Disabled", j.disabled)("MinLineBet", j.minLineBet)("WinEvents",
                                                                                                  j.winEvents);
}

void Describe(Fields& f, JackpotBalance& b) { f("Actual", b.actual); }

void Describe(Fields& f, JackpotPayout& p) { f("Amount", p.amount)("IsJackpot", p.isJackpot); }

void Describe(Fields& f, JackpotState& s) {
  f("Balance", s.balance)("Disabled", s.disabled)("Payouts", s.payouts)("TotalPayout", s.totalPayout);
}

}  // namespace velkor::jackpots
