/*
 * Copies facts about the device, the installation, the settings and the configuration documents
 * into an event's details. The object holds references to the services that it asks, so they must
 * outlive it, and it reads their values anew at each call. The Add methods fill separate fields,
 * so they can be called in any order and combination.
 */
#include "analytics/bi_event_facts.h"

#include "analytics/backends/services.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/i_event_tracker.h"
#include "analytics/player_state.h"
#include "config/documents/yendra_model.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/device_profile.h"
#include "network/account/i_native_bridge.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

namespace velkor::analytics {

namespace {

/// In the network that the device is in; empty without one.
std::string LocalAddress() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return {};
  char text[INET_ADDRSTRLEN] = "";
  // The first IPv4 address that isn't a loopback one wins: the loop ends as soon as the text is
  // filled.
  for (const ifaddrs* one = all; one && !*text; one = one->ifa_next) {
    // An interface may come without an address, so the pointer is tested before the family is
    // read.
    if (!one->ifa_addr || one->ifa_addr->sa_family != AF_INET || (one->ifa_flags & IFF_LOOPBACK)) continue;
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr, text, sizeof text);
  }
  // The list belongs to the caller of getifaddrs(). The address has been copied into the text by
  // now.
  freeifaddrs(all);
  return text;
}

}  // namespace

BIEventFacts::BIEventFacts(Device& device, const DeviceClock& clock, const network::DeviceProfile& profile,
                           const network::INativeBridge& native, const IAttributionService& attribution,
                           const IPlayerState& player, const config::Localizer& texts,
                           const config::YendraModel& documents, const PlayerPrefs& prefs)
    : device_(device),
      clock_(clock),
      profile_(profile),
      native_(native),
      attribution_(attribution),
      player_(player),
      texts_(texts),
      documents_(documents),
      prefs_(prefs) {}

void BIEventFacts::AddNewInstallCheck(AWSBIEventDetails& details) const {
  // A session count of 0 or 1 means a new install, 2 or more doesn't.
  details.isNewInstall = prefs_.GetInt(PlayerPrefsKey::SessionCount) < 2;
}

void BIEventFacts::AddDeviceInfo(AWSBIEventDetails& details) const {
  const DeviceInfo& info = device_.Info();
  details.deviceModel = info.model;
  details.deviceOS = info.operatingSystem;
  details.deviceSystemMemorySize = info.memoryMegabytes;
  details.deviceUniqueAuthId = profile_.DeviceId();
  // Where an id is empty, the field stays as it was and isn't overwritten with an empty text.
  SetIfKnown(details.deviceUniqueAdvertisingId, native_.AdvertisingId());
  SetIfKnown(details.deviceUniqueAdjustDeviceId, attribution_.DeviceId());
}

void BIEventFacts::AddConfigDetails(AWSBIEventDetails& details, std::string_view configId) const {
  if (configId.empty()) return;
  details.configInAppId = configId;
  // The id is kept even when the manifest doesn't list it; version, segment and overlay then stay
  // as they were.
  if (const config::YendraManifestItem* item = documents_.GetManifestItem(configId)) {
    details.configVersion = item->version;
    details.configSegment = item->segmentConfigOverlayId;
    details.configOverlay = item->configOverlayId;
  }
}

void BIEventFacts::AddLocation(AWSBIEventDetails& details) const {
  // Without a network this sets the field to an empty text, unlike the places below, which stay
  // unset when they are empty.
  details.ipAddress = LocalAddress();
  details.deviceLocalDateTimeInEpoch = GetCurrentLocalEpochTime(clock_);
  details.deviceLocale = texts_.CurrentRegionCode();
  const IpMatch& match = player_.GetIpMatch();
  SetIfKnown(details.deviceLocationCityFromIPMatch, match.city);
  SetIfKnown(details.deviceLocationCountryFromIPMatch, match.country);
  SetIfKnown(details.deviceLocationRegionFromIPMatch, match.region);
  SetIfKnown(details.deviceLocationContinentFromIPMatch, match.continent);
}

void BIEventFacts::AddSettings(AWSBIEventDetails& details) const {
  // A switch that was never stored counts as on, by the default of 1.
  const auto isOn = [&](PlayerPrefsKey key) { return prefs_.GetInt(key, 1) != 0; };
  // Two bits in one number: effects on and music off give 2 * 1 + 0 = 2, both on give 3, both off
  // give 0.
  details.settingsAudioState =
      2 * isOn(PlayerPrefsKey::PlayerPrefs_SoundEffectsOn) + isOn(PlayerPrefsKey::PlayerPrefs_MusicOn);
  details.settingsLanguageCode = texts_.CurrentLanguageCode();
}

}  // namespace velkor::analytics
