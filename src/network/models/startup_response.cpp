/*
 * Ties the start-up reply to its JSON keys, with the shared state under "Common" as in other
 * replies.
 */
#include "network/models/startup_response.h"

#include "base/reflect/fields.h"

namespace velkor::network {

void Describe(Fields& f, StartUpResponse& r) {
  f("ServerTime", r.serverTime)("LevelInfo", r.levelInfo)("VipValue", r.vipValue)("IsMonetizer", r.isMonetizer);
  // "Citycode" has a small c in the middle, unlike the keys around it and the member's name.
  f("SendDeviceInfo", r.sendDeviceInfo)("CountryCode", r.countryCode)("Citycode", r.cityCode);
  f("SubdivisionName", r.subdivisionName)("ContinentCode", r.continentCode)("RegionCode", r.regionCode);
  f("NextHourlyBonusCollectAt", r.nextHourlyBonusCollectAt)("PunchCard", r.punchCard);
  f("ProgressivePools", r.progressivePools)("QuestsV2", r.questsV2)("PurchaseBonusState", r.purchaseBonusState);
  f("Common", r.common);
}

}  // namespace velkor::network
