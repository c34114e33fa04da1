#include "base/reflect/field_rules.h"
#include "server/areas.h"
#include "server/awards.h"

namespace velkor::server {

namespace {

constexpr std::string_view kReason = "GachaDraw";

struct CostTier {
  Currency currency = Currency::Premium;
  Decimal amount;
  int drawCount = 1;
};
void Describe(Fields& f, CostTier& t) {
  f("Currency", t.currency)("Amount", t.amount, Positive)("DrawCount", t.drawCount, Positive);
}

struct WeightedItem : AwardItem {
  int weight = 1;
};
void Describe(Fields& f, WeightedItem& p) {
  Describe(f, static_cast<AwardItem&>(p));
  f("Weight", p.weight, Positive);
}

/// rules/Draws/<id>.json: a capsule machine, or a pack of the booster store.
struct DrawRules {
  OrderedMap<std::string, CostTier> costTiers;
  std::vector<WeightedItem> prizes;
};
void Describe(Fields& f, DrawRules& r) {
  f("CostTiers", r.costTiers, DefinesForAll<"cost tier">)("Prizes", r.prizes, Awards);
}

const WeightedItem& DrawPrize(const std::vector<WeightedItem>& prizes, Random& random) {
  int total = 0;
  for (const WeightedItem& prize : prizes) total += prize.weight;
  int rest = random.Between(1, std::max(total, 1));
  for (const WeightedItem& prize : prizes) {
    if ((rest -= prize.weight) <= 0) return prize;
  }
  return prizes.back();
}

AwardItem ReadCheatedItem(const Json& cheat) {
  const std::string type(cheat["Type"].AsText());
  if (type == "Collectible") return {type, std::string(cheat["CollectibleId"].AsText())};
  if (type == "Consumable") return {type, std::string(cheat["AwarderProfileInAppId"].AsText())};
  return {"Currency", type, type == "Chips" ? 10'000 : 5};
}

Json Draw(World& world, Call& call, const std::vector<Json>& cheats) {
  const auto& rules = world.Rules<DrawRules>("Draws/" + call.arguments[0]);
  if (rules.prizes.empty()) throw Refusal(404, fmt::format("There is no draw {}.", call.arguments[0]));
  const CostTier* tier = rules.costTiers.Find(call.body["CostTierId"].AsText(""));
  if (!tier) throw Refusal(400, "The draw has no such cost tier.");

  std::vector<AwardItem> prizes;
  for (int i = 0; i < std::max(tier->drawCount, 1); ++i) prizes.push_back(DrawPrize(rules.prizes, world.random));
  if (!cheats.empty()) prizes[0].items.clear();
  for (const Json& cheat : cheats) prizes[0].items.push_back(ReadCheatedItem(cheat));

  call.player->Spend(tier->currency, tier->amount, kReason);
  const Json award = GrantAward(*call.player, prizes, kReason, "Gacha");
  return Json::Object({{"AwardEvent", award}, {"Common", call.player->Common()}});
}

}  // namespace

void AddDraws(Routes& routes, World& world) {
  world.rulesTypes.Add<DrawRules>("Draws/*", "draw");
  routes.On("POST gacha/*/draw", [&world](Call& call) { return Draw(world, call, {}); });
  routes.On("POST gacha/*/cheat",
            [&world](Call& call) { return Draw(world, call, Read<std::vector<Json>>(call.body["CheatedAwards"])); });
}

}  // namespace velkor::server
