/*
 * Gathers the relative paths that controllers build their requests on, as the heartbeat controller
 * does with its own. Most are literals; two come from the configuration when the object is
 * constructed.
 */
#pragma once

#include "base/reflect/inject.h"
#include "network/forward.h"

#include <string>

namespace velkor::network {

/// Where the areas of the game server lie below its root.
struct EndPointsIndex {
  INJECT(EndPointsIndex(ConfigManager& config));

  // MobileServer looks for the prefix "coupon/" in a request's path to log a refusal with status
  // 460 to 469 as information instead of an error. A path renamed here would lose that.
  std::string coupon = "coupon/couponCode";
  // Starts empty, like login, until the constructor fills it.
  std::string auth;
  std::string deviceInfo = "deviceinfo";
  std::string heartbeat = "heartbeat";
  std::string hourlyBonus = "hourlybonus";
  std::string gifts = "gifts";
  std::string progressives = "progressive";
  std::string purchase = "purchase/v2";
  std::string quest = "quest/v2";
  std::string pellaq = "punchcard";
  std::string counters = "counters";
  std::string consumables = "consumables";
  std::string rewards = "rewards/v2";
  std::string saga = "saga";
  std::string triggeredAward = "triggeredaward";
  std::string users = "users";
  std::string luckyDice = "luckydice";
  std::string gacha = "gacha";
  std::string collections = "collections";
  std::string balances = "balances";
  std::string logout = "logout";
  std::string reset = "reset";
  std::string velkor = "Velkor";
  std::string inbox = "inbox";
  std::string login;
  std::string session = "session";
  std::string initial = "initial";
  std::string yendraManifest = "yendra/manifest";
};

}  // namespace velkor::network
