#pragma once

#include "base/json/json.h"
#include "games/core/award.h"
#include "games/core/game_state.h"
#include "games/core/spins/reel_spin_events.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

/// The server's state of a bonus game of any kind. It is decided in advance; the client reveals it round by round.
namespace velkor::bonus {

using games::Award;
using games::AwardType;
using BonusGameStateChoice = games::Choice;

struct BonusGameStateRound {
  bool selected = false;
  std::vector<int> selectedChoiceIndices;  // empty while the server waits for the player to choose
  std::vector<Award> cumulativeAward, cumulativeAwardBreakdown;  // up to and including this round
  std::vector<BonusGameStateChoice> choices;

  /// The first selected one, or else the first. Throws `std::invalid_argument` for a round without choices.
  const BonusGameStateChoice& GetSelectedChoice() const;
};
void Describe(Fields& f, BonusGameStateRound& r);

struct BonusGameStateStage {
  std::string stageKey;
  std::vector<int> selectedRoundIndices;  // the rounds that are played, in order
  bool isAutoPlayRounds = false;
  std::vector<BonusGameStateRound> rounds;

  int SelectedRoundCount() const { return static_cast<int>(selectedRoundIndices.size()); }
  /// The round that is played at this position. Throws `std::out_of_range`.
  const BonusGameStateRound& GetSelectedRound(int position) const {
    return rounds.at(selectedRoundIndices.at(position));
  }
  /// How many advances complete the stage. Each adds one entry to the stage state.
  int AdvanceCount() const { return isAutoPlayRounds ? 1 : SelectedRoundCount(); }
};
void Describe(Fields& f, BonusGameStateStage& s);

/// How far the server has come.
struct BonusGameProgressRecord {
  std::string bonusId;
  int stagesPlayed = 0;
  int roundsPlayed = 0;         // in the current stage
  std::vector<int> stageState;  // what the player touched: one entry for each advance so far
};
void Describe(Fields& f, BonusGameProgressRecord& r);

struct BasicBonusGameData {
  BonusGameProgressRecord bonusGameState;
  std::vector<BonusGameStateStage> stages;
};
void Describe(Fields& f, BasicBonusGameData& d);

struct BasicBonusGameState : games::BasicGameState {
  Decimal wagerPerLine;
  BasicBonusGameData bonusData;
  std::vector<Award> bonusAwardsTotal;
  int resultCode = 0;
  std::string bonusId, bonusType, currentStageKey, currentRoundId;
  int bettingTierIndex = 0;

  const std::vector<BonusGameStateStage>& Stages() const { return bonusData.stages; }
  const BonusGameProgressRecord& Record() const { return bonusData.bonusGameState; }
  /// The chips divided by the wager; 0 without a wager.
  float GetWinRatio(const Decimal& chips) const;
  /// The entries of a stage state that belong to one stage; fewer when the list is short.
  std::span<const int> GetStageEntries(std::span<const int> stageState, int stageIndex) const;
  /// Throws an `UnexpectedResponseException` for a state without stages, or with an index or counter out of range.
  void Validate() const;
};
void Describe(Fields& f, BasicBonusGameState& s);

struct BasicBonusGameAdvance {
  std::optional<network::CommonResponseBlock> common;
  std::optional<BasicBonusGameState> bonusGame;  // not needed in the reply that closes the game
  games::ReelSpinEvents reelSpinEvents;
  Json progressivePools;
};
void Describe(Fields& f, BasicBonusGameAdvance& a);

/// The sum of the awards of one type.
Decimal SumOf(std::span<const Award> awards, AwardType type);
/// The value of the first award of one type; 0 when there is none.
Decimal FirstValueOf(std::span<const Award> awards, AwardType type);

}  // namespace velkor::bonus
