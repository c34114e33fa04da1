#include "social/auth/social_analytics_tracker.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_event_facts.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "network/account/sign_in_controllers.h"

namespace velkor::social {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

namespace {

AWSBIEventDetails Details() {
  AWSBIEventDetails details;
  details.socialNetworkName = 1;
  return details;
}

AWSBIEventDetails DetailsWithDevice(const analytics::BIEventFacts& facts) {
  AWSBIEventDetails details = Details();
  facts.AddLocation(details);
  facts.AddSettings(details);
  facts.AddNewInstallCheck(details);
  facts.AddDeviceInfo(details);
  return details;
}

AWSBIEventDetails Because(std::string_view reason) {
  AWSBIEventDetails details;
  details.genericInformationField = reason;
  return details;
}

}  // namespace

SocialAnalyticsTracker::SocialAnalyticsTracker(Lazy<analytics::IEventTracker> tracker,
                                               Lazy<analytics::BIEventFacts> facts)
    : tracker_(std::move(tracker)), facts_(std::move(facts)) {}

void SocialAnalyticsTracker::LogConnectAttempt(std::string_view origin) const {
  AWSBIEventDetails details = Details();
  details.eventTriggeringOrigin = origin;
  tracker_->LogEvent(BIEventsList::SocialConnectStart, details);
}

void SocialAnalyticsTracker::LogConnectFailed() const {
  tracker_->LogEvent(BIEventsList::SocialConnectFailed, DetailsWithDevice(*facts_));
}

void SocialAnalyticsTracker::LogConnectSuccess(const network::AuthResponse& response) const {
  AWSBIEventDetails details = DetailsWithDevice(*facts_);
  details.chipsUp = response.creditsAwarded;
  details.chipBalanceChangeEvent = "sc";
  tracker_->LogEvent(BIEventsList::SocialConnectComplete, details);
}

void SocialAnalyticsTracker::LogDisconnect() const {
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

}  // namespace velkor::social
