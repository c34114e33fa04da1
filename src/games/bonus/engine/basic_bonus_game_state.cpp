/*
 * Names the JSON fields of a bonus game's state, checks a received state and works out amounts and
 * progress from it. A stage's selected indices lead to its rounds, and a round's to its choices,
 * while the progress record counts finished stages and the rounds within the current one.
 * `Validate` holds these indices and counters against the lists they point into, so it belongs
 * before any code that follows them.
 */
#include "games/bonus/engine/basic_bonus_game_state.h"

#include "base/exceptions.h"
#include "base/reflect/fields.h"

#include <algorithm>

namespace velkor::bonus {

namespace {

void Require(bool holds, std::string_view problem) {
  if (!holds) throw UnexpectedResponseException(fmt::format("The bonus game's state {}.", problem));
}

bool AreBelow(const std::vector<int>& indices, size_t size) {
  // A negative index fails the first test, and `std::cmp_less` compares signed with unsigned
  // without a conversion. An empty list passes, as it must for a round that still waits for a
  // choice.
  return std::ranges::all_of(indices, [size](int index) { return index >= 0 && std::cmp_less(index, size); });
}

}  // namespace

void Describe(Fields& f, BonusGameStateRound& r) {
  f("Selected", r.selected)("SelectedChoiceIndices", r.selectedChoiceIndices)("CumulativeAward", r.cumulativeAward);
  f("CumulativeAwardBreakdown", r.cumulativeAwardBreakdown)("Choices", r.choices);
}

void Describe(Fields& f, BonusGameStateStage& s) {
  f("StageKey", s.stageKey)("SelectedRoundIndices", s.selectedRoundIndices);
  f("IsAutoPlayRounds", s.isAutoPlayRounds)("Rounds", s.rounds);
}

void Describe(Fields& f, BonusGameProgressRecord& r) {
  f("BonusId", r.bonusId)("StagesPlayed", r.stagesPlayed)("RoundsPlayed", r.roundsPlayed)("StageState", r.stageState);
}

void Describe(Fields& f, BasicBonusGameData& d) { f("BonusGameState", d.bonusGameState)("Stages", d.stages); }

void Describe(Fields& f, BasicBonusGameState& s) {
  // The base's fields are described into the same `f`, so they lie beside the ones below and not
  // in a nested object.
  Describe(f, static_cast<games::BasicGameState&>(s));
  f("WagerPerLine", s.wagerPerLine)("BonusData", s.bonusData)("BonusAwardsTotal", s.bonusAwardsTotal);
  f("ResultCode", s.resultCode)("BonusId", s.bonusId)("BonusType", s.bonusType);
  f("CurrentStageKey", s.currentStageKey)("CurrentRoundId", s.currentRoundId)("BettingTierIndex", s.bettingTierIndex);
}

void Describe(Fields& f, BasicBonusGameAdvance& a) {
  f("Common", a.common)("BonusGame", a.bonusGame)("ReelSpinEvents", a.reelSpinEvents);
  f("ProgressivePools", a.progressivePools);
}

const BonusGameStateChoice& BonusGameStateRound::GetSelectedChoice() const {
  if (choices.empty()) throw std::invalid_argument("Could not get choices from round.");
  return choices.at(selectedChoiceIndices.empty() ? 0 : selectedChoiceIndices.front());
}

float BasicBonusGameState::GetWinRatio(const Decimal& chips) const {
  // Without this, a state with no wager would divide by zero and give infinity or NaN.
  if (wagerPerLine == 0) return 0;
  return static_cast<float>(chips.ToDouble() / wagerPerLine.ToDouble());
}

std::span<const int> BasicBonusGameState::GetStageEntries(std::span<const int> stageState, int stageIndex) const {
  const auto available = [&](int stage) {
    // The minimum keeps `subspan` and `first` within the span, where a larger count would be
    // undefined behaviour. A stage index outside the list throws from `at`.
    return std::min<size_t>(stageState.size(), Stages().at(stage).AdvanceCount());
  };
  // Skips what the earlier stages used, then cuts out this stage's share. With advance counts 3, 1
  // and 2 and the stage state 4, 0, 2, 1, 5, stage 1 gets the 1, and stage 2 gets only the 5, one
  // entry short.
  for (int stage = 0; stage < stageIndex; ++stage) stageState = stageState.subspan(available(stage));
  return stageState.first(available(stageIndex));
}

void BasicBonusGameState::Validate() const {
  Require(!Stages().empty(), "has no stages");
  for (const BonusGameStateStage& stage : Stages()) {
    Require(!stage.selectedRoundIndices.empty(), "has a stage with nothing to play");
    Require(AreBelow(stage.selectedRoundIndices, stage.rounds.size()), "selects a round that doesn't exist");
    for (const BonusGameStateRound& round : stage.rounds) {
      Require(AreBelow(round.selectedChoiceIndices, round.choices.size()), "selects a choice that doesn't exist");
    }
  }
  const BonusGameProgressRecord& record = Record();
  // Must come before the check of the rounds, which uses `stagesPlayed` as an unchecked index.
  Require(record.stagesPlayed >= 0 && record.stagesPlayed <= std::ssize(Stages()), "counts stages that don't exist");
  const bool isComplete = record.stagesPlayed == std::ssize(Stages());
  // In a current stage with 3 selected rounds, 0 to 2 may have been played, and 3 is refused. Once
  // all stages are played there is no current stage to measure against, so only a negative count
  // fails.
  Require(record.roundsPlayed >= 0 &&
              (isComplete || record.roundsPlayed < Stages()[record.stagesPlayed].SelectedRoundCount()),
          "counts rounds that don't exist");
}

Decimal SumOf(std::span<const Award> awards, AwardType type) {
  Decimal sum;
  for (const Award& award : awards) {
    if (award.type == type) sum += award.value;
  }
  return sum;
}

Decimal FirstValueOf(std::span<const Award> awards, AwardType type) {
  // Later awards of the type are ignored, unlike in `SumOf`: for two chip awards of 5 and 7 this
  // gives 5, and `SumOf` gives 12.
  const auto award = std::ranges::find(awards, type, &Award::type);
  return award == awards.end() ? Decimal() : award->value;
}

}  // namespace velkor::bonus
