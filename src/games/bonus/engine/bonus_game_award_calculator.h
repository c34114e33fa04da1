#pragma once

#include "base/containers/ordered_map.h"
#include "games/bonus/engine/bonus_game_model.h"
#include "games/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::bonus {

/// The amounts that a bonus game shows. "Current" is the round played last, "revealed" the unselected round shown last.
/// What isn't there is 0.
class BonusGameAwardCalculator {
 public:
  INJECT(BonusGameAwardCalculator(const BonusGameModel& model, const ChoiceKeyMap& keys))
      : model_(model), keys_(keys) {}

  /// The running total.
  Decimal GetCumulativeAwards(AwardType type) const;
  /// With its jackpots.
  Decimal GetCumulativeChips() const {
    return GetCumulativeAwards(AwardType::Chips) + GetCumulativeAwards(AwardType::ProgressiveChips);
  }
  Decimal GetCumulativeAwardsBreakdown(AwardType type) const;
  /// The sum of the round's selected awards of that type, with the first id among them.
  Award GetCurrentAward(AwardType type) const;
  Award GetCurrentRevealedAward(AwardType type) const;

  // The same for the selected choices of one key.
  Decimal GetCumulativeAwardsForChoiceKey(AwardType type, std::string_view key) const;
  Decimal GetCurrentAwardsForChoiceKey(AwardType type, std::string_view key) const;
  Decimal GetCurrentRevealedAwardsForChoiceKey(AwardType type, std::string_view key) const;

  /// The keys that share the highest total, in the order of the document.
  std::vector<std::string> GetWinners(AwardType type) const;
  /// For every choice id of the game, what its first occurrence awards.
  OrderedMap<int, Decimal> GetChoiceIdAwardsForType(AwardType type) const;

  // How often each key was offered, selected or not: in all played rounds; in the last one.
  OrderedMap<std::string, int> GetRevealedChoiceKeyCounts() const { return CountKeys(model_.GetRoundsPlayed()); }
  OrderedMap<std::string, int> GetCurrentRoundRevealedChoiceKeyCounts() const {
    return CountKeys({&model_.LastSelectedRound()});
  }

 private:
  Decimal SumForKey(const BonusGameModel::Rounds& rounds, AwardType type, std::string_view key) const;
  OrderedMap<std::string, int> CountKeys(const BonusGameModel::Rounds& rounds) const;

  const BonusGameModel& model_;
  const ChoiceKeyMap& keys_;
};

}  // namespace velkor::bonus
