/*
 * Declares the controller that stands between the timed game and Crumbleton's grid and view. It
 * reads the grid through a const reference, so changes to the tower go through the view. Taps wait
 * in a queue, and the tasks started from it share one counter.
 */
#pragma once

#include "games/bonus/engine/bonus_game_progress.h"
#include "games/casual/crumbleton/crumbleton_grid.h"
#include "games/casual/timed/casual_game_controller.h"
#include "games/forward.h"

#include <deque>

namespace velkor::casual {

class CrumbletonView;

/// The player taps groups of like tiles until the tower is gone or the time is up.
class CrumbletonController final : public IGameSpecificCasualGameController {
 public:
  using Dependencies = Uses<bonus::BonusGameStateSource, CasualGameConfig>;

  INJECT(CrumbletonController(Dependencies services, CasualGameModel& model, CasualGamePrizes& prizes,
                              const CrumbletonGrid& grid, CrumbletonView& view, CoroutineRunner& runner));

  Task<> CoIntro() override;
  void PlayCasualGame() override;
  // Tiles leave the grid only after their removal has been shown, so this stays false until then.
  bool IsGameOver() const override { return grid_.GetMaxRowCount() == 0; }
  /// Starts one queued tap.
  void UpdateCasualGame() override;
  void StopCasualGame() override;
  Task<> CoShowFinalResults() override;

 private:
  Task<> CoProcessGridTilePicked(int tile);
  Task<> CoProcessNoMatchesLeft();
  Task<> CoProcessBonusComplete();
  Task<> CoScoreAndRemove(CrumbletonGrid::Tiles tiles, int score);

  Dependencies services_;
  CasualGameModel& model_;
  CasualGamePrizes& prizes_;
  const CrumbletonGrid& grid_;
  CrumbletonView& view_;
  CoroutineRunner& runner_;
  std::deque<int> pickedTiles_;
  int picksInProgress_ = 0;
  // Members are destroyed in reverse order, so the tasks and this subscription go before the queue
  // and the counter that they use.
  Subscription picked_;
  TaskScope tasks_;
};

}  // namespace velkor::casual
