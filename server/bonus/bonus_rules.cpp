/*
 * Ties the bonus rules to their JSON keys and checks them. Limits on a single field stand in the
 * Describe functions, and those that span fields or depend on the kind of stage in Validate, which
 * stops at the first mistake.
 */
#include "server/bonus/bonus_rules.h"

#include "base/reflect/field_rules.h"

namespace velkor::server {

namespace {

void Require(bool holds, std::string_view rule) {
  if (!holds) throw JsonError(std::string(rule));
}

}  // namespace

void Describe(Fields& f, BonusPrize& p) {
  f("Id", p.id)("Weight", p.weight)("Chips", p.chips, Positive)("Multiplier", p.multiplier, NotNegative);
  f("Rounds", p.rounds, NotNegative)("Points", p.points, NotNegative)("Premium", p.premium, NotNegative);
  f("Loyalty", p.loyalty, NotNegative)("Jackpot", p.jackpot, Names<"jackpot pool">)("IsLast", p.isLast);
}

void Describe(Fields& f, BonusStageRules& s) {
  f("Key", s.key, DefinesForAll<"stage">)("Kind", s.kind)("Rounds", s.rounds)("AutoPlay", s.autoPlay)("Prizes",
                                                                                                      s.prizes);
}

void Describe(Fields& f, BonusRules& r) {
  f("Trigger", r.trigger)("Symbol", r.symbol)("Count", r.count, NotNegative & NeverFalling);
  f("Chance", r.chance, Share)("Stages", r.stages);
}

void BonusRules::Validate() const {
  Require(!stages.empty(), "a game needs Stages");
  // Either both are given or neither.
  Require(symbol.empty() == count.empty(), "Symbol and Count go together");
  for (const BonusStageRules& stage : stages) {
    Require(stage.rounds > 0 && !stage.prizes.empty(), "a stage needs Rounds and Prizes");
    const bool isChosen = stage.kind == StageKind::Choose;
    // Its rounds have no selection when drawn, and a stage played in one move would leave them
    // without one.
    Require(!isChosen || !stage.autoPlay, "a Choose stage can't play itself");
    for (const BonusPrize& prize : stage.prizes) {
      // Drawing by weight relies on a positive total.
      Require(prize.weight > 0, "a Weight must be positive");
      Require(prize.rounds >= 0, "Rounds can't be negative");
      // Only the shuffle of a Pick stage adds awarded rounds.
      Require(stage.kind == StageKind::Pick || prize.rounds == 0, "only a Pick stage can award Rounds");
      // Later stages are drawn before the player chooses.
      Require(!isChosen || !prize.isLast, "the player's choice can't end the game");
    }
  }
}

}  // namespace velkor::server
