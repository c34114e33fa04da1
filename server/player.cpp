/*
 * Moves a player's balances and builds the common block that reports them. Spend checks and then
 * goes through Add, which changes the balance and notes a delta for the reply. Level points lead
 * from Add to LevelUp, which pays its rewards through Add again. Common gathers balances, deltas
 * and level, and lets the registered parts add theirs.
 */
#include "server/player.h"

#include "server/call.h"

namespace velkor::server {

namespace {

// A point is 100 chips played. Levels take more and more of them, so that no bet earns its own price by levels alone.
Decimal PointsOfLevel(int level) { return Decimal(100) * level * level; }
Decimal CreditsForLevel(int level) { return Decimal(10'000) * level; }

/// What completing the level takes and gives.
Json InfoOfLevel(int level) {
  return Json::Object({{"Level", level},
                       {"LevelIndexPointTotal", PointsOfLevel(level)},
                       {"CreditsAwardedForCompletion", CreditsForLevel(level)},
                       {"LoyaltyAwardedForCompletion", 10},
                       {"PremiumAwardedForCompletion", 1},
                       {"PremiumSilverAwardedForCompletion", 0},
                       {"PremiumGoldAwardedForCompletion", 0}});
}

}  // namespace

Decimal Player::Balance(Currency currency) const {
  const Decimal* balance = account_.balances.Find(EnumName(currency));
  return balance ? *balance : Decimal();
}

void Player::Add(Currency currency, const Decimal& amount, std::string_view reason, std::string_view metaData) {
  // An amount of zero leaves no delta in the reply.
  if (amount.Sign() == 0) return;
  Decimal& balance = account_.balances[EnumName(currency)];
  balance = balance + amount;
  deltas_.Append(Json::Object({{"Amount", amount},
                               {"CurrencyType", EnumName(currency)},
                               {"Reason", reason},
                               {"MetaData", metaData.empty() ? Json(nullptr) : Json(metaData)}}));
  accounts_.MarkChanged();
  // LevelUp calls Add in its turn, but never with level points, so this goes no deeper.
  if (currency == Currency::LevelIndexPoint) LevelUp();
}

void Player::Spend(Currency currency, const Decimal& amount, std::string_view reason) {
  // Without this check a negative amount would pass the comparison below and be paid out, as Add
  // gets it with its sign turned.
  if (amount.Sign() < 0) throw Refusal(400, "An amount can't be negative.");
  if (Balance(currency) < amount) throw Refusal(402, fmt::format("Not enough {}.", EnumName(currency)));
  Add(currency, -amount, reason);
}

void Player::LevelUp() {
  // One payment can complete several levels. At level 1 with 550 points, 100 are taken, then 400
  // at level 2; the remaining 50 are short of the 900 for level 3. The credits are 10,000 and
  // 20,000.
  while (Balance(Currency::LevelIndexPoint) >= PointsOfLevel(account_.level)) {
    Decimal& points = account_.balances[EnumName(Currency::LevelIndexPoint)];
    // The points are taken directly, not through Add: that would call LevelUp again while the
    // level is still the old one, and pay for it twice.
    points = points - PointsOfLevel(account_.level);
    Add(Currency::Credits, CreditsForLevel(account_.level), "LevelUp");
    Add(Currency::Loyalty, 10, "LevelUp");
    Add(Currency::Premium, 1, "LevelUp");
    // The level goes up last, because the amounts above belong to the completed one.
    ++account_.level;
    hasLevelledUp_ = true;
  }
}

Json Player::LevelInfo() const { return InfoOfLevel(account_.level); }

Json Player::Balances() const {
  Json balances;
  // Every currency is listed, with zero for those the account has no entry for.
  for (Currency currency : EnumValues<Currency>()) balances.Set(EnumName(currency), Balance(currency));
  return balances.Set("Level", account_.level).Set("Deltas", deltas_);
}

Json Player::Common() {
  Json common = Json::Object({{"Balances", Balances()}, {"NextLevelInfo", InfoOfLevel(account_.level + 1)}});
  // Several levels gained at once give a single event, with the info of the level reached.
  if (hasLevelledUp_) common.Set("LevelUpEvent", LevelInfo());
  // The balances are already written at this point, so a part that paid something would not see it
  // in them.
  for (const ReplyPart& add : commonParts_) add(*this, common);
  return common;
}

}  // namespace velkor::server
