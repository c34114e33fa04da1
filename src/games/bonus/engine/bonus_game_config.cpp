/*
 * Maps the bonus game document's fields to their config structs and resolves the init setting for
 * a given progress. The field names in the Describe functions are the document's own keys, so
 * renaming one changes the format of the documents.
 */
#include "games/bonus/engine/bonus_game_config.h"

#include "base/reflect/field_rules.h"

#include <map>

namespace velkor::bonus {

void Describe(Fields& f, BonusGameInitConfig::BonusGameStateConfig& c) {
  f("StagesPlayed", c.stagesPlayed)("RoundsPlayed", c.roundsPlayed);
}

void Describe(Fields& f, BonusGameInitConfig::InitSettingBinding& c) {
  f("InitSettingId", c.initSettingId, Names<"init setting">)("BonusGameStates", c.bonusGameStates);
}

void Describe(Fields& f, BonusGameInitConfig& c) {
  f("DefaultInitSettingId", c.defaultInitSettingId, Names<"init setting">)("InitSettingBindings",
                                                                           c.initSettingBindings);
}

void Describe(Fields& f, ChoiceKeyMapConfig::ChoiceKeyConfig& c) {
  f("ChoiceKey", c.choiceKey)("ChoiceIds", c.choiceIds, Distinct);
}
void Describe(Fields& f, ChoiceKeyMapConfig& c) { f("ChoiceKeys", c.choiceKeys, Defines<"choice key", "ChoiceKey">); }

void Describe(Fields& f, ContentConfig& c) {
  f("Prefab", c.prefab)("RelativeTextName", c.relativeTextName)("GameObjectName", c.gameObjectName);
}

void Describe(Fields& f, DecorationConfig& c) { f("Prefab", c.prefab); }

void Describe(Fields& f, BonusGameConfig& c) {
  // The base document's fields are described first, on the same object, so a bonus game's document
  // also takes the settings of any other game.
  Describe(f, static_cast<games::GameConfig&>(c));
  f("Init", c.init)("ChoiceKeyMap", c.choiceKeyMap);
}

// The whole table is built before the lookup, so a state bound twice throws even when another
// state was asked for. If A and B both list (1, 0), a call for (0, 0) fails as well, with B named
// as the newcomer and A as the owner.
std::string BonusGameInitConfig::GetInitSettingId(int stagesPlayed, int roundsPlayed) const {
  std::map<std::pair<int, int>, std::string> ids;
  for (const InitSettingBinding& binding : initSettingBindings) {
    for (const auto [stages, rounds] : binding.bonusGameStates) {
      const auto [entry, isNew] = ids.try_emplace({stages, rounds}, binding.initSettingId);
      if (isNew) continue;
      throw ConfigException(fmt::format(
          "Cannot add InitableState(StagesPlayed: {}, RoundsPlayed: {}) for '{}' because it already exists for '{}'.",
          stages, rounds, binding.initSettingId, entry->second));
    }
  }
  const auto bound = ids.find({stagesPlayed, roundsPlayed});
  // A state that no binding lists gets the default setting.
  return bound == ids.end() ? defaultInitSettingId : bound->second;
}

}  // namespace velkor::bonus
