/*
 * Advances a bonus game on the server or fetches its state. Both calls hand `Send` a check that
 * runs `Validate` on the received state, so that an unusable one ends in an exception.
 */
#include "games/bonus/engine/bonus_game_api_controller.h"

#include "base/exceptions.h"

namespace velkor::bonus {

using network::ApiCall;
using network::ApiCallbackResult;
using network::Request;

Json BonusGameAdvanceRequest::ToJson() const {
  // A present but empty list is still written as a list, so a default request holds two nulls and
  // an empty `StageState`.
  const auto orNull = [](const auto& value) { return value ? Write(*value) : Json(nullptr); };
  return Json::Object(
      {{"ChoiceId", orNull(choiceId)}, {"ChoiceIds", orNull(choiceIds)}, {"StageState", orNull(stageState)}});
}

ApiCall<BasicBonusGameAdvance> BonusGameApiController::DoAdvance(std::string_view gameId,
                                                                 const BonusGameAdvanceRequest& request) {
  const bool closes = !request.choiceId;
  // Captures a copy of `closes` rather than the request, so the check doesn't depend on how long
  // the request lives.
  const auto check = [closes](BasicBonusGameAdvance& reply) {
    // The reply that closes the game passes unchecked, even when it does hold a state.
    if (closes) return ApiCallbackResult::Ok;
    if (!reply.bonusGame) throw UnexpectedResponseException("The reply to an advance has no bonus game.");
    reply.bonusGame->Validate();
    return ApiCallbackResult::Ok;
  };
  return Send<BasicBonusGameAdvance>(Essential, closes ? MayBeEmpty : NeverEmpty,
                                     Request::Post(GetPath(gameId, "bonus", "BonusGame"), request.ToJson()), {}, check);
}

ApiCall<BasicBonusGameState> BonusGameApiController::GetState(std::string_view gameId) {
  const auto check = [](BasicBonusGameState& state) {
    state.Validate();
    return ApiCallbackResult::Ok;
  };
  return Send<BasicBonusGameState>(Interactive, NeverEmpty,
                                   Request::Get(GetPath(gameId, "bonus", "BonusGame", "state")), {.showsNotice = false},
                                   check);
}

}  // namespace velkor::bonus
