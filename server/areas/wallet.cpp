#include "base/time/device_clock.h"
#include "server/areas.h"
#include "server/awards.h"

namespace velkor::server {

namespace {

constexpr int kBetsForHourlyBonus = 7;
constexpr std::chrono::hours kBetweenHourlyBonuses(1);

struct HourlyBonus {
  DateTime next;
};
void Describe(Fields& f, HourlyBonus& b) { f("Next", b.next); }

}  // namespace

/// Balances, and the gifts that need no game.
void AddWallet(Routes& routes, World& world) {
  world.rulesTypes.Add<LevelRules>("Levels");
  routes.On("GET balances", [](Call& call) { return call.player->Balances(); });
  routes.On("GET collections", [](Call& call) { return DescribeCollections(*call.player); });

  world.startUpParts.push_back([&world](Player& player, Json& reply) {
    const DateTime next = player.Load<HourlyBonus>("HourlyBonus").next;
    const bool isAhead = world.clock.IsAhead(next, kBetweenHourlyBonuses);
    reply.Set("NextHourlyBonusCollectAt", (isAhead ? next : world.clock.UtcNow()).ToIso());
  });
  routes.On("POST hourlybonus/collect", [&world](Call& call) {
    Player& player = *call.player;
    const DateTime now = world.clock.UtcNow();
    if (const DateTime due = player.Load<HourlyBonus>("HourlyBonus").next;
        world.clock.IsAhead(due, kBetweenHourlyBonuses)) {
      throw Refusal(409, "The next bonus isn't ready yet.", Json::Object({{"NextHourlyBonusCollectAt", due.ToIso()}}));
    }
    const Decimal credits = player.UsualBet() * kBetsForHourlyBonus;
    player.Add(Currency::Credits, credits, "HourlyBonus");
    const HourlyBonus next{now + kBetweenHourlyBonuses};
    player.Store("HourlyBonus", next);
    return Json::Object({{"CreditsCollected", credits},
                         {"LoyaltyCollected", 0},
                         {"PremiumCollected", 0},
                         {"nextHourlyBonusCollectAt", next.next.ToIso()},
                         {"Common", player.Common()}});
  });
}

}  // namespace velkor::server
