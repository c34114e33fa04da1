#include "base/text/letter_case.h"
#include "base/time/device_clock.h"
#include "server/areas.h"

namespace velkor::server {

namespace {

struct Coupon {
  std::string code;
  Decimal credits, loyalty, premium;
  std::optional<DateTime> end;
};
void Describe(Fields& f, Coupon& c) {
  f("Code", c.code)("Credits", c.credits)("Loyalty", c.loyalty)("Premium", c.premium)("End", c.end);
}

struct HourlyBonus {
  DateTime next;
};
void Describe(Fields& f, HourlyBonus& b) { f("Next", b.next); }

}  // namespace

/// Balances, and the gifts that need no game.
void AddWallet(Routes& routes, World& world) {
  routes.On("GET balances", [](Call& call) { return call.player->Balances(); });
  routes.On("GET collections", [](Call& call) {
    return Json::Object({{"Collections", Write(call.player->Load<std::vector<Json>>("Collections"))}});
  });

  routes.On("POST coupon/couponCode", [&world](Call& call) {
    const std::string_view code = call.body["CouponCode"].AsText("");
    const auto coupons = world.Rules<std::vector<Coupon>>("Coupons");
    const auto coupon =
        std::ranges::find_if(coupons, [&](const Coupon& one) { return EqualIgnoringCase(one.code, code); });
    if (coupon == coupons.end()) throw Refusal(464, "There is no such coupon.");
    if (coupon->end && *coupon->end < world.clock.UtcNow()) throw Refusal(463, "The coupon's time is over.");
    Player& player = *call.player;
    auto used = player.Load<std::vector<std::string>>("Coupons");
    if (std::ranges::find(used, coupon->code) != used.end()) throw Refusal(461, "The coupon has been used.");
    used.push_back(coupon->code);
    player.Store("Coupons", used);
    player.Add(Currency::Credits, coupon->credits, "Coupon");
    player.Add(Currency::Loyalty, coupon->loyalty, "Coupon");
    player.Add(Currency::Premium, coupon->premium, "Coupon");
    return Json::Object({{"Balances", player.Balances()}, {"CouponID", coupon->code}});
  });

  world.startUpParts.push_back([&world](Player& player, Json& reply) {
    const DateTime next = std::max(player.Load<HourlyBonus>("HourlyBonus").next, world.clock.UtcNow());
    reply.Set("NextHourlyBonusCollectAt", next.WithKind(DateTimeKind::Utc).ToIso());
  });
  routes.On("POST hourlybonus/collect", [&world](Call& call) {
    Player& player = *call.player;
    const DateTime now = world.clock.UtcNow();
    if (player.Load<HourlyBonus>("HourlyBonus").next > now) throw Refusal(409, "The next bonus isn't ready yet.");
    const int credits = 5'000 + 1'000 * player.Level();
    player.Add(Currency::Credits, credits, "HourlyBonus");
    const HourlyBonus next{now + std::chrono::hours(1)};
    player.Store("HourlyBonus", next);
    return Json::Object({{"CreditsCollected", credits},
                         {"LoyaltyCollected", 0},
                         {"PremiumCollected", 0},
                         {"nextHourlyBonusCollectAt", next.next.ToIso()},
                         {"Common", player.Common()}});
  });
}

}  // namespace velkor::server
