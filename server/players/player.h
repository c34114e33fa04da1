#pragma once

#include "base/decimal.h"
#include "base/json/json.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/fields.h"
#include "base/time/date_time.h"
#include "server/players/accounts.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

enum class Currency { Credits, LevelIndexPoint, Experience, Loyalty, Premium, PremiumSilver, PremiumGold };
ENUM_NAMES(Currency, Credits, LevelIndexPoint, Experience, Loyalty, Premium, PremiumSilver, PremiumGold)
/// By the name that awards and boosts use, in which the credits are "Chips".
Currency ReadCurrency(std::string_view name);

class Player;
struct World;

/// Adds an area's share to a reply that tells the client its player's state.
using ReplyPart = std::function<void(Player& player, Json& reply)>;

/// The player whose call is being answered, with what the call has changed so far.
class Player {
 public:
  Player(World& world, Account& account);

  const std::string& Id() const { return account_.id; }
  int Level() const { return account_.level; }
  Decimal Balance(Currency currency) const;
  /// What players of this level usually bet. Prizes are multiples of it.
  Decimal UsualBet() const;

  // What comes daily comes once on each day of the player's calendar.
  /// False when that is no time zone. "-07:00:00" is seven hours behind UTC.
  bool SetTimeZone(std::string_view utcOffset);
  /// Days count from 1970.
  int Today() const;
  DateTime NextMidnight() const;

  /// Called at each start of the game.
  void NoteStart();
  TimeSpan SinceFirstStart() const;

  /// The reason is a name that the client knows, such as "HourlyBonus". Enough level points lead to the next level.
  void Add(Currency currency, const Decimal& amount, std::string_view reason, std::string_view metaData = {});
  /// Refuses the call when the player hasn't that much.
  void Spend(Currency currency, const Decimal& amount, std::string_view reason);
  /// Gives the experience and level points that playing so many credits earns.
  void AddExperienceForBet(const Decimal& credits, std::string_view reason);

  /// What an area remembers of the player: a new record when there is none.
  template <class T>
  T Load(std::string_view area) const {
    const Json* stored = account_.areas.Find(area);
    return stored ? Read<T>(*stored) : T{};
  }
  template <class T>
  void Store(std::string_view area, const T& record) {
    account_.areas[area] = Write(record);
  }

  /// An area's notes on what this call has changed, for its part of the reply; a missing value at first.
  Json& Changes(std::string_view area) { return changes_[std::string(area)]; }
  const World& GetWorld() const { return world_; }

  // Ask for these last: they list all that the call has changed.
  Json Balances() const;
  /// The member "Common" of most replies.
  Json Common();
  Json LevelInfo() const;

 private:
  TimeSpan UtcOffset() const;
  void LevelUp();
  /// What completing the level takes and gives.
  Json InfoOfLevel(int number) const;

  Account& account_;
  const World& world_;
  Json deltas_ = Json::Array();
  std::map<std::string, Json> changes_;
  bool hasLevelledUp_ = false;
};

}  // namespace velkor::server
