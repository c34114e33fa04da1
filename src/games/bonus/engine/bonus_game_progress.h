#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/bonus/engine/basic_bonus_game_state.h"

#include <optional>
#include <string>

namespace velkor::bonus {

/// The state of this context's game; each advance replaces it. A part of a combined game sees only its own stages.
using BonusGameStateSource = ISource<BasicBonusGameState>;

/// How much of the state the player has seen. Starts where the server stands at first use; the game moves it on.
class BonusGameProgress {
 public:
  INJECT(BonusGameProgress(const BonusGameStateSource& state)) : state_(state) {}

  int CurrentStage() const { return Get().stagesPlayed; }
  int RoundsPlayed() const { return Get().roundsPlayed; }
  /// Unselected rounds of the current stage that have been shown.
  int RoundsRevealed() const { return Get().roundsRevealed; }
  /// Empty once the game is complete.
  std::optional<std::string> CurrentStageKey() const;

  int StagesRemaining() const { return static_cast<int>(state_.Get().Stages().size()) - CurrentStage(); }
  int RoundsRemaining() const { return Stage().SelectedRoundCount() - RoundsPlayed(); }
  bool IsComplete() const { return StagesRemaining() < 1; }
  bool AreAllRevealed() const { return RoundsRevealed() >= std::ssize(Stage().rounds) - Stage().SelectedRoundCount(); }

  void AdvanceRound() { ++Get().roundsPlayed; }
  void AdvanceStage() { counters_ = Counters{.stagesPlayed = CurrentStage() + 1}; }
  void Reveal() { ++Get().roundsRevealed; }
  void Reset() { counters_ = Counters(); }

 private:
  struct Counters {
    int stagesPlayed = 0, roundsPlayed = 0, roundsRevealed = 0;
  };

  Counters& Get() const;
  /// An empty one once the game is complete.
  const BonusGameStateStage& Stage() const;

  const BonusGameStateSource& state_;
  mutable std::optional<Counters> counters_;
};

}  // namespace velkor::bonus
