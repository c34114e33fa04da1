#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/fields.h"

#include <string>
#include <vector>

namespace velkor::server {

/// What a choice gives. README.md describes the keys.
struct BonusPrize {
  int id = 0;
  int weight = 1;
  std::vector<int> chips;  // one of them, times the bet multiplier
  int multiplier = 0, rounds = 0, points = 0, premium = 0, loyalty = 0;
  std::string jackpot;  // the chips come from this pool
  bool isLast = false;
};
void Describe(Fields& f, BonusPrize& p);

enum class StageKind {
  Pick,    // the prizes are shuffled, one round each; the first ones are played
  Spin,    // each round offers all prizes, and the server selects one
  Choose,  // each round offers all prizes, and the player selects one
};
ENUM_NAMES(StageKind, Pick, Spin, Choose)

struct BonusStageRules {
  std::string key;
  StageKind kind = StageKind::Pick;
  int rounds = 1;
  bool autoPlay = false;
  std::vector<BonusPrize> prizes;
};
void Describe(Fields& f, BonusStageRules& s);

/// One bonus game of a slot machine, and what triggers it.
struct BonusRules {
  std::string trigger = "BonusGame";  // the type of its spin event
  std::string symbol;
  std::vector<int> count;  // of that symbol: [least] or [least, most]
  double chance = 1;
  std::vector<BonusStageRules> stages;

  /// Throws a `JsonError` that names the first mistake.
  void Validate() const;
};
void Describe(Fields& f, BonusRules& r);

}  // namespace velkor::server
