/*
 * Turns the reports of the network and the configuration into logged events. The constructor adds
 * one listener to each `reportSignal`; the listener passes its report to LogNetworkEvent or
 * LogConfigEvent, which fills fresh details from it, and EventOf picks the matching BIEvent.
 * Nothing needs to call the object after construction: it works through its subscriptions, which
 * it holds as a member.
 */
#include "analytics/events/reported_events.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "config/documents/config_events.h"
#include "network/network_events.h"

namespace velkor::analytics {

using config::ConfigEvent, config::ConfigEventDetails;
using network::NetworkEvent, network::NetworkEventDetails;

namespace {

// The switch has no default and nothing follows it, so a new NetworkEvent needs its own case here;
// otherwise control would reach the end of the function without a reference to return.
const BIEvent& EventOf(NetworkEvent event) {
  switch (event) {
    case NetworkEvent::CreateDeviceAccountSuccess:
      return BIEventsList::CreateDeviceAccountSuccess;
    case NetworkEvent::CreateDeviceAccountFailure:
      return BIEventsList::CreateDeviceAccountFailure;
    case NetworkEvent::ServerRequestDuringLoginError:
      return BIEventsList::ServerRequestDuringLoginError;
    case NetworkEvent::StartupInfoSuccess:
      return BIEventsList::StartupInfoSuccess;
    case NetworkEvent::StartupInfoFailure:
      return BIEventsList::StartupInfoFailure;
    case NetworkEvent::DeviceInfoSuccess:
      return BIEventsList::DeviceInfoSuccess;
    case NetworkEvent::DeviceInfoFailure:
      return BIEventsList::DeviceInfoFailure;
  }
}

// The argument's type selects this overload over the one for the network. New ConfigEvent values
// need a case here for the same reason.
const BIEvent& EventOf(ConfigEvent event) {
  switch (event) {
    case ConfigEvent::ConfigDownloaded:
      return BIEventsList::ConfigDownloaded;
    case ConfigEvent::ConfigDownloadError:
      return BIEventsList::ConfigDownloadError;
    case ConfigEvent::AssetManifestSuccess:
      return BIEventsList::AssetManifestSuccess;
    case ConfigEvent::AssetManifestFailure:
      return BIEventsList::AssetManifestFailure;
  }
}

void LogNetworkEvent(IEventTracker& tracker, NetworkEvent event, const NetworkEventDetails& reported) {
  AWSBIEventDetails details;
  SetIfKnown(details.url, reported.url);
  SetIfKnown(details.errorString, reported.errorString);
  SetIfKnown(details.errorCode, reported.errorCode);
  tracker.LogEvent(EventOf(event), details);
}

void LogConfigEvent(IEventTracker& tracker, ConfigEvent event, const ConfigEventDetails& reported) {
  AWSBIEventDetails details;
  SetIfKnown(details.configInAppId, reported.configInAppId);
  // A report may come without an item; version, segment and overlay then keep their defaults.
  if (reported.item) {
    details.configVersion = reported.item->version;
    details.configSegment = reported.item->segmentConfigOverlayId;
    details.configOverlay = reported.item->configOverlayId;
  }
  SetIfKnown(details.errorString, reported.errorString);
  SetIfKnown(details.errorCode, reported.errorCode);
  // Assigned directly, unlike the values around it that go through SetIfKnown.
  details.loadTime = reported.loadTime;
  tracker.LogEvent(EventOf(event), details);
}

}  // namespace

ReportedEvents::ReportedEvents(IEventTracker& tracker, network::NetworkEvents& network,
                               config::ConfigEvents& documents) {
  // Both listeners hold the tracker by reference, so it must outlive these subscriptions.
  subscriptions_ += network.reportSignal.AddListener(
      [&tracker](NetworkEvent event, const NetworkEventDetails& details) { LogNetworkEvent(tracker, event, details); });
  subscriptions_ += documents.reportSignal.AddListener(
      [&tracker](ConfigEvent event, const ConfigEventDetails& details) { LogConfigEvent(tracker, event, details); });
}

}  // namespace velkor::analytics
