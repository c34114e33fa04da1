#pragma once

#include "base/reflect/inject.h"
#include "social/forward.h"
#include "social/partner/sdk/brask_records.h"

#include <filesystem>
#include <string>
#include <vector>

namespace velkor::social {

/// The resource "BraskSDKSettings". Without one the defaults hold.
struct BraskSdkSettings {
  enum class ServiceBuild { VOID, QA, LIVE };
  struct Brask {
    std::string orrimundServerUrl, serverUrl, braskAppId;
    bool serverSupportsSsl = true;
  };
  struct Store {
    bool useStore = true, useTestTransactions = true;
  };
  struct Google {
    std::string publicKey, gcmSenderId;
  };
  struct Facebook {
    bool support = false, useMetagraph = true;
    std::string appId, displayName, developmentAccessToken;
  };

  INJECT(BraskSdkSettings(Resources& resources));

  std::vector<brask::InitParameter> GetInitParameters(const Screen& screen, const std::string& sslPemFilePath) const;

  Brask brask;
  Store store;
  Google google;
  Facebook facebook;
  ServiceBuild serviceBuildVariation = ServiceBuild::VOID;
  brask::LogLevel logLevel = brask::LogLevel::Error;
  bool notificationEnabled = true, richPushNotificationEnabled = true;
};
ENUM_NAMES(BraskSdkSettings::ServiceBuild, VOID, QA, LIVE)

/// Copies the certificate bundle of that name from the resources into the folder, where the library can read it, and
/// returns its path. Empty when there is no such resource or it can't be written.
std::string GetSslPemFilePath(Resources& resources, const std::filesystem::path& folder, const std::string& certName);

}  // namespace velkor::social
