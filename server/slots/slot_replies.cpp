/*
 * Writes a machine's last round as the JSON for clients. `RoundReply` describes a round that was
 * just played, and `StateReply` the machine as a client finds it on opening. Both only read the
 * machine, and both end with `Report`, where mechanisms add their own members. Pays are kept
 * without the bet, so amounts are multiplied by the bet multiplier here.
 */
#include "server/slots/slot_replies.h"

#include "base/reflect/fields.h"
#include "server/slots/slot_machine.h"

namespace velkor::server {

namespace {

Json PaddingLengths(const SlotRules& rules) { return Write(std::vector<int>(rules.strips.size(), rules.padding)); }

void AddLineWins(Json& reply, const Round& round, const std::vector<Win>& wins) {
  Json lines = Json::Array(), amounts = Json::Array(), masks = Json::Array(), multipliers = Json::Array();
  for (const Win& win : wins) {
    int mask = 0;
    // Sets one bit for each reel that the win touches: a win on reels 0, 1 and 2 gives 1 + 2 + 4 =
    // 7.
    for (Cell cell : win.cells) mask |= 1 << cell.reel;
    lines.Append(win.line);
    // `win.pay` already includes the round's win multiplier, so only the bet is missing. The
    // multipliers are listed separately below.
    amounts.Append(round.betMultiplier * win.pay);
    masks.Append(mask);
    multipliers.Append(round.winMultiplier * win.multiplier);
  }
  reply.Set("Paylines", lines).Set("PaylineWins", amounts).Set("PaylineMasks", masks);
  reply.Set("PaylineMultipliers", multipliers);
}

void AddWins(Json& reply, PayModel payModel, const Round& round) {
  if (payModel == PayModel::Lines) {
    AddLineWins(reply, round, round.wins);
  } else {
    // Called without wins, so that the four payline members are present as empty lists in the
    // other pay models too.
    AddLineWins(reply, round, {});
    reply.Set(payModel == PayModel::Ways ? "WaysWins" : "AdjacentWins", ToWaysWins(round.wins, round.betMultiplier));
  }
  // Missing while tumbles go on, as `Finish` looks for scatters only in the last round.
  if (const auto& win = round.scatterWin) {
    reply.Set("ScatterPayWins",
              Json::Array({Json::Object({{"Chips", round.betMultiplier * win->pay}, {"Pos", ToJson(win->cells)}})}));
  }
}

}  // namespace

Json RoundReply(const SlotMachine& machine) {
  const SlotRules& rules = machine.Rules();
  const Round& round = machine.LastRound();
  Json reply = Json::Object({{"Reels", round.grid.ToJson()},
                             {"SymbolsMapping", Write(rules.symbols)},
                             {"PaddingLengths", PaddingLengths(rules)},
                             {round.isTumble ? "ReelTumbleEvents" : "ReelSpinEvents", Write(round.events)}});
  if (!round.isTumble) reply.Set("Stops", Write(round.stops));
  AddWins(reply, rules.payModel, round);
  // Extras follow the standard members and reports follow the extras, so a later member replaces
  // an earlier one with the same key.
  for (const auto& [key, value] : round.extras.Members()) reply.Set(key, value);
  machine.Report(reply);
  return reply;
}

Json StateReply(const SlotMachine& machine) {
  const SlotRules& rules = machine.Rules();
  Json reply = Json::Object({{"SymbolsAtIndexPosition", Write(rules.symbols)},
                             {"CostToPlay", rules.costToPlay},
                             {"ValidBetMultipliers", Write(rules.betMultipliers)}});
  // The grid is empty before the first spin, and also when `Load` dropped a saved one that didn't
  // fit the rules.
  if (const Grid& grid = machine.LastRound().grid; !grid.IsEmpty())
    reply.Set("LastSpinPaddedSymbols", grid.ToJson()).Set("LastSpinPaddingLengths", PaddingLengths(rules));
  machine.Report(reply);
  return reply;
}

}  // namespace velkor::server
