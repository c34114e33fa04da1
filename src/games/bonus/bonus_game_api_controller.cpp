/*
 * Builds the JSON body of an advance request. A request left at its defaults gives just
 * `StageState` with an empty list.
 */
#include "games/bonus/bonus_game_api_controller.h"

namespace velkor::games {

Json BonusGameAdvanceRequest::ToJson() const {
  Json body = Json::Object();
  if (choiceId) body.Set("ChoiceId", *choiceId);
  if (choiceIds) body.Set("ChoiceIds", Write(*choiceIds));
  if (stageState) body.Set("StageState", Write(*stageState));
  return body;
}

}  // namespace velkor::games
