/*
 * Keeps the player's position apart from the server's: the counters are copied from the state's
 * record once, at the first read, and a state replaced later doesn't change them.
 */
#include "games/bonus/engine/bonus_game_progress.h"

namespace velkor::bonus {

std::optional<std::string> BonusGameProgress::CurrentStageKey() const {
  return IsComplete() ? std::nullopt : std::optional(Stage().stageKey);
}

BonusGameProgress::Counters& BonusGameProgress::Get() const {
  if (counters_) return *counters_;
  const BasicBonusGameState& state = state_.Get();
  const BonusGameProgressRecord& record = state.Record();
  // IsComplete() would call Get() again while counters_ is still empty, so the test is made on the
  // record itself.
  const bool isComplete = record.stagesPlayed >= std::ssize(state.Stages());
  counters_ = Counters{.stagesPlayed = record.stagesPlayed, .roundsPlayed = isComplete ? 0 : record.roundsPlayed};
  return *counters_;
}

const BonusGameStateStage& BonusGameProgress::Stage() const {
  static const BonusGameStateStage kEndOfGame;
  return IsComplete() ? kEndOfGame : state_.Get().Stages()[CurrentStage()];
}

}  // namespace velkor::bonus
