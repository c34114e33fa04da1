#include "games/bonus/engine/choice_key_map.h"

#include "base/containers/collections.h"
#include "games/bonus/engine/bonus_game_config.h"

#include <set>

namespace velkor::bonus {

std::map<int, std::string> ChoiceKeyMap::ReadKeys() const {
  std::map<int, std::string> keys;
  for (const auto& [key, ids] : BonusGameConfig::Of(document_).choiceKeyMap.choiceKeys) {
    if (key.empty()) {
      throw std::invalid_argument("Cannot create a ChoiceKeyMapper because the Yendra config has a null ChoiceKey.");
    }
    for (const int id : ids) {
      if (keys.try_emplace(id, key).second) continue;
      throw std::invalid_argument(
          fmt::format("Cannot create a ChoiceKeyMapper because the Yendra config has a duplicate ChoiceId '{}'.", id));
    }
  }
  return keys;
}

const std::string& ChoiceKeyMap::GetChoiceKey(int choiceId) const {
  if (keys_.empty()) keys_ = ReadKeys();
  if (const auto key = keys_.find(choiceId); key != keys_.end()) return key->second;
  throw std::invalid_argument(fmt::format(
      "Cannot get ChoiceKey for ChoiceId of '{}' because it has not been defined in the Yendra config.", choiceId));
}

std::vector<std::string> ChoiceKeyMap::GetChoiceKeys() const {
  std::vector<std::string> keys;
  for (const auto& entry : BonusGameConfig::Of(document_).choiceKeyMap.choiceKeys) keys.push_back(entry.choiceKey);
  return keys;
}

size_t ChoiceKeyMap::FindFormat(const std::vector<std::string_view>& formatKeys, int choiceId) const {
  if (Contains(formatKeys, "")) throw std::invalid_argument("A format has no ChoiceKey.");
  if (std::set(formatKeys.begin(), formatKeys.end()).size() < formatKeys.size()) {
    throw std::invalid_argument("Two formats have the same ChoiceKey.");
  }
  const std::string& key = GetChoiceKey(choiceId);
  if (const auto format = std::ranges::find(formatKeys, key); format != formatKeys.end())
    return format - formatKeys.begin();
  throw std::invalid_argument(fmt::format(
      "Could not find a FormatConfig for ChoiceKey '{}' because it was not mapped in the Yendra config.", key));
}

}  // namespace velkor::bonus
