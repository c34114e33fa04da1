/*
 * Turns the document's lists of ids per key into a map from id to key, built at the first lookup
 * and then kept. Mistakes in the document are logged and don't stop a lookup.
 */
#include "games/bonus/engine/choice_key_map.h"

#include "base/log/static_logger.h"
#include "games/bonus/engine/bonus_game_config.h"

namespace velkor::bonus {

std::map<int, std::string> ChoiceKeyMap::ReadKeys() const {
  std::map<int, std::string> keys;
  for (const auto& [key, ids] : BonusGameConfig::Of(document_).choiceKeyMap.choiceKeys) {
    for (const int id : ids) {
      // The first key to claim an id keeps it.
      if (!keys.try_emplace(id, key).second) QvLog::LogError("The ChoiceKeyMap has a duplicate ChoiceId '{}'.", id);
    }
  }
  return keys;
}

const std::string& ChoiceKeyMap::GetChoiceKey(int choiceId) const {
  if (keys_.empty()) keys_ = ReadKeys();
  // An unknown id is stored with an empty key, so its error is logged at the first lookup only,
  // and the returned reference has an entry to point to.
  const auto [key, isMissing] = keys_.try_emplace(choiceId);
  if (isMissing) {
    QvLog::LogError("Cannot get ChoiceKey for ChoiceId of '{}' because it has not been defined in the Yendra config.",
                    choiceId);
  }
  return key->second;
}

std::vector<std::string> ChoiceKeyMap::GetChoiceKeys() const {
  std::vector<std::string> keys;
  for (const auto& entry : BonusGameConfig::Of(document_).choiceKeyMap.choiceKeys) keys.push_back(entry.choiceKey);
  return keys;
}

void ChoiceKeyMap::LogMissingFormat(std::string_view key) {
  QvLog::LogError("Could not find a FormatConfig for ChoiceKey '{}' because it was not mapped in the Yendra config.",
                  key);
}

}  // namespace velkor::bonus
