/*
 * Turns the steps of a sign-in into analytics events. Connect and disconnect events start from
 * shared details, to which outcomes add facts about the device; failures of the SDK, profile and
 * link steps carry just a reason. The start and the completion of a connect are also told to the
 * social network's own analytics, as are purchases, provided that such a network is available.
 */
#include "social/auth/social_analytics_tracker.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "network/account/sign_in_controllers.h"
#include "social/auth/social_network.h"

namespace velkor::social {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

namespace {

// DetailsWithDevice builds on this, so a field set here reaches the connect attempt, failure and
// success and the disconnect, but not the events of single steps.
AWSBIEventDetails Details() {
  AWSBIEventDetails details;
  details.socialNetworkName = 1;
  return details;
}

// Only outcomes come through here, so logging an attempt doesn't need the lazily obtained facts.
AWSBIEventDetails DetailsWithDevice(const analytics::BIEventFacts& facts) {
  AWSBIEventDetails details = Details();
  facts.AddLocation(details);
  facts.AddSettings(details);
  facts.AddNewInstallCheck(details);
  facts.AddDeviceInfo(details);
  return details;
}

// Begins with blank details instead of Details(), so these failures don't get the network's
// number.
AWSBIEventDetails Because(std::string_view reason) {
  AWSBIEventDetails details;
  details.genericInformationField = reason;
  return details;
}

}  // namespace

SocialAnalyticsTracker::SocialAnalyticsTracker(Lazy<analytics::IEventTracker> tracker,
                                               Lazy<analytics::BIEventFacts> facts, Dependencies services)
    : services_(services), tracker_(std::move(tracker)), facts_(std::move(facts)) {}

void SocialAnalyticsTracker::LogConnectAttempt(std::string_view origin) const {
  LogAppEvent("s_10-scs FB Connect Attempt", {});
  AWSBIEventDetails details = Details();
  details.eventTriggeringOrigin = origin;
  tracker_->LogEvent(BIEventsList::SocialConnectStart, details);
}

void SocialAnalyticsTracker::LogConnectFailed() const {
  tracker_->LogEvent(BIEventsList::SocialConnectFailed, DetailsWithDevice(*facts_));
}

void SocialAnalyticsTracker::LogConnectSuccess(const network::AuthResponse& response) const {
  LogAppEvent("s_20-sco FB Connect Complete", {});
  AWSBIEventDetails details = DetailsWithDevice(*facts_);
  // The award is passed on as it came: 500 credits give a chipsUp of 500, and none gives 0, with
  // the event logged either way.
  details.chipsUp = response.creditsAwarded;
  details.chipBalanceChangeEvent = "sc";
  tracker_->LogEvent(BIEventsList::SocialConnectComplete, details);
}

void SocialAnalyticsTracker::LogDisconnect() const {
  // No app event goes with a disconnect, unlike the attempt and the success.
  AWSBIEventDetails details = DetailsWithDevice(*facts_);
  details.eventTriggeringOrigin = "logout";
  tracker_->LogEvent(BIEventsList::SocialDisconnectComplete, details);
}

void SocialAnalyticsTracker::LogSdkSuccess() const { tracker_->LogEvent(BIEventsList::SocialConnectSdkSuccess); }
void SocialAnalyticsTracker::LogSdkFailed(std::string_view reason) const {
  tracker_->LogEvent(BIEventsList::SocialConnectSdkFailure, Because(reason));
}
void SocialAnalyticsTracker::LogProfileSuccess() const {
  tracker_->LogEvent(BIEventsList::SocialConnectProfileSuccess);
}
void SocialAnalyticsTracker::LogProfileFailed(std::string_view reason) const {
  tracker_->LogEvent(BIEventsList::SocialConnectProfileFailure, Because(reason));
}
void SocialAnalyticsTracker::LogLinkSuccess() const { tracker_->LogEvent(BIEventsList::SocialConnectLinkSuccess); }
void SocialAnalyticsTracker::LogLinkFailed(std::string_view reason) const {
  tracker_->LogEvent(BIEventsList::SocialConnectLinkFailure, Because(reason));
}
void SocialAnalyticsTracker::LogAlreadyConnected() const { tracker_->LogEvent(BIEventsList::SocialAlreadyConnected); }

void SocialAnalyticsTracker::LogAppEvent(std::string_view name, const Json& parameters) const {
  // The network is looked up anew for each event. Without one the app event is dropped silently,
  // while the callers' events for the tracker still go out.
  if (auto* network = services_.TryGet<ISocialNetwork>()) network->LogAppEvent(name, parameters);
}

void SocialAnalyticsTracker::LogPurchase(float amount, std::string_view currency, const Json& parameters) const {
  // There is no fallback to the event tracker: without a network this call records nothing.
  if (auto* network = services_.TryGet<ISocialNetwork>()) network->LogPurchase(amount, currency, parameters);
}

}  // namespace velkor::social
