/*
 * Derives the amounts that a bonus game shows from the rounds its model reports, and keeps no
 * totals of its own. Running totals are looked up in the last round's cumulative lists, while the
 * amounts of a single round are added up from its selected choices. Amounts per key take in the
 * selected choices whose id `keys_` maps to that key, and `GetWinners` ranks the keys by them.
 */
#include "games/bonus/engine/bonus_game_award_calculator.h"

#include "games/bonus/engine/choice_key_map.h"

namespace velkor::bonus {

namespace {

// Merges the awards of several choices: values 5 and 7 with the ids "" and "b" give 12 with the id
// "b". When nothing is selected, or nothing of this type, the value stays 0 and the id empty.
Award CombineSelected(const BonusGameStateRound& round, AwardType type) {
  Award combined{type, {}, {}};
  for (const int index : round.selectedChoiceIndices) {
    for (const Award& award : round.choices.at(index).awards) {
      if (award.type != type) continue;
      combined.value += award.value;
      if (combined.id.empty()) combined.id = award.id;
    }
  }
  return combined;
}

}  // namespace

Decimal BonusGameAwardCalculator::GetCumulativeAwards(AwardType type) const {
  return FirstValueOf(model_.LastSelectedRound().cumulativeAward, type);
}

Decimal BonusGameAwardCalculator::GetCumulativeAwardsBreakdown(AwardType type) const {
  return FirstValueOf(model_.LastSelectedRound().cumulativeAwardBreakdown, type);
}

Award BonusGameAwardCalculator::GetCurrentAward(AwardType type) const {
  return CombineSelected(model_.LastSelectedRound(), type);
}

Award BonusGameAwardCalculator::GetCurrentRevealedAward(AwardType type) const {
  return CombineSelected(model_.LastRevealedRound(), type);
}

Decimal BonusGameAwardCalculator::GetCumulativeAwardsForChoiceKey(AwardType type, std::string_view key) const {
  return SumForKey(model_.GetRoundsPlayed(), type, key);
}

Decimal BonusGameAwardCalculator::GetCurrentAwardsForChoiceKey(AwardType type, std::string_view key) const {
  // The braces make a list of one round, so that `SumForKey` serves a single round as well as all
  // played ones.
  return SumForKey({&model_.LastSelectedRound()}, type, key);
}

Decimal BonusGameAwardCalculator::GetCurrentRevealedAwardsForChoiceKey(AwardType type, std::string_view key) const {
  return SumForKey({&model_.LastRevealedRound()}, type, key);
}

Decimal BonusGameAwardCalculator::SumForKey(const BonusGameModel::Rounds& rounds, AwardType type,
                                            std::string_view key) const {
  Decimal sum;
  for (const BonusGameStateRound* round : rounds) {
    for (const int index : round->selectedChoiceIndices) {
      const BonusGameStateChoice& choice = round->choices.at(index);
      // Different choice ids can share a key, and their awards are then added together.
      if (keys_.GetChoiceKey(choice.choiceId) == key) sum += SumOf(choice.awards, type);
    }
  }
  return sum;
}

std::vector<std::string> BonusGameAwardCalculator::GetWinners(AwardType type) const {
  std::vector<std::string> winners;
  Decimal highest;
  // With totals of 5, 8 and 8 for the keys A, B and C, A opens the list, B clears it and C joins
  // B. The first key enters whatever its amount, so when all totals are 0, every key wins.
  for (std::string& key : keys_.GetChoiceKeys()) {
    const Decimal amount = GetCumulativeAwardsForChoiceKey(type, key);
    if (!winners.empty() && amount < highest) continue;
    if (amount > highest) winners.clear();
    highest = amount;
    winners.push_back(std::move(key));
  }
  return winners;
}

OrderedMap<int, Decimal> BonusGameAwardCalculator::GetChoiceIdAwardsForType(AwardType type) const {
  OrderedMap<int, Decimal> awards;
  for (const BonusGameStateStage& stage : model_.State().Stages()) {
    for (const BonusGameStateRound& round : stage.rounds) {
      for (const BonusGameStateChoice& choice : round.choices) {
        // The test keeps a later occurrence from overwriting the first: if id 7 awards 10 in one
        // round and 20 in a later one, it stays at 10. The loops cover all rounds, also those that
        // are never played.
        if (!awards.Contains(choice.choiceId)) awards[choice.choiceId] = SumOf(choice.awards, type);
      }
    }
  }
  return awards;
}

OrderedMap<std::string, int> BonusGameAwardCalculator::CountKeys(const BonusGameModel::Rounds& rounds) const {
  OrderedMap<std::string, int> counts;
  for (const BonusGameStateRound* round : rounds) {
    // Goes through `choices` and not the selected indices: a round that offers A twice and B once
    // adds 2 and 1, whichever was picked.
    for (const BonusGameStateChoice& choice : round->choices) ++counts[keys_.GetChoiceKey(choice.choiceId)];
  }
  return counts;
}

}  // namespace velkor::bonus
