#pragma once

#include "games/bonus/engine/bonus_game_progress.h"

#include <vector>

namespace velkor::bonus {

/// The server's state as far as the player has seen it. Results point into the state: don't keep them across an
/// advance.
class BonusGameModel {
 public:
  using Rounds = std::vector<const BonusGameStateRound*>;

  INJECT(BonusGameModel(const BonusGameStateSource& state, const BonusGameProgress& progress))
      : state_(state), progress_(progress) {}

  const BasicBonusGameState& State() const { return state_.Get(); }
  const BonusGameProgress& Progress() const { return progress_; }

  /// The last stage once the game is complete.
  int CurrentStageIndex() const;
  const BonusGameStateStage& CurrentStage() const { return State().Stages()[CurrentStageIndex()]; }
  /// The round to be played; the last one once the game is complete. Throws `std::logic_error` between a stage's last
  /// round and the next stage.
  const BonusGameStateRound& CurrentRound() const;
  /// The round played last; an empty one before the first.
  const BonusGameStateRound& LastSelectedRound() const;
  /// The unselected round shown last; an empty one before the first.
  const BonusGameStateRound& LastRevealedRound() const;

  // Of all stages so far, in order.
  Rounds GetRoundsPlayed() const;
  Rounds GetRoundsRevealed() const;

  Rounds GetSelectedRoundsForCurrentStage() const;
  Rounds GetUnselectedRoundsForCurrentStage() const;

  int StagesRemaining() const { return progress_.StagesRemaining(); }
  int RoundsRemaining() const { return CurrentStage().SelectedRoundCount() - progress_.RoundsPlayed(); }
  bool IsBonusGameComplete() const { return progress_.IsComplete(); }

  // These two follow the server's progress, not the player's.
  bool IsAutoPlayRounds() const;
  /// Whether the server waits for the player to choose.
  bool IsInteractive() const;

 private:
  Rounds Collect(Rounds (*ofStage)(const BonusGameStateStage&), int inCurrentStage) const;
  /// Null when the server's game is complete.
  const BonusGameStateStage* ServerStage() const;

  const BonusGameStateSource& state_;
  const BonusGameProgress& progress_;
};

}  // namespace velkor::bonus
