/*
 * Pairs the members of the saga structs with the names under which the reflection layer knows
 * them. A struct that holds another relies on the nested one's overload, so `SagaState` reaches
 * `CompleteDifficultyData` through its zone and that zone's completed nodes. The strings are a
 * contract with the data outside the program; a member can be renamed without touching them.
 */
#include "meta/saga/model/saga_state.h"

#include "base/reflect/fields.h"

namespace velkor::meta {

void Describe(Fields& f, CompleteDifficultyData& d) { f("TotalAward", d.totalAward)("StarRating", d.starRating); }

void Describe(Fields& f, SagaZoneNodeState& n) {
  f("HighScore", n.highScore)("CompletedDifficulties", n.completedDifficulties);
}

void Describe(Fields& f, SagaZoneState& s) {
  f("SagaZoneId", s.sagaZoneId)("CurrentSagaZoneNodeId", s.currentSagaZoneNodeId)("CompletedNodes", s.completedNodes);
}

void Describe(Fields& f, SagaStats& s) { f("NumCompletedDifficulties", s.numCompletedDifficulties); }

void Describe(Fields& f, SagaState& s) { f("CurrentZone", s.currentZone)("Stats", s.stats); }

void Describe(Fields& f, SagaChallengeCompleteAwardBetUpBonusGemAward& g) {
  f("Premium", g.premium)("PremiumSilver", g.premiumSilver)("PremiumGold", g.premiumGold);
}

// `betUpBonusGemAward` is optional in the struct, which keeps a missing award distinct from one
// with three zero amounts.
void Describe(Fields& f, CompletedSagaQuestAwardData& a) {
  f("Score", a.score)("AwardEvent", a.awardEvent)("TotalSpinsUsed", a.totalSpinsUsed)("SpinsLeft", a.spinsLeft);
  f("AverageBetActual", a.averageBetActual)("CompletionAward", a.completionAward);
  f("SpeedBonusCoinAward", a.speedBonusCoinAward)("BetUpBonusCoinAward", a.betUpBonusCoinAward);
  f("BetUpBonusGemAward", a.betUpBonusGemAward);
}

void Describe(Fields& f, CompletedSagaQuestData& c) { f("Award", c.award); }

void Describe(Fields& f, FailedSagaQuestData& q) {
  f("TotalSpinsUsed", q.totalSpinsUsed)("TotalCoinsIn", q.totalCoinsIn);
  f("DifficultyMultiplier", q.difficultyMultiplier)("AverageBet", q.averageBet);
}

}  // namespace velkor::meta
