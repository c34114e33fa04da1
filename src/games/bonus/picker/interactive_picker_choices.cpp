/*
 * Lists one choice for each round played, taken by the touched index.
 */
#include "games/bonus/picker/interactive_picker_choices.h"

#include "games/bonus/engine/i_bonus_game_host.h"

namespace velkor::bonus {

BonusGameChoices::List InteractivePickerChoices::GetCumulative() const {
  const std::vector<int> touched = host_.GetStageState();
  List choices;
  for (const BonusGameStateRound* round : model_.GetRoundsPlayed()) {
    // The number of choices collected so far is the round's index: with touched {2, 0}, round 0
    // takes choice 2, round 1 takes choice 0, and round 2 gets -1 and so the server's selection.
    const int index = choices.size() < touched.size() ? touched[choices.size()] : -1;
    const bool isUsable = index >= 0 && index < std::ssize(round->choices);
    choices.push_back(BonusGameChoice::From(isUsable ? round->choices[index] : round->GetSelectedChoice()));
  }
  return choices;
}

}  // namespace velkor::bonus
