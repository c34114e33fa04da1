#pragma once

#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "social/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// The resource "TevashPlusSettings". Without one the defaults hold.
struct TevashPlusSettings {
  enum class TargetServer { DEV, QA, REAL, TQ };
  enum class LogLevel { DEBUG, ERROR };
  struct TevashPlus {
    int appId = 0;
    std::string appKey, appSecret;
  };
  /// An external sign-in service, which the plug-in may offer.
  struct Provider {
    bool support = false;
    std::string clientId, appId, appName, appSecret, appKey;
  };

  INJECT(TevashPlusSettings(Resources& resources));

  /// Whether the plug-in can start with these. Logs the first gap.
  bool IsValid() const;
  /// The root of the target server's services; empty when the settings have none for it.
  std::string GetBaseUrl() const;
  /// The plug-in's initialisation properties, as JSON.
  std::string BuildProperties() const;
  /// Whether the address is HTTPS, on one of `pageHosts`.
  bool IsPublisherPage(std::string_view url) const;

  TevashPlus tevashPlus;
  Provider google, facebook, naver, kakao;
  TargetServer targetServer = TargetServer::DEV;
  LogLevel logLevel = LogLevel::DEBUG;
  std::vector<std::string> baseUrls;   // in the order of `TargetServer`
  std::vector<std::string> pageHosts;  // whose pages may send messages to the game
};
ENUM_NAMES(TevashPlusSettings::TargetServer, DEV, QA, REAL, TQ)
ENUM_NAMES(TevashPlusSettings::LogLevel, DEBUG, ERROR)

}  // namespace velkor::social
