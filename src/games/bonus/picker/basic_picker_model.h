#pragma once

#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/picker/basic_picker_config.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::bonus {

struct PickerOptionModel {
  BonusGameChoice choice;
  bool isRevealed = false;
  bool isSelected = false;  // picked, as opposed to shown as missed
};

/// The options of the stage that is on the screen.
class BasicPickerModel final : public games::IGameEngineModel {
 public:
  INJECT(BasicPickerModel(const ISource<BasicPickerConfig>& config, const BonusGameModel& game, Random& random))
      : config_(config), game_(game), random_(random) {}

  /// Hidden options for the game's current stage; again for each stage.
  void Init() override;

  const BasicPickerConfig::StageConfig& GetStageConfig() const { return config_.Get().GetStage(stageIndex_); }
  /// Throws `std::out_of_range`.
  const PickerOptionModel& GetPickerOptionModel(int index) const { return options_.at(index); }
  bool IsValidUnrevealedPickerOptionModelIndex(int index) const;
  /// Empty when all are revealed.
  std::optional<int> GetRandomUnrevealedPickerOptionModelIndex() const;
  std::vector<std::string> GetPickerOptionNamesInRevealOrder() const;

  void RevealSelected(int index, BonusGameChoice choice) { options_.at(index) = {std::move(choice), true, true}; }
  void RevealUnselected(int index, BonusGameChoice choice) { options_.at(index) = {std::move(choice), true, false}; }

 private:
  const ISource<BasicPickerConfig>& config_;
  const BonusGameModel& game_;
  Random& random_;
  int stageIndex_ = 0;
  std::vector<PickerOptionModel> options_;
};

}  // namespace velkor::bonus
