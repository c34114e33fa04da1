/*
 * Runs a dice game whose prices, hands and payouts come from the rules. A roll makes the faces,
 * finds the last tier they fit, takes the price, adds the win and stores the faces, which the
 * state route shows later. The cheat route takes the same path but replaces the random faces by
 * the example of a named tier. Parsing checks these examples, so that the name of a tier leads
 * back to that tier.
 */
#include "base/reflect/field_rules.h"
#include "server/world.h"

#include <algorithm>

namespace velkor::server {

namespace {

constexpr std::string_view kReason = "DiceRoll";
constexpr int kSides = 6;
using Faces = std::vector<int>;
constexpr auto Face = Within<1, kSides>;

/// What a hand pays.
struct PayTier {
  std::string name;         // also that of its cheat
  std::vector<int> groups;  // the sizes of its groups of like faces, largest first
  bool isRun = false;       // all faces follow one another
  Currency currency = Currency::Credits;
  Decimal bets;  // chips, in usual bets of the player's level,
  Decimal win;   // or else an amount
  float pay = 0;
  Faces example;  // what the cheat rolls
};
void Describe(Fields& f, PayTier& t) {
  f("Name", t.name)("Groups", t.groups, Positive)("IsRun", t.isRun)("Currency", t.currency);
  f("Bets", t.bets, NotNegative)("Win", t.win, NotNegative)("Pay", t.pay, NotNegative)("Example", t.example, Face);
}

// A positive `bets` takes precedence over `win`: 5 bets at a usual bet of 200 pay 1000, whatever
// `win` says.
Decimal WinOf(const PayTier& tier, const Player& player) {
  return tier.bets > 0 ? tier.bets * player.UsualBet() : tier.win;
}

/// The dice that make the hand; empty when the roll doesn't fit it.
std::optional<std::vector<int>> FindHand(const Faces& faces, const PayTier& tier) {
  std::vector<std::vector<int>> diceByFace(kSides);
  for (int die = 0; die < std::ssize(faces); ++die) diceByFace.at(faces[die] - 1).push_back(die);
  std::ranges::sort(diceByFace, std::greater(), &std::vector<int>::size);
  const auto [lowest, highest] = std::ranges::minmax(faces);
  // 2 3 4 5 6 passes, as 6 - 2 + 1 is 5. So does 2 2 3 6 6: a run tier also needs five groups of
  // one to demand different faces.
  if (tier.isRun && highest - lowest + 1 != std::ssize(faces)) return std::nullopt;
  std::vector<int> dice;
  for (size_t i = 0; i < tier.groups.size(); ++i) {
    if (std::ssize(diceByFace.at(i)) < tier.groups[i]) return std::nullopt;
    // Takes all dice of the face, even when there are more than the group asks for.
    dice.insert(dice.end(), diceByFace[i].begin(), diceByFace[i].end());
  }
  return dice;
}

/// rules/Dice.json. The last tier that a roll fits counts, so the first one fits all.
struct DiceRules {
  /// Throws a `JsonError` if an example is a hand of another tier.
  static DiceRules Parse(const Json& json);
  int FindTier(const Faces& faces) const {
    // Goes from the last tier to the first. If none fits, the index becomes -1 and `at` throws.
    int index = static_cast<int>(tiers.size()) - 1;
    while (!FindHand(faces, tiers.at(index))) --index;
    return index;
  }

  Decimal price;
  // Shown until the player has rolled. Its length is also the number of dice in a random roll.
  Faces firstFaces;
  std::vector<PayTier> tiers;
};
void Describe(Fields& f, DiceRules& r) {
  f("Price", r.price, Positive)("FirstFaces", r.firstFaces, Face)(
      "Tiers", r.tiers, DefinesForAll<"dice tier", "Name"> & NeverFallingBy<"Pay">);
}

DiceRules DiceRules::Parse(const Json& json) {
  auto rules = Read<DiceRules>(json);
  // An example may fit several tiers, but the search must stop at its own. Otherwise the cheat
  // would pay another hand than the one it names.
  for (const PayTier& tier : rules.tiers) {
    const PayTier& found = rules.tiers[rules.FindTier(tier.example)];
    if (&found == &tier) continue;
    throw JsonError(fmt::format("this is a hand of the tier \"{}\"", found.name),
                    fmt::format("Tiers[{}].Example", &tier - rules.tiers.data()));
  }
  return rules;
}

Json WriteFaces(const Faces& faces) {
  Json texts = Json::Array();
  for (const int face : faces) texts.Append(std::to_string(face));
  return texts;
}

Json Roll(World& world, Call& call, std::string_view cheat) {
  const auto& rules = world.Rules<DiceRules>("Dice");
  if (call.body["CurrencyType"].AsText("") != "Premium" || Read<Decimal>(call.body["Amount"]) != rules.price) {
    throw Refusal(400, "That is not the price of a roll.");
  }
  Faces faces = rules.firstFaces;
  // The starting faces only lend their number here, since each of them is overwritten.
  for (int& face : faces) face = world.random.Between(1, kSides);
  if (!cheat.empty()) {
    const auto forced = std::ranges::find(rules.tiers, cheat, &PayTier::name);
    if (forced == rules.tiers.end()) throw Refusal(400, "There is no such hand.");
    faces = forced->example;
  }
  const int index = rules.FindTier(faces);
  const PayTier& tier = rules.tiers[index];

  Player& player = *call.player;
  // All refusals of this function lie above, so a wrong price or an unknown hand costs nothing. A
  // cheated roll is paid for like any other.
  player.Spend(Currency::Premium, rules.price, kReason);
  const Decimal win = WinOf(tier, player);
  player.Add(tier.currency, win, kReason);
  player.Store("Dice", faces);
  // `FindHand` can be dereferenced because `FindTier` has just found that these faces fit the
  // tier.
  return Json::Object({{"Faces", WriteFaces(faces)},
                       {"SelectedDiceIndices", Write(*FindHand(faces, tier))},
                       {"PayTierIndex", index},
                       {"Pay", tier.pay},
                       {"PayWin", win},
                       {"PayWinCurrencyType", EnumName(tier.currency)},
                       {"Common", player.Common()}});
}

}  // namespace

void AddDice(Routes& routes, World& world) {
  world.rulesTypes.Add<DiceRules>("Dice");
  routes.On("GET luckydice/state", [&world](Call& call) {
    auto faces = call.player->Load<Faces>("Dice");
    const auto& rules = world.Rules<DiceRules>("Dice");
    if (faces.empty()) faces = rules.firstFaces;
    Json payTiers = Json::Array();
    for (const PayTier& tier : rules.tiers) {
      // These wins follow the player's usual bet at the time of the request; a roll works out its
      // win anew.
      payTiers.Append(
          Json::Object({{"PayWin", WinOf(tier, *call.player)}, {"PayWinCurrencyType", EnumName(tier.currency)}}));
    }
    return Json::Object({{"Faces", WriteFaces(faces)}, {"PayTiers", payTiers}, {"Common", call.player->Common()}});
  });
  routes.On("POST luckydice/roll", [&world](Call& call) { return Roll(world, call, {}); });
  // Without a CHEAT text this is an ordinary random roll.
  routes.On("POST luckydice/cheat", [&world](Call& call) { return Roll(world, call, call.body["CHEAT"].AsText("")); });
}

}  // namespace velkor::server
