/*
 * Builds the JSON body of a capsule draw and sets a key only for a member that has a value. A list
 * of cheated awards that is present but empty is still sent, as an empty array.
 */
#include "games/casual/basic_gacha_api_controller.h"

namespace velkor::games {

Json DrawRequest::ToJson() const {
  Json body = Json::Object();
  if (costTierId) body.Set("CostTierId", *costTierId);
  if (!cheatedAwards) return body;
  Json awards = Json::Array();
  for (const CheatedAward& award : *cheatedAwards) {
    Json item = Json::Object();
    if (award.type) item.Set("Type", *award.type);
    if (award.collectibleId) item.Set("CollectibleId", *award.collectibleId);
    if (award.awarderProfileInAppId) item.Set("AwarderProfileInAppId", *award.awarderProfileInAppId);
    awards.Append(std::move(item));
  }
  return body.Set("CheatedAwards", std::move(awards));
}

}  // namespace velkor::games
