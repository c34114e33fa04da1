#pragma once

#include "games/bonus/engine/bonus_game_model.h"
#include "games/bonus/wheel/basic_wheel_config.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

#include <vector>

namespace velkor::bonus {

/// One level of a wheel. The server says which prize lies where and which wins; the document, how they look.
struct WheelStage {
  struct WheelSlice {
    Decimal value;  // of the choice's first award
    WheelChoiceKeyFormatConfig format;
  };

  std::vector<WheelSlice> wheelSlices;
  int resultIndex = 0;
  BasicWheelConfig::LevelConfig level;
};

/// The levels of a wheel, as they were when the game opened. The current one follows the game's progress.
class BasicWheelModel final : public games::IGameEngineModel {
 public:
  INJECT(BasicWheelModel(const ISource<BasicWheelConfig>& config, const BonusGameModel& game, const ChoiceKeyMap& keys))
      : config_(config), game_(game), keys_(keys) {}

  /// Throws unless each stage has a result, a level in the document and a format for each slice.
  void Init() override;

  /// The last one once the game is complete.
  const WheelStage& CurrentStage() const { return stages_[game_.CurrentStageIndex()]; }
  bool HasNextStage() const { return game_.StagesRemaining() > 1; }
  const BasicWheelConfig::SpinButtonConfig& SpinButtonConfig() const { return config_.Get().spinButton; }

 private:
  WheelStage CreateStage(const BasicWheelConfig::LevelConfig& level, const BonusGameStateStage& stage) const;

  const ISource<BasicWheelConfig>& config_;
  const BonusGameModel& game_;
  const ChoiceKeyMap& keys_;
  std::vector<WheelStage> stages_;
};

}  // namespace velkor::bonus
