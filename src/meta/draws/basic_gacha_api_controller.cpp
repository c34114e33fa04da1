/*
 * Turns a draw into a request to the gacha service and sorts its failures. A cheat changes both
 * the path and the body.
 */
#include "meta/draws/basic_gacha_api_controller.h"

#include "base/reflect/fields.h"

namespace velkor::meta {

Json DrawRequest::ToJson() const {
  Json body = Json::Object({{"CostTierId", costTierId}});
  if (!cheat) return body;
  Json awards = Json::Array();
  for (const GachaCheat::CheatItem& item : cheat->cheatedAwards) {
    // An award has just the ids that were set, so an absent id is left out of the body instead of
    // being sent empty.
    Json award = Json::Object({{"Type", item.type}});
    if (item.collectibleId) award.Set("CollectibleId", *item.collectibleId);
    if (item.awarderProfileInAppId) award.Set("AwarderProfileInAppId", *item.awarderProfileInAppId);
    awards.Append(award);
  }
  return body.Set("CheatedAwards", awards);
}

void Describe(Fields& f, BasicGachaDraw& d) { f("Common", d.common)("AwardEvent", d.awardEvent); }

network::ApiCall<BasicGachaDraw> BasicGachaApiController::DoDraw(std::string_view gachaId, const DrawRequest& request,
                                                                 network::CallOptions options) {
  return Send<BasicGachaDraw>(
      Interactive, Result, network::Request::Post(GetPath(gachaId, request.cheat ? "cheat" : "draw"), request.ToJson()),
      std::move(options));
}

// A transaction without an error code counts as 0 and so is no refusal; neither is a server error
// such as 500.
bool IsRefusal(const network::Transaction& transaction) {
  const int status = transaction.ErrorCode().value_or(0);
  return status == 400 || status == 402 || status == 404 || status == 409;
}

}  // namespace velkor::meta
