/*
 * Answers which stage and round the game stands at, by combining the stages held in the state with
 * two positions. The local progress tells what has been shown to the player, and the state's
 * record tells what has been committed. Most queries follow the progress, while the auto-play and
 * interactive checks follow the record. Round lists hold pointers into the state, so they must not
 * be kept once its stages change.
 */
#include "games/bonus/engine/bonus_game_model.h"

#include "base/containers/collections.h"

namespace velkor::bonus {

namespace {

// Follows the order of the selected indices, which is the playing order. An index outside the
// stage's rounds throws.
BonusGameModel::Rounds SelectedRounds(const BonusGameStateStage& stage) {
  BonusGameModel::Rounds rounds;
  for (const int index : stage.selectedRoundIndices) rounds.push_back(&stage.rounds.at(index));
  return rounds;
}

BonusGameModel::Rounds UnselectedRounds(const BonusGameStateStage& stage) {
  BonusGameModel::Rounds rounds;
  for (int index = 0; index < std::ssize(stage.rounds); ++index) {
    if (!Contains(stage.selectedRoundIndices, index)) rounds.push_back(&stage.rounds[index]);
  }
  return rounds;
}

const BonusGameStateRound& LastOf(const BonusGameModel::Rounds& rounds) {
  // A static empty round, so that a reference can be returned before anything is played.
  static const BonusGameStateRound kNone;
  return rounds.empty() ? kNone : *rounds.back();
}

}  // namespace

// Once the last stage is done the progress can point past the end; with 2 stages and a current
// stage of 2 the index stays at 1.
int BonusGameModel::CurrentStageIndex() const {
  return std::min(progress_.CurrentStage(), static_cast<int>(State().Stages().size()) - 1);
}

const BonusGameStateRound& BonusGameModel::CurrentRound() const {
  const BonusGameStateStage& stage = CurrentStage();
  const int played = progress_.RoundsPlayed();
  // Checked before the completion test below, so it applies to a complete game too.
  if (played >= stage.SelectedRoundCount()) throw std::logic_error(fmt::format("Invalid rounds played '{}'.", played));
  return stage.GetSelectedRound(IsBonusGameComplete() ? stage.SelectedRoundCount() - 1 : played);
}

const BonusGameStateRound& BonusGameModel::LastSelectedRound() const { return LastOf(GetRoundsPlayed()); }
const BonusGameStateRound& BonusGameModel::LastRevealedRound() const { return LastOf(GetRoundsRevealed()); }

BonusGameModel::Rounds BonusGameModel::GetRoundsPlayed() const {
  return Collect(&SelectedRounds, progress_.RoundsPlayed());
}
BonusGameModel::Rounds BonusGameModel::GetRoundsRevealed() const {
  return Collect(&UnselectedRounds, progress_.RoundsRevealed());
}

BonusGameModel::Rounds BonusGameModel::GetSelectedRoundsForCurrentStage() const {
  return SelectedRounds(CurrentStage());
}
BonusGameModel::Rounds BonusGameModel::GetUnselectedRoundsForCurrentStage() const {
  return UnselectedRounds(CurrentStage());
}

// Earlier stages count in full and the current one up to the given number. With stages of 3 and 4
// rounds, a current stage of 1 and 2 rounds played, the result has 3 + 2 = 5 rounds. At a current
// stage of 2 no index matches, nothing is cut, and all 7 are returned.
BonusGameModel::Rounds BonusGameModel::Collect(Rounds (*ofStage)(const BonusGameStateStage&),
                                               int inCurrentStage) const {
  Rounds all;
  const std::vector<BonusGameStateStage>& stages = State().Stages();
  for (int index = 0; index <= CurrentStageIndex(); ++index) {
    Rounds rounds = ofStage(stages[index]);
    // The minimum keeps resize from growing the list, which would append null pointers that
    // callers dereference.
    if (index == progress_.CurrentStage()) rounds.resize(std::min<size_t>(rounds.size(), inCurrentStage));
    all.insert(all.end(), rounds.begin(), rounds.end());
  }
  return all;
}

// Null once the record has passed the last stage, which makes both checks below false.
const BonusGameStateStage* BonusGameModel::ServerStage() const {
  const BasicBonusGameState& state = State();
  const int index = state.Record().stagesPlayed;
  return index < std::ssize(state.Stages()) ? &state.Stages()[index] : nullptr;
}

bool BonusGameModel::IsAutoPlayRounds() const { return ServerStage() && ServerStage()->isAutoPlayRounds; }

bool BonusGameModel::IsInteractive() const {
  const BonusGameStateStage* stage = ServerStage();
  // The round is interactive while the state holds no selected choice for it, so the player's
  // touch has to decide.
  return stage && stage->GetSelectedRound(State().Record().roundsPlayed).selectedChoiceIndices.empty();
}

}  // namespace velkor::bonus
