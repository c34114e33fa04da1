#include "base/reflect/field_rules.h"
#include "base/text/letter_case.h"
#include "base/time/device_clock.h"
#include "server/world.h"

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
  f("Code", c.code, Filled)("Credits", c.credits, NotNegative)("Loyalty", c.loyalty, NotNegative);
  f("Premium", c.premium, NotNegative)("End", c.end)("Limit", c.limit, NotNegative)("Status", c.status);
}

/// For the content check.
struct CouponFile {
  static CouponFile Parse(const Json& json) {
    const auto coupons = Read<std::vector<Coupon>>(json);
    for (auto coupon = coupons.begin(); coupon != coupons.end(); ++coupon) {
      const auto isSame = [&](const Coupon& other) { return EqualIgnoringCase(other.code, coupon->code); };
      if (std::any_of(coupons.begin(), coupon, isSame))
        throw JsonError(coupon->code + " is there twice", fmt::format("[{}].Code", coupon - coupons.begin()));
    }
    return {};
  }
};

struct Attempts {
  int wrongCodes = 0;
  TimeSpan lockedUntil{0};  // in uptime
};

/// What the server remembers until it ends. A refusal undoes what a call has stored with the account.
struct Memory {
  std::map<std::string, int> redeemed;                    // by code
  std::map<std::string, Attempts, std::less<>> attempts;  // by player
};

/// Refuses an unknown code, and every code for a while after several unknown ones in a row.
Coupon FindCoupon(World& world, Attempts& attempts, std::string_view code) {
  const TimeSpan now = world.clock.Uptime();
  if (attempts.lockedUntil > now) throw Refusal(465, "Too many wrong codes.");
  for (const Coupon& coupon : world.Rules<std::vector<Coupon>>("Coupons")) {
    if (!EqualIgnoringCase(coupon.code, code)) continue;
    attempts = {};
    return coupon;
  }
  if (++attempts.wrongCodes == kWrongCodesBeforeLockout) attempts = {0, now + kLockout};
  throw Refusal(464, "There is no such coupon.");
}

}  // namespace

/// The coupons of rules/Coupons.json.
void AddCoupons(Routes& routes, World& world) {
  world.rulesTypes.Add<CouponFile>("Coupons");
  routes.On("POST coupon/couponCode", [&world, memory = std::make_shared<Memory>()](Call& call) {
    Player& player = *call.player;
    const Coupon coupon = FindCoupon(world, memory->attempts[player.Id()], call.body["CouponCode"].AsText(""));
    auto used = player.Load<std::vector<std::string>>("Coupons");
    int& count = memory->redeemed[coupon.code];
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
