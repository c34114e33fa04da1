#pragma once

#include "base/decimal.h"
#include "base/forward.h"
#include "base/json/json.h"
#include "server/bonus/bonus_rules.h"
#include "server/slots/wins.h"

#include <optional>
#include <span>
#include <string>
#include <vector>

namespace velkor::server {

/// One bonus game of a player, from the spin that won it until it is closed. It knows nothing of balances or requests.
struct BonusGame {
  struct Round {
    std::vector<BonusPrize> choices;  // each with at most one amount of chips
    std::optional<int> selected;      // empty until the player has chosen
  };
  struct Stage {
    std::string key;
    bool isAutoPlay = false;
    int roundsToPlay = 0;  // the first ones
    std::vector<Round> rounds;
  };
  /// Chips are in units of the bet multiplier.
  struct Totals {
    Pay chips = 0, jackpotChips = 0, premium = 0, loyalty = 0;
  };

  /// `forced` are the ids of the prizes for the first rounds that the server decides. Throws a `ConfigException` for
  /// one that its round doesn't offer.
  static BonusGame Draw(const BonusRules& rules, Random& random, std::span<const int> forced = {});

  bool IsFinished() const { return stagesPlayed >= std::ssize(stages); }
  /// Plays the next round, or a whole stage that plays itself. False, with nothing changed, unless `newStageState` is
  /// the present one with one more entry, and the choice is the one that this entry stands for.
  bool Advance(int choiceId, const std::vector<int>& newStageState);
  /// The same for a player who touches the options in their order.
  void AdvanceByItself();

  /// What the rounds played so far have won.
  Totals Won() const;
  /// The state for the client, without its bet tier.
  Json ToReply() const;

  std::string id, trigger;
  Decimal betMultiplier;
  std::vector<Stage> stages;
  int stagesPlayed = 0, roundsPlayed = 0;
  std::vector<int> stageState;

 private:
  /// Empty for an option that can't be touched now.
  std::optional<int> ExpectedChoiceId(int index) const;
};
void Describe(Fields& f, BonusGame::Round& r);
void Describe(Fields& f, BonusGame::Stage& s);
void Describe(Fields& f, BonusGame& g);

}  // namespace velkor::server
