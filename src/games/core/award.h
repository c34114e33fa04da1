#pragma once

#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::games {

enum class AwardType { None, Chips, Loyalty, GLoyalty, Premium, Multiplier, Rounds, Points, ProgressiveChips };
ENUM_NAMES(AwardType, None, Chips, Loyalty, GLoyalty, Premium, Multiplier, Rounds, Points, ProgressiveChips)

/// One thing that a choice of a bonus game or of a slot feature awards.
struct Award {
  AwardType type = AwardType::None;
  std::string id;  // of the source, such as a jackpot pool
  Decimal value;
  bool operator==(const Award&) const = default;
};
void Describe(Fields& f, Award& a);

struct Choice {
  int choiceId = 0;
  std::vector<Award> awards;
};
void Describe(Fields& f, Choice& c);

/// The value of the one `Multiplier` award among these choices. Throws `std::invalid_argument` for none or several.
Decimal GetAwardedMultiplier(const std::vector<Choice>& choices);

}  // namespace velkor::games
