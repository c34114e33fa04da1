#pragma once

#include "base/decimal.h"
#include "base/reflect/field_rules.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

class Player;
class RulesTypes;
struct World;

/// Something to give, as the rules write it:
///
///     { "Type": "Currency", "Id": "Chips", "Bets": 25 }
///     { "Type": "Consumable", "Id": "FoxFire", "Amount": 2 }
///     { "Type": "Collectible", "Id": "Acorn" }
///     { "Type": "GachaBall", "Rarity": "Rare", "Items": [] }
///
/// "Bets" are usual bets of the player's level, so that chips keep their worth. The other currencies are "Loyalty",
/// "Premium", "PremiumSilver" and "PremiumGold". A "Counter" is written like a consumable. Collectibles are those of
/// rules/Collections.json. Any other type is a container.
struct AwardItem {
  std::string type, id = {};
  Decimal amount = 1;
  Decimal bets = {};  // instead of the amount
  std::string rarity = {};
  std::vector<AwardItem> items = {};

  Decimal AmountAt(const Decimal& usualBet) const { return bets > 0 ? bets * usualBet : amount; }
};
void Describe(Fields& f, AwardItem& a);

/// The rule of fields that list awards: each gives something that exists.
struct AwardsRule {
  void Check(const Json& awards, RecordCheck& check) const;
};
inline constexpr velkor::detail::RuledForm<void, AwardsRule{}> Awards;

void AddCollectionRules(RulesTypes& types);
/// For the reply: how far the player is in each collection, and the chips for completing it.
Json DescribeCollections(const Player& player);
/// Any of the first collection that the player hasn't completed.
AwardItem DrawCollectible(World& world, const Player& player);

/// The item as replies show it, without giving it: for previews.
Json DescribeAward(const Player& player, const AwardItem& item);

/// Gives the items and returns the award event for the reply. Items outside any container are put into one. `reason`
/// is that of `Player::Add`; `sourceType` tells the client where the award came from, and is the reason if empty.
Json GrantAward(Player& player, const std::vector<AwardItem>& items, std::string_view reason,
                std::string_view sourceType = {});

}  // namespace velkor::server
