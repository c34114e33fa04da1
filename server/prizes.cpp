/*
 * Turns a prize into a single "Giftbox" award, either to describe it in advance or to grant it.
 * Both build the same box, but only granting draws the collectibles and puts them in.
 */
#include "server/prizes.h"

#include "base/reflect/field_rules.h"
#include "server/world.h"

namespace velkor::server {

namespace {

AwardItem BoxOf(const Prize& prize) {
  AwardItem box{.type = "Giftbox"};
  // Bets and plain chips stay separate items under the same id, since one is a multiple of the
  // usual bet and the other an amount. Whatever is zero gets no item.
  if (prize.bets > 0) box.items.push_back({.type = "Currency", .id = "Chips", .bets = prize.bets});
  for (const auto& [name, amount] :
       {std::pair("Chips", prize.chips), {"Premium", prize.premium}, {"Loyalty", prize.loyalty}}) {
    if (amount > 0) box.items.push_back({"Currency", name, amount});
  }
  return box;
}

}  // namespace

void Describe(Fields& f, Prize& p) {
  f("Bets", p.bets, NotNegative)("Loyalty", p.loyalty, NotNegative)("Premium", p.premium, NotNegative);
  f("Collectibles", p.collectibles, NotNegative);
}

Json DescribePrize(const Player& player, const Prize& prize, std::string_view sourceType) {
  return Json::Object({{"SourceType", sourceType}, {"Items", Json::Array({DescribeAward(player, BoxOf(prize))})}});
}

Json GivePrize(World& world, Player& player, const Prize& prize, std::string_view reason) {
  AwardItem box = BoxOf(prize);
  // Drawn before the grant, so that they are part of the award that is granted.
  for (int i = 0; i < prize.collectibles; ++i) box.items.push_back(DrawCollectible(world, player));
  return GrantAward(player, {box}, reason);
}

}  // namespace velkor::server
