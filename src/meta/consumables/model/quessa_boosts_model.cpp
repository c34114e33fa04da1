/*
 * Queues the boosts that server replies report, tagged and numbered on arrival, until they are
 * consumed by tag, taken by number or cleared. A caller can note CountAll() and later pass it to
 * TakeAfter to get just what arrived since.
 */
#include "meta/consumables/model/quessa_boosts_model.h"

#include "base/containers/collections.h"
#include "meta/consumables/model/quessa_tagger.h"
#include "meta/consumables/quessa_signals.h"

#include <fmt/format.h>

namespace velkor::meta {

void QuessaBoostsModel::UpdateBoosts(const std::optional<network::BoostModels>& block) {
  if (!block) return;
  // The order of these lists decides the numbers: global boosts come first, then consumable ones,
  // then triggered ones.
  for (const auto* list : {&block->globalBoosts, &block->consumableBoosts, &block->triggeredBoosts}) {
    for (const network::BoostModel& boost : *list) {
      pending_.push_back({boost, tagger_.GetBoostTags(boost.boostDefinitionId),
                          tagger_.GetConsumableTags(boost.consumableId), ++count_});
    }
  }
  if (!pending_.empty()) signals_.boostActivated.Dispatch(QuessaBoostType::CommonBlockBoostActivated);
}

void QuessaBoostsModel::ConsumeBoost(std::string_view boostTag) {
  const auto boost =
      std::ranges::find_if(pending_, [boostTag](const Boost& b) { return Contains(b.boostTags, boostTag); });
  if (boost == pending_.end())
    throw std::invalid_argument(fmt::format("No boosts with tag '{}' found to consume!", boostTag));
  // Erased before the signal, so listeners already see the list without it.
  pending_.erase(boost);
  signals_.boostConsumed.Dispatch();
}

std::vector<Boost> QuessaBoostsModel::TakeAfter(uint64_t number) {
  // With 4, 5 and 6 pending, TakeAfter(4) returns 5 and 6 and leaves 4.
  const auto first = std::ranges::find_if(pending_, [number](const Boost& boost) { return boost.number > number; });
  std::vector<Boost> taken(first, pending_.end());
  pending_.erase(first, pending_.end());
  return taken;
}

}  // namespace velkor::meta
