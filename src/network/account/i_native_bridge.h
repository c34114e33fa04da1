#pragma once

#include "base/reflect/inject.h"
#include "framework/app_version.h"
#include "network/forward.h"

#include <string>

namespace velkor::network {

/// What only the platform's own side of the program knows.
class INativeBridge {
 public:
  virtual ~INativeBridge() = default;
  virtual std::string AppVersion() const = 0;
  virtual int AppBuildNumber() const = 0;
  virtual std::string AdvertisingId() const = 0;  // empty where there is none
  virtual bool IsTablet() const = 0;
  /// As analytics name the store: "gp" or "android".
  virtual std::string GetStoreName() const = 0;
};

/// What every computer answers.
class DesktopBridge : public INativeBridge {
 public:
  INJECT(DesktopBridge(ConfigManager& config)) : config_(config) {}

  std::string AppVersion() const override { return kAppVersion; }
  int AppBuildNumber() const override { return kAppBuildNumber; }
  std::string AdvertisingId() const override { return {}; }
  bool IsTablet() const override { return false; }
  std::string GetStoreName() const override;

 protected:
  ConfigManager& config_;
};

}  // namespace velkor::network
