/*
 * Maps awards and choices to named document fields, and finds the single multiplier by scanning
 * the awards of all choices together.
 */
#include "games/core/award.h"

#include "base/reflect/fields.h"

#include <stdexcept>

namespace velkor::games {

void Describe(Fields& f, Award& a) { f("Type", a.type)("Id", a.id)("Value", a.value); }
void Describe(Fields& f, Choice& c) { f("ChoiceId", c.choiceId)("Awards", c.awards); }

Decimal GetAwardedMultiplier(const std::vector<Choice>& choices) {
  const Award* multiplier = nullptr;
  for (const Choice& choice : choices) {
    for (const Award& award : choice.awards) {
      if (award.type != AwardType::Multiplier) continue;
      if (multiplier) throw std::invalid_argument("More than one multiplier awarded.");
      // The pointer doubles as the found flag, so a second multiplier throws even when its value
      // is equal.
      multiplier = &award;
    }
  }
  if (!multiplier) throw std::invalid_argument("No multipliers awarded.");
  return multiplier->value;
}

}  // namespace velkor::games
