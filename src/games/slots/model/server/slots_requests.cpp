/*
 * Writes the JSON bodies of spin and tumble requests. Optional values are left out when absent,
 * not sent as null.
 */
#include "games/slots/model/server/slots_requests.h"

#include "base/json/json.h"

namespace velkor::slots {

Json SpinRequest::ToJson() const {
  Json body = Json::Object({{"CLP", Json::Array({clp.totalBet, clp.costToPlay, clp.betMultiplier})}});
  if (cheat) body.Set("CHEAT", *cheat);
  if (jackpotCheat) body.Set("JACKPOT_CHEAT", *jackpotCheat);
  if (consumableId) body.Set("CID", *consumableId);
  return body;
}

Json TumbleRequest::ToJson() const {
  // Shares the spin's format; the jackpot cheat stays unset and so is never written.
  return SpinRequest{.clp = clp, .cheat = cheat, .consumableId = consumableId}.ToJson();
}

}  // namespace velkor::slots
