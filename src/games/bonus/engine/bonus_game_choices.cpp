/*
 * Turns the model's rounds into the choices that the games show, one choice for each round. A
 * round's outcome comes either from the index the player touched or from the selection already
 * stored in the state, and the model decides which of the two holds.
 */
#include "games/bonus/engine/bonus_game_choices.h"

#include "base/exceptions.h"

namespace velkor::bonus {

BonusGameChoice BonusGameChoices::GetCurrent(int selectedIndex) const {
  if (model_.IsInteractive()) return GetOffered(selectedIndex);
  // During auto-play the round that counts is the one played last; otherwise it is the one about
  // to be played.
  const BonusGameStateRound& round = model_.IsAutoPlayRounds() ? model_.LastSelectedRound() : model_.CurrentRound();
  return BonusGameChoice::From(round.GetSelectedChoice());
}

BonusGameChoice BonusGameChoices::GetOffered(int index) const {
  const std::vector<BonusGameStateChoice>& choices = model_.CurrentRound().choices;
  if (index < 0 || index >= std::ssize(choices)) throw ConfigException(fmt::format("Index {} is out of range.", index));
  return BonusGameChoice::From(choices[index]);
}

BonusGameChoices::List BonusGameChoices::GetSelectedBonusGameChoicesForRecovery() const {
  BonusGameModel::Rounds rounds = model_.GetSelectedRoundsForCurrentStage();
  // With five selected rounds and two played, the first two are returned. A complete game keeps
  // the whole list.
  if (!model_.IsBonusGameComplete()) rounds.resize(std::min<size_t>(rounds.size(), model_.Progress().RoundsPlayed()));
  return ChoicesOf(rounds);
}

BonusGameChoices::List BonusGameChoices::GetUnselectedForCurrentStage() const {
  List choices;
  for (const BonusGameStateRound* round : model_.GetUnselectedRoundsForCurrentStage()) {
    // A round without choices is skipped, so the list can be shorter than the number of unselected
    // rounds.
    if (!round->choices.empty()) choices.push_back(BonusGameChoice::From(round->choices.front()));
  }
  return choices;
}

BonusGameChoices::List BonusGameChoices::ChoicesOf(const BonusGameModel::Rounds& rounds) {
  List choices;
  for (const BonusGameStateRound* round : rounds) choices.push_back(BonusGameChoice::From(round->GetSelectedChoice()));
  return choices;
}

}  // namespace velkor::bonus
