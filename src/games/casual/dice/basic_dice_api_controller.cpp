/*
 * Turns a roll request into the JSON body of the post; "CHEAT" is there only when a cheat is set.
 */
#include "games/casual/dice/basic_dice_api_controller.h"

namespace velkor::games {

Json RollRequest::ToJson() const {
  Json body =
      Json::Object({{"Amount", amount}, {"CurrencyType", EnumName(currencyType)}, {"DiceCostTier", diceCostTier}});
  if (cheat) body.Set("CHEAT", *cheat);
  return body;
}

}  // namespace velkor::games
