#pragma once

#include "games/bonus/engine/basic_bonus_game_state.h"
#include "games/bonus/multicontext/multi_context_bonus_game_config.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace velkor::bonus {

/// Whether the server has stages for this part. One without a key always counts as played.
bool IsPlayed(const PartialBonusGameConfig& part, const BasicBonusGameState& full);

/// The positions of the part's stages in the full state. Throws `std::invalid_argument` when there are none, or when
/// configured ones are out of range or order.
std::vector<int> GetStageIndices(const PartialBonusGameConfig& part, const BasicBonusGameState& full);

/// The part's stages as a complete game, with its share of the progress and of the stage state.
BasicBonusGameState GetSubState(const PartialBonusGameConfig& part, const BasicBonusGameState& full,
                                std::span<const int> stageState);

/// For each part, whether it takes taps in this stage; empty for a part that is left as it is.
std::vector<std::optional<bool>> GetInteractivity(std::span<const PartialBonusGameConfig> parts, int stageIndex,
                                                  const std::optional<std::string>& stageKey);

}  // namespace velkor::bonus
