/*
 * Flattens nested awards into the lists that an event's details can carry. Collectibles are
 * appended to the details directly, while the booster functions return new lists with amounts as
 * text. Whether containers are searched in depth differs between the functions, so they aren't
 * interchangeable.
 */
#include "analytics/events/award_details.h"

#include "analytics/events/bi_event_details.h"

namespace velkor::analytics {

using network::AwardItemInfo;

void AddCollectibleAwardInfo(AWSBIEventDetails& details, const std::vector<AwardItemInfo>& awards) {
  // An existing list is extended, so several calls add up. With no collectible among the awards, a
  // new list stays set but empty.
  if (!details.collectibleAwards) details.collectibleAwards.emplace();
  for (const AwardItemInfo& award : awards) {
    for (const AwardItemInfo* item : network::ToEnumerable(award)) {
      if (item->type != AwardItemInfo::kCollectible) continue;
      // The sums come from the items that follow this collectible, not from the whole award, so
      // two collectibles can have different totals.
      const auto total = [item](std::string_view currency) { return network::TotalAmount(item->nextItems, currency); };
      details.collectibleAwards->push_back({{.id = item->id,
                                             .rarity = item->rarity,
                                             .status = item->status,
                                             .chipsUp = total("Chips"),
                                             .premiumUp = total("Premium"),
                                             .premiumSilverUp = total("PremiumSilver"),
                                             .premiumGoldUp = total("PremiumGold")}});
    }
  }
}

std::vector<BoosterPair> AllBoosters(const std::vector<AwardItemInfo>& items) {
  std::vector<BoosterPair> pairs;
  // Amounts become text here, which is why this list needs no number form when it is written.
  for (const auto& [id, amount] : network::AllBoosterDict(items)) pairs.push_back({id, amount.ToText()});
  return pairs;
}

std::vector<BoosterPair> GetBoosterBIData(const network::AwardInfo& award) {
  std::vector<BoosterPair> boosters;
  // The call of front() below needs at least one container.
  if (award.items.empty()) return boosters;
  // Later containers and deeper levels are passed over: with a consumable in the first container
  // and another in the second, the result has one entry.
  for (const AwardItemInfo& item : award.items.front().items) {
    if (item.type == AwardItemInfo::kConsumable) boosters.push_back({item.id, item.amount.ToText()});
  }
  return boosters;
}

}  // namespace velkor::analytics
