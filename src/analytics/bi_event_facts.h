#pragma once

#include "analytics/forward.h"
#include "base/reflect/inject.h"

#include <string_view>

namespace velkor::analytics {

/// Adds to an event's details what other services know.
class BIEventFacts {
 public:
  INJECT(BIEventFacts(Device& device, const DeviceClock& clock, const network::DeviceProfile& profile,
                      const network::INativeBridge& native, const IAttributionService& attribution,
                      const IPlayerState& player, const config::Localizer& texts, const config::YendraModel& documents,
                      const PlayerPrefs& prefs));

  /// Whether this is the player's first session.
  void AddNewInstallCheck(AWSBIEventDetails& details) const;
  void AddDeviceInfo(AWSBIEventDetails& details) const;
  /// Which edition of a configuration document the player has. Nothing for an empty id.
  void AddConfigDetails(AWSBIEventDetails& details, std::string_view configId) const;
  /// Where and when: the device's own address, clock and region, and where the server sees the player.
  void AddLocation(AWSBIEventDetails& details) const;
  /// Sound and language.
  void AddSettings(AWSBIEventDetails& details) const;

 private:
  Device& device_;
  const DeviceClock& clock_;
  const network::DeviceProfile& profile_;
  const network::INativeBridge& native_;
  const IAttributionService& attribution_;
  const IPlayerState& player_;
  const config::Localizer& texts_;
  const config::YendraModel& documents_;
  const PlayerPrefs& prefs_;
};

}  // namespace velkor::analytics
