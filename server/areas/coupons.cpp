#include "base/text/letter_case.h"
#include "base/time/device_clock.h"
#include "server/areas.h"

#include <map>
#include <memory>

namespace velkor::server {

namespace {

constexpr int kWrongCodesBeforeLockout = 5;
constexpr auto kLockout = std::chrono::minutes(10);

struct Coupon {
  std::string code;
  Decimal credits, loyalty, premium;
  std::optional<DateTime> end;
  std::optional<int> limit;   // redemptions by all players, since the server started
  std::optional<int> status;  // always refused with it, to try that error out
};
void Describe(Fields& f, Coupon& c) {
  f("Code", c.code)("Credits", c.credits)("Loyalty", c.loyalty)("Premium", c.premium)("End", c.end);
  f("Limit", c.limit)("Status", c.status);
}

struct Attempts {
  int wrongCodes = 0;
  DateTime lockedUntil;
};
void Describe(Fields& f, Attempts& a) { f("WrongCodes", a.wrongCodes)("LockedUntil", a.lockedUntil); }

/// Refuses an unknown code, and every code for a while after several unknown ones in a row.
Coupon FindCoupon(World& world, Player& player, std::string_view code) {
  const DateTime now = world.clock.UtcNow();
  const auto attempts = player.Load<Attempts>("CouponAttempts");
  if (attempts.lockedUntil > now) throw Refusal(465, "Too many wrong codes.");
  for (const Coupon& coupon : world.Rules<std::vector<Coupon>>("Coupons")) {
    if (!EqualIgnoringCase(coupon.code, code)) continue;
    player.Store("CouponAttempts", Attempts{});
    return coupon;
  }
  const int wrongCodes = attempts.wrongCodes + 1;
  player.Store("CouponAttempts",
               wrongCodes < kWrongCodesBeforeLockout ? Attempts{wrongCodes, {}} : Attempts{0, now + kLockout});
  throw Refusal(464, "There is no such coupon.");
}

}  // namespace

/// The coupons of rules/Coupons.json.
void AddCoupons(Routes& routes, World& world) {
  world.rulesTypes.Add<std::vector<Coupon>>("Coupons");
  routes.On("POST coupon/couponCode", [&world, redeemed = std::make_shared<std::map<std::string, int>>()](Call& call) {
    Player& player = *call.player;
    const Coupon coupon = FindCoupon(world, player, call.body["CouponCode"].AsText(""));
    auto used = player.Load<std::vector<std::string>>("Coupons");
    int& count = (*redeemed)[coupon.code];
    if (coupon.status) throw Refusal(*coupon.status, "This coupon is always refused.");
    if (coupon.end && *coupon.end < world.clock.UtcNow()) throw Refusal(463, "The coupon has expired.");
    if (std::ranges::find(used, coupon.code) != used.end()) throw Refusal(461, "The coupon has been used.");
    if (coupon.limit && count >= *coupon.limit) throw Refusal(462, "The coupon has run out.");

    ++count;
    used.push_back(coupon.code);
    player.Store("Coupons", used);
    player.Add(Currency::Credits, coupon.credits, "Coupon");
    player.Add(Currency::Loyalty, coupon.loyalty, "Coupon");
    player.Add(Currency::Premium, coupon.premium, "Coupon");
    return Json::Object({{"Balances", player.Balances()}, {"CouponID", coupon.code}});
  });
}

}  // namespace velkor::server
