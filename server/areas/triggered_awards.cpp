#include "base/reflect/field_rules.h"
#include "base/time/device_clock.h"
#include "server/prizes.h"
#include "server/world.h"

namespace velkor::server {

namespace {

/// An entry of rules/TriggeredAwards.json, under its trigger type.
struct TriggeredAward {
  Prize prize;
  std::optional<Decimal> mostBets;   // that the player's chips may be worth
  std::optional<TimeSpan> interval;  // without one it is given once
};
void Describe(Fields& f, TriggeredAward& a) {
  f("Prize", a.prize, Filled)("MostBets", a.mostBets, Positive)("Interval", a.interval);
}

}  // namespace

/// Gifts that the client asks for at certain moments, such as running out of chips.
void AddTriggeredAwards(Routes& routes, World& world) {
  world.rulesTypes.Add<OrderedMap<std::string, TriggeredAward>>("TriggeredAwards", "triggered award");
  routes.On("POST triggeredaward/*", [&world](Call& call) {
    Player& player = *call.player;
    const std::string& trigger = call.arguments[0];
    const auto& awards = world.Rules<OrderedMap<std::string, TriggeredAward>>("TriggeredAwards");
    auto given = player.Load<OrderedMap<std::string, DateTime>>("TriggeredAwards");
    const TriggeredAward* award = awards.Find(trigger);
    const DateTime* last = given.Find(trigger);
    const DateTime now = world.clock.UtcNow();

    const bool isDue = award && (!last || (award->interval && *last + *award->interval <= now));
    if (!isDue || (award->mostBets && player.Balance(Currency::Credits) > *award->mostBets * player.UsualBet()))
      return Json::Object({{"Result", "NoOffer"}});
    given[trigger] = now;
    player.Store("TriggeredAwards", given);
    Prize prize = award->prize;
    if (!world.EditionOf(call).second.hasCollections) prize.collectibles = 0;
    Json awardInfo = GivePrize(world, player, prize, "GoBroke");
    awardInfo.Set("SourceType", trigger);  // so that its dialog can say why it comes
    Json reply = Json::Object({{"Result", "Awarded"}, {"OfferId", trigger}, {"AwardInfo", std::move(awardInfo)}});
    return reply.Set("Common", player.Common());
  });
}

}  // namespace velkor::server
