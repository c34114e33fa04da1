/*
 * Sells draws of prizes picked by weight. `Draw` finds the rules and the cost tier, picks the
 * prizes, takes the cost and then grants everything as one award. The cheat route shares this path
 * and only swaps the contents of the first prize.
 */
#include "server/draw_rules.h"
#include "server/world.h"

namespace velkor::server {

namespace {

constexpr std::string_view kReason = "GachaDraw";

const DrawRules::Prize& DrawPrize(const std::vector<DrawRules::Prize>& prizes, Random& random) {
  int total = 0;
  for (const DrawRules::Prize& prize : prizes) total += prize.weight;
  // With weights 70, 20 and 10, a number of 85 leaves 15 after the first prize and -5 after the
  // second, which wins. If all weights are 0, the number is 1 and the last prize is returned. The
  // list must not be empty, which `Draw` makes sure of.
  int rest = random.Between(1, std::max(total, 1));
  for (const DrawRules::Prize& prize : prizes) {
    if ((rest -= prize.weight) <= 0) return prize;
  }
  return prizes.back();
}

AwardItem ReadCheatedItem(const Json& cheat) {
  const std::string type(cheat["Type"].AsText());
  if (type == "Collectible") return {type, std::string(cheat["CollectibleId"].AsText())};
  if (type == "Consumable") return {type, std::string(cheat["AwarderProfileInAppId"].AsText())};
  // Any other type is taken as the name of a currency.
  return {"Currency", type, type == "Chips" ? 10'000 : 5};
}

Json Draw(World& world, Call& call, const std::vector<Json>& cheats) {
  const auto& rules = world.Rules<DrawRules>("Draws/" + call.arguments[0]);
  if (rules.prizes.empty()) throw Refusal(404, fmt::format("There is no draw {}.", call.arguments[0]));
  const DrawRules::CostTier* tier = rules.costTiers.Find(call.body["CostTierId"].AsText(""));
  if (!tier) throw Refusal(400, "The draw has no such cost tier.");

  std::vector<AwardItem> prizes;
  // At least one prize is drawn, so `prizes[0]` below exists even if the tier gives no count.
  for (int i = 0; i < std::max(tier->drawCount, 1); ++i) prizes.push_back(DrawPrize(rules.prizes, world.random));
  if (!cheats.empty()) prizes[0].items.clear();
  for (const Json& cheat : cheats) prizes[0].items.push_back(ReadCheatedItem(cheat));

  call.player->Spend(tier->currency, tier->amount, kReason);
  // Granted before the reply is put together, so that Common describes the player after both cost
  // and award.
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
