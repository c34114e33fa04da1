#pragma once

#include "base/reflect/inject.h"
#include "network/forward.h"
#include "network/transport/http_headers.h"

#include <string>
#include <string_view>

namespace velkor::network {

/// The device as the game server knows it.
class DeviceProfile {
 public:
  INJECT(DeviceProfile(Device& device, INativeBridge& native, ConfigManager& config, PlayerPrefs& prefs));

  /// Made at the first start, then always the same.
  std::string DeviceId() const;
  /// Empty where there is none.
  std::string DeviceAdId() const;
  /// "2.4.1.310"
  std::string ClientVersion() const;
  /// "QA 1", for people to read; nearly empty in production.
  std::string ClientEnvironment() const;

  /// What describes the device in the headers of a request.
  HttpHeaders GetHeaders() const;

 private:
  template <class Ask>
  std::string Keep(std::string_view key, Ask ask) const;

  Device& device_;
  INativeBridge& native_;
  ConfigManager& config_;
  PlayerPrefs& prefs_;
};

}  // namespace velkor::network
