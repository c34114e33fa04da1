/*
 * Applies a call's effects to one player. Balances, level and area records go straight into the
 * account, while deltas, notes and the level-up mark stay in this object for the reply. Points
 * from a bet pass through Add into LevelUp, which pays its rewards through Add again. Common
 * gathers the outcome at the end and lets the world's other parts add theirs.
 */
#include "server/players/player.h"

#include "server/call.h"
#include "server/world.h"

namespace velkor::server {

namespace {

// The first is a key for this call's notes only. The others are keys of records in the account, so
// a renamed one would no longer find what is stored there.
constexpr std::string_view kLevelGifts = "LevelGifts", kUtcOffset = "UtcOffset", kFirstStart = "FirstStart",
                           kLatestDay = "LatestDay";
constexpr std::chrono::hours kLargestUtcOffset(14);
// With offsets from -14 to +14 hours, 11:00 UTC is 21:00 of the day before in one place and 01:00
// of the day after in another.
constexpr int kMostDaysGained = 2;  // from the last time zone to the first

}  // namespace

Currency ReadCurrency(std::string_view name) {
  return name == "Chips" ? Currency::Credits : Read<Currency>(Json(name));
}

Player::Player(World& world, Account& account) : account_(account), world_(world) {}

Decimal Player::Balance(Currency currency) const {
  const Decimal* balance = account_.balances.Find(EnumName(currency));
  return balance ? *balance : Decimal();
}

Decimal Player::UsualBet() const { return world_.levels.At(account_.level).bet; }

// Today depends on the stored offset, so the old day must be read before the new offset is stored.
// If the move would turn day 100 into day 99, 100 is kept as the latest day and Today stays there.
// The first offset merely replaces the default of UTC, so it holds no day back.
bool Player::SetTimeZone(std::string_view utcOffset) {
  const std::optional<TimeSpan> offset = ParseTimeSpan(utcOffset);
  if (!offset || std::chrono::abs(*offset) > kLargestUtcOffset) return false;
  const bool isFirst = !account_.areas.Contains(kUtcOffset);
  const int today = Today();
  Store(kUtcOffset, *offset);
  if (!isFirst && Today() < today) Store(kLatestDay, today);
  return true;
}

TimeSpan Player::UtcOffset() const { return Load<TimeSpan>(kUtcOffset); }

int Player::Today() const {
  const TimeSpan local = world_.clock.UtcNow().SinceUnixEpoch() + UtcOffset();
  const auto day = static_cast<int>(std::chrono::floor<std::chrono::days>(local).count());
  // Going west gains no day.
  const auto latest = Load<int>(kLatestDay);
  // A latest day further ahead can't come from a change of zone and is ignored: with 100 stored,
  // local day 98 still gives 100, but 97 gives 97.
  return latest <= day + kMostDaysGained ? std::max(day, latest) : day;
}

// At seven hours behind UTC, day 100 ends at 07:00 UTC of day 101. While Today is held ahead of
// the local date, this can be more than 24 hours away.
DateTime Player::NextMidnight() const { return DateTime::FromUnix(std::chrono::days(Today() + 1) - UtcOffset()); }

void Player::NoteStart() {
  if (!Load<std::optional<DateTime>>(kFirstStart)) Store(kFirstStart, world_.clock.UtcNow());
}

TimeSpan Player::SinceFirstStart() const {
  const DateTime now = world_.clock.UtcNow();
  // Zero before the first start is noted, and also when the clock has been set back behind it.
  return std::max(now - Load<std::optional<DateTime>>(kFirstStart).value_or(now), TimeSpan(0));
}

// Doesn't check that the balance suffices; Spend does that before it passes a negative amount.
// Zero leaves no delta, so a level without premium adds no entry for it. The delta is appended
// before LevelUp, which puts the points ahead of the rewards they bring.
void Player::Add(Currency currency, const Decimal& amount, std::string_view reason, std::string_view metaData) {
  if (amount.Sign() == 0) return;
  Decimal& balance = account_.balances[EnumName(currency)];
  balance = balance + amount;
  deltas_.Append(Json::Object({{"Amount", amount},
                               {"CurrencyType", EnumName(currency)},
                               {"Reason", reason},
                               {"MetaData", metaData.empty() ? Json(nullptr) : Json(metaData)}}));
  if (currency == Currency::LevelIndexPoint) LevelUp();
}

void Player::Spend(Currency currency, const Decimal& amount, std::string_view reason) {
  if (amount.Sign() < 0) throw Refusal(400, "An amount can't be negative.");
  if (Balance(currency) < amount) throw Refusal(402, fmt::format("Not enough {}.", EnumName(currency)));
  Add(currency, -amount, reason);
}

void Player::AddExperienceForBet(const Decimal& credits, std::string_view reason) {
  const Decimal points = world_.levels.PointsForBet(credits);
  Add(Currency::Experience, points, reason);
  Add(Currency::LevelIndexPoint, points, reason);
}

// One gain can complete several levels: 250 points against levels that take 100 and 120 give two
// levels and leave 30.
void Player::LevelUp() {
  while (true) {
    const LevelRules::Level& level = world_.levels.At(account_.level);
    if (Balance(Currency::LevelIndexPoint) < level.points) return;
    // Subtracted directly, since Add would list a delta for it and call LevelUp again from within.
    account_.balances[EnumName(Currency::LevelIndexPoint)] -= level.points;
    Add(Currency::Credits, level.credits, "LevelUp");
    Add(Currency::Loyalty, level.loyalty, "LevelUp");
    Add(Currency::Premium, level.premium, "LevelUp");
    // The rewards above belong to the completed level, the gifts below to the one just reached, so
    // the level must rise between them. From here on UsualBet is that of the new level too.
    ++account_.level;
    if (const auto* gifts = world_.levels.gifts.Find(std::to_string(account_.level))) {
      const Json award = GrantAward(*this, *gifts, "LevelUp");
      Json& awards = Changes(kLevelGifts);
      if (!awards) awards = Json::Array();
      awards.Append(award);
    }
    hasLevelledUp_ = true;
  }
}

Json Player::InfoOfLevel(int number) const {
  const LevelRules::Level& level = world_.levels.At(number);
  return Json::Object({{"Level", number},
                       {"LevelIndexPointTotal", level.points},
                       {"CreditsAwardedForCompletion", level.credits},
                       {"LoyaltyAwardedForCompletion", level.loyalty},
                       {"PremiumAwardedForCompletion", level.premium},
                       {"PremiumSilverAwardedForCompletion", 0},
                       {"PremiumGoldAwardedForCompletion", 0}});
}

Json Player::LevelInfo() const { return InfoOfLevel(account_.level); }

Json Player::Balances() const {
  Json balances;
  for (Currency currency : EnumValues<Currency>()) balances.Set(EnumName(currency), Balance(currency));
  return balances.Set("Level", account_.level).Set("Deltas", deltas_);
}

Json Player::Common() {
  Json common = Json::Object({{"Balances", Balances()}, {"NextLevelInfo", InfoOfLevel(account_.level + 1)}});
  // However many levels were gained, there is one event, with the level now reached: going from 4
  // to 6 reports 6 here and 7 as the next.
  if (hasLevelledUp_) common.Set("LevelUpEvent", LevelInfo());
  if (const Json& gifts = Changes(kLevelGifts)) common.Set("AwardEvents", gifts);
  for (const ReplyPart& add : world_.commonParts) add(*this, common);
  return common;
}

}  // namespace velkor::server
