#pragma once

#include "games/bonus/engine/bonus_game_model.h"

#include <vector>

namespace velkor::bonus {

/// One choice, as the games pass it around.
struct BonusGameChoice {
  /// With its first award, or none.
  static BonusGameChoice From(const BonusGameStateChoice& choice) {
    return {choice.choiceId, choice.awards.empty() ? Award() : choice.awards.front()};
  }
  bool operator==(const BonusGameChoice&) const = default;

  int choiceId = 0;
  Award award;
};

/// Which choice a round stands for. The interactive picker binds a class of its own.
class BonusGameChoices {
 public:
  using List = std::vector<BonusGameChoice>;

  INJECT(BonusGameChoices(const BonusGameModel& model)) : model_(model) {}
  virtual ~BonusGameChoices() = default;

  /// What touching this index gives. The index counts only in an interactive round; there, one out of range throws a
  /// `ConfigException`.
  virtual BonusGameChoice GetCurrent(int selectedIndex) const;
  /// Of all played rounds.
  virtual List GetCumulative() const { return ChoicesOf(model_.GetRoundsPlayed()); }
  /// Of the current stage's selected rounds, played or not.
  virtual List GetAllForCurrentStage() const { return ChoicesOf(model_.GetSelectedRoundsForCurrentStage()); }

  /// Those made in the current stage, for a game that is opened again.
  List GetSelectedBonusGameChoicesForRecovery() const;
  /// What the player has missed in the current stage: the first choice of each unselected round.
  List GetUnselectedForCurrentStage() const;

 protected:
  /// The choice at this index of the current round.
  BonusGameChoice GetOffered(int index) const;

  const BonusGameModel& model_;

 private:
  static List ChoicesOf(const BonusGameModel::Rounds& rounds);
};

}  // namespace velkor::bonus
