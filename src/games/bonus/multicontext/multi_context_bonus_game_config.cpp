/*
 * Ties the document's field names to a combined game and its parts, and lists the parts in the
 * document's order by system type and config id.
 */
#include "games/bonus/multicontext/multi_context_bonus_game_config.h"

#include "base/reflect/fields.h"

namespace velkor::bonus {

void Describe(Fields& f, PartialBonusGameConfig& c) {
  f("Id", c.id)("SystemType", c.systemType)("ConfigId", c.configId)("StageKey", c.stageKey);
  f("StageIndices", c.stageIndices)("InteractiveOrder", c.interactiveOrder);
}

void Describe(Fields& f, MultiContextBonusGameConfig& c) {
  // The cast picks the base type's overload; without it this function would call itself without
  // end.
  Describe(f, static_cast<BonusGameConfig&>(c));
  f("PartialBonusGames", c.partialBonusGames);
}

std::vector<games::PartialBonusGame> MultiContextBonusGameConfig::GetPartialBonusGames() const {
  std::vector<games::PartialBonusGame> parts;
  for (const PartialBonusGameConfig& part : partialBonusGames) parts.push_back({part.systemType, part.configId});
  return parts;
}

}  // namespace velkor::bonus
