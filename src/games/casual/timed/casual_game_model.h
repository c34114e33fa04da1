#pragma once

#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/bonus/picker/basic_picker_config.h"
#include "games/core/game_engine.h"
#include "games/forward.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_executor.h"

#include <memory>
#include <span>

namespace velkor::casual {

using CasualGameConfig = ISource<bonus::BasicPickerConfig>;

/// The events that both games raise.
enum class CasualGameEvent {
  UpdateTimeRemaining,
  UpdateTotalScore,
  ShowFinalResults,
  TransitionToBonusFinished,
  ShowInstructions,
  ShowEasterEgg,
  ShowPrizeWon,
  RemoveTilesStart,
  RemoveTile,
  RemoveTilesEnd,
  ShowWinAmount,
  BonusCompleted,
};
ENUM_NAMES(CasualGameEvent, UpdateTimeRemaining, UpdateTotalScore, ShowFinalResults, TransitionToBonusFinished,
           ShowInstructions, ShowEasterEgg, ShowPrizeWon, RemoveTilesStart, RemoveTile, RemoveTilesEnd, ShowWinAmount,
           BonusCompleted)

/// The default bodies are a game without values of its own.
class IGameSpecificCasualGameModel {
 public:
  virtual ~IGameSpecificCasualGameModel() = default;
  virtual void Init() {}
  virtual void UpdateCommonEventParams(sequencer::EventParams&) const {}
};

/// The last threshold that the score reaches; -1 when it reaches none.
int GetPrizeTier(std::span<const Decimal> thresholds, Decimal score);

/// The clock and the score, which every event of the game carries.
class CasualGameModel final : public games::IGameEngineModel {
 public:
  using Dependencies = Uses<bonus::BasicPickerModel, sequencer::ICommonEventParamsFactory, sequencer::ViewLookup>;

  INJECT(CasualGameModel(Dependencies services, const CasualGameConfig& config, IGameSpecificCasualGameModel& game,
                         sequencer::IEventExecutor& events))
      : services_(services), config_(config), game_(game), events_(events) {}

  void Init() override;
  /// Rounded up, and never negative.
  int WholeSecondsRemaining() const;
  std::shared_ptr<sequencer::EventParams> GetCommonEventParams() const;
  /// Raises an event with the common parameters and those that `overlay` sets.
  TaskHandle Raise(sequencer::EventName event, const sequencer::EventParamsOverlay& overlay = {}) const;
  /// The same, with the object's path as `Target`.
  TaskHandle Raise(sequencer::EventName event, const GameObject& target,
                   const sequencer::EventParamsOverlay& overlay = {}) const;

  float secondsRemaining = 0;
  bool timeFrozen = false;
  Decimal totalScore;

 private:
  Dependencies services_;
  const CasualGameConfig& config_;
  IGameSpecificCasualGameModel& game_;
  sequencer::IEventExecutor& events_;
};

}  // namespace velkor::casual
