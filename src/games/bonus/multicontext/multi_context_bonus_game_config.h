#pragma once

#include "games/bonus/engine/bonus_game_config.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::bonus {

enum class MultiContextBonusGameEvent { Advance, PartialBonusGameFinished };
ENUM_NAMES(MultiContextBonusGameEvent, Advance, PartialBonusGameFinished)

/// One of the games that a combined game is made of.
struct PartialBonusGameConfig {
  std::string id;  // views name it as their "InstantiatableId"
  std::string systemType, configId;
  std::optional<std::string> stageKey;  // it plays the stages of this key

  // The older form of `stageKey`.
  std::vector<int> stageIndices;
  std::optional<int> interactiveOrder;
};
void Describe(Fields& f, PartialBonusGameConfig& c);

struct MultiContextBonusGameConfig : BonusGameConfig {
  std::vector<PartialBonusGameConfig> partialBonusGames;

  std::vector<games::PartialBonusGame> GetPartialBonusGames() const override;
};
void Describe(Fields& f, MultiContextBonusGameConfig& c);

}  // namespace velkor::bonus
