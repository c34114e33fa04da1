#pragma once

#include "base/json/json.h"
#include "network/models/bonuses.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>

namespace velkor::network {

/// The player's whole state. What concerns a single feature is JSON, which that feature reads into its own records.
struct StartUpResponse {
  std::optional<DateTime> serverTime;
  LevelInfo levelInfo;  // the present level
  Decimal vipValue;
  bool isMonetizer = false;     // has paid before
  bool sendDeviceInfo = false;  // the server wants to know the device
  // Where the player's address leads.
  std::string countryCode, cityCode, subdivisionName, continentCode;
  std::string regionCode;  // for which the game is published there

  std::optional<DateTime> nextHourlyBonusCollectAt;
  std::optional<PunchCardsInfo> punchCard;
  Json progressivePools;  // jackpots, by their ids
  Json questsV2;
  Json purchaseBonusState;

  std::optional<CommonResponseBlock> common;
};
void Describe(Fields& f, StartUpResponse& r);

}  // namespace velkor::network
