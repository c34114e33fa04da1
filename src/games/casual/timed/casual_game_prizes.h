#pragma once

#include "base/async/task_loop.h"
#include "games/casual/timed/casual_game_model.h"
#include "games/forward.h"

namespace velkor::casual {

/// Keeps the score, announces each prize that it reaches, and in the end picks the option of the best one.
class CasualGamePrizes {
 public:
  using Dependencies = Uses<bonus::BasicPickerController, bonus::BasicPickerModel>;

  INJECT(CasualGamePrizes(Dependencies services, const CasualGameConfig& config, CasualGameModel& model,
                          CoroutineRunner& runner))
      : services_(services), config_(config), model_(model), tasks_(runner) {}

  /// The model has the new score when this returns.
  void AddScore(int winAmount) { tasks_.Start(CoUpdateTotalScore(winAmount)); }
  void ShowWinAmount(const GameObject& at, int winAmount) const;
  /// A score below all thresholds gets the lowest prize.
  Task<> CoShowFinalResults(bool winsTopPrize);

 private:
  Task<> CoUpdateTotalScore(int winAmount);

  Dependencies services_;
  const CasualGameConfig& config_;
  CasualGameModel& model_;
  int prizesShown_ = 0;
  TaskScope tasks_;
};

}  // namespace velkor::casual
