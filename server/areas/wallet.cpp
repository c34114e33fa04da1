/*
 * Shows balances and collections and gives the hourly bonus, whose next time is stored with the
 * player. The start-up reply and the collecting route both read that time through NextHourlyBonus.
 */
#include "base/time/device_clock.h"
#include "server/awards.h"
#include "server/world.h"

namespace velkor::server {

namespace {

constexpr int kBetsForHourlyBonus = 7;
constexpr std::chrono::hours kBetweenHourlyBonuses(1);

struct HourlyBonus {
  DateTime next;
};
void Describe(Fields& f, HourlyBonus& b) { f("Next", b.next); }

DateTime NextHourlyBonus(const Player& player) { return player.Load<HourlyBonus>("HourlyBonus").next; }

}  // namespace

/// Balances, and the gifts that need no game.
void AddWallet(Routes& routes, World& world) {
  world.rulesTypes.Add<LevelRules>("Levels");
  routes.On("GET balances", [](Call& call) { return call.player->Balances(); });
  routes.On("GET collections", [](Call& call) { return DescribeCollections(*call.player); });

  // A time that has already passed is reported as now.
  world.startUpParts.push_back([&world](Player& player, Json& reply) {
    reply.Set("NextHourlyBonusCollectAt", std::max(NextHourlyBonus(player), world.clock.UtcNow()).ToIso());
  });
  routes.On("POST hourlybonus/collect", [&world](Call& call) {
    Player& player = *call.player;
    const DateTime now = world.clock.UtcNow();
    // A bonus that is due at this very moment can be collected.
    if (const DateTime due = NextHourlyBonus(player); due > now)
      throw Refusal(409, "The next bonus isn't ready yet.", Json::Object({{"NextHourlyBonusCollectAt", due.ToIso()}}));
    // With a usual bet of 200 this gives 1400.
    const Decimal credits = player.UsualBet() * kBetsForHourlyBonus;
    player.Add(Currency::Credits, credits, "HourlyBonus");
    // The hour runs from the moment of collecting: a bonus due at 10:00 and taken at 10:40 is
    // followed by one at 11:40.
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
