#include "base/text/letter_case.h"
#include "server/areas.h"
#include "server/slot_machine.h"

namespace velkor::server {

namespace {

constexpr int kSuccess = 1;

SlotRules RulesOf(const World& world, const Call& call) {
  SlotRules rules = world.Rules<SlotRules>("Slots/" + call.arguments[0]);
  if (rules.strips.empty()) throw Refusal(404, fmt::format("There is no slot machine {}.", call.arguments[0]));
  return rules;
}

std::string StateKey(const Call& call) { return "Slots/" + call.arguments[0]; }

Json PaddedReels(const SlotRules& rules, const SlotResult& result) {
  Json reels = Json::Array();
  for (size_t reel = 0; reel < rules.strips.size(); ++reel) {
    Json symbols = Json::Array();
    for (int row = -rules.padding; row < rules.rows + rules.padding; ++row)
      symbols.Append(std::ranges::find(rules.symbols, result.At(reel, row)) - rules.symbols.begin());
    reels.Append(symbols);
  }
  return reels;
}

Json PaddingLengths(const SlotRules& rules) { return Write(std::vector<int>(rules.strips.size(), rules.padding)); }

/// The bet's multiplier, when the body holds one of the machine's bets: [total bet, cost to play, multiplier].
Decimal MultiplierOf(const SlotRules& rules, const Json& bet) {
  const Decimal multiplier = bet[2].AsDecimal();
  if (std::ranges::find(rules.betMultipliers, multiplier) == rules.betMultipliers.end() ||
      bet[0].AsDecimal() != multiplier * rules.costToPlay)
    throw Refusal(400, fmt::format("{} is no bet of this machine.", bet.ToText()));
  return multiplier;
}

/// Pays the player and says for what.
void AddWins(Json& reply, Player& player, const SlotRules& rules, const SlotResult& result, const Decimal& multiplier) {
  Decimal total;
  Json lines = Json::Array(), wins = Json::Array(), masks = Json::Array(), multipliers = Json::Array();
  for (const LineWin& win : result.LineWins()) {
    lines.Append(win.line);
    wins.Append(multiplier * win.pay);
    masks.Append((1 << win.count) - 1);
    multipliers.Append(1);
    total = total + multiplier * win.pay;
  }
  reply.Set("Paylines", lines).Set("PaylineWins", wins).Set("PaylineMasks", masks);
  reply.Set("PaylineMultipliers", multipliers);

  const auto scatters = result.Scatters();
  if (const size_t count = std::min(scatters.size(), rules.scatterPays.size());
      count > 0 && rules.scatterPays[count - 1] > 0) {
    const Decimal chips = multiplier * rules.costToPlay * rules.scatterPays[count - 1];
    Json places = Json::Array();
    for (const auto& [reel, row] : scatters) places.Append(Json::Array({reel, row}));
    reply.Set("ScatterPayWins", Json::Array({Json::Object({{"Chips", chips}, {"Pos", places}})}));
    total = total + chips;
  }
  if (total.Sign() > 0) player.Add(Currency::Credits, total, "SlotsGamePlay");
}

}  // namespace

void AddSlots(Routes& routes, World& world) {
  routes.On("GET Velkor/*/state", [&world](Call& call) {
    const SlotRules rules = RulesOf(world, call);
    const SlotResult last(rules, call.player->Load<std::vector<int>>(StateKey(call)));
    return Json::Object({{"SymbolsAtIndexPosition", Write(rules.symbols)},
                         {"LastSpinPaddingLengths", PaddingLengths(rules)},
                         {"LastSpinPaddedSymbols", PaddedReels(rules, last)},
                         {"CostToPlay", rules.costToPlay},
                         {"ValidBetMultipliers", Write(rules.betMultipliers)},
                         {"ResultCode", kSuccess},
                         {"Common", call.player->Common()}});
  });

  routes.On("POST Velkor/*/spin", [&world](Call& call) {
    const SlotRules rules = RulesOf(world, call);
    const Decimal multiplier = MultiplierOf(rules, call.body["CLP"]);
    const Decimal bet = multiplier * rules.costToPlay;
    Player& player = *call.player;
    player.Spend(Currency::Credits, bet, "SlotsGamePlay");
    const SlotResult result = SlotResult::Draw(rules, world.random);
    player.Store(StateKey(call), result.Stops());

    Json reply = Json::Object({{"Stops", Write(result.Stops())},
                               {"Reels", PaddedReels(rules, result)},
                               {"SymbolsMapping", Write(rules.symbols)},
                               {"PaddingLengths", PaddingLengths(rules)}});
    AddWins(reply, player, rules, result, multiplier);
    const Decimal points = (bet * Decimal::FromUnits(1, 2)).Ceiling();
    player.Add(Currency::Experience, points, "SlotsGamePlay");
    player.Add(Currency::LevelIndexPoint, points, "SlotsGamePlay");
    return reply.Set("ResultCode", kSuccess).Set("Common", player.Common());
  });
}

}  // namespace velkor::server
