/*
 * Joins the server's stages with the document's levels, by index, when the game opens. Each result
 * is a WheelStage that holds its own copy of the level, which the controller, view and spinner
 * then read through CurrentStage. Init appends, so it is meant to run once.
 */
#include "games/bonus/wheel/basic_wheel_model.h"

#include "base/exceptions.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/engine/choice_key_map.h"

namespace velkor::bonus {

void BasicWheelModel::Init() {
  const auto& levels = config_.Get().levels;
  const std::vector<BonusGameStateStage>& stages = game_.State().Stages();
  // Spare levels are ignored: 3 levels serve 2 stages, but 2 can't serve 3.
  if (levels.size() < stages.size()) {
    throw ConfigException(fmt::format("The wheel has {} levels for {} stages.", levels.size(), stages.size()));
  }
  for (size_t index = 0; index < stages.size(); ++index) stages_.push_back(CreateStage(levels[index], stages[index]));
}

WheelStage BasicWheelModel::CreateStage(const BasicWheelConfig::LevelConfig& level,
                                        const BonusGameStateStage& stage) const {
  // The order of the tests matters, as the first round can be looked at only if one is selected.
  if (stage.selectedRoundIndices.empty() || stage.GetSelectedRound(0).selectedChoiceIndices.empty()) {
    throw UnexpectedResponseException(fmt::format("The wheel's stage '{}' has no result.", stage.stageKey));
  }
  const BonusGameStateRound& round = stage.GetSelectedRound(0);
  WheelStage wheel{{}, round.selectedChoiceIndices.front(), level};
  // Slices keep the order of the round's choices, so the selected index points at the right slice.
  for (const BonusGameStateChoice& choice : round.choices) {
    wheel.wheelSlices.push_back({BonusGameChoice::From(choice).award.value,
                                 keys_.GetFormatConfig(config_.Get().choiceKeyFormats, choice.choiceId)});
  }
  return wheel;
}

}  // namespace velkor::bonus
