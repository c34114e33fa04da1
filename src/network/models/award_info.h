#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "network/forward.h"
#include "network/models/inventory.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::network {

/// Something that the player gets, or a container of such things.
struct AwardItemInfo {
  std::string id = {};  // of a consumable or a collectible
  std::string type = {};
  std::string subtype = {};  // of a currency: a name of `MetaCurrencyTypes`
  Decimal amount = {};
  std::string rarity = {}, status = {};
  std::optional<CollectionState> collection = {};  // to which a collectible belongs
  std::vector<AwardItemInfo> items = {};
  std::vector<AwardItemInfo> nextItems = {};  // announced for later, and not counted

  // Types that have a meaning here; the server sends others, such as "GachaBall".
  static constexpr std::string_view kNone = "None", kGiftbox = "Giftbox";  // containers
  static constexpr std::string_view kCurrency = "Currency", kConsumable = "Consumable",
                                    kConsumableQuest = "ConsumableQuest", kCollectible = "Collectible";
};
void Describe(Fields& f, AwardItemInfo& a);

/// What dialogs show of an award, a page for each of its containers.
struct AwardInfo {
  std::string sourceType;  // such as "Saga"
  std::vector<AwardItemInfo> items;
};
void Describe(Fields& f, AwardInfo& a);

/// The item and all that it contains. Of the things in one container the last comes first.
std::vector<const AwardItemInfo*> ToEnumerable(const AwardItemInfo& parent [[clang::lifetimebound]]);
/// Of that subtype, however deep.
Decimal TotalAmount(const std::vector<AwardItemInfo>& items, std::string_view subtype);
/// How many of each consumable there are. Those without an id are left out.
OrderedMap<std::string, Decimal> AllBoosterDict(const std::vector<AwardItemInfo>& items);

}  // namespace velkor::network
