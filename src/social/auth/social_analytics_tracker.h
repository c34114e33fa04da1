#pragma once

#include "base/reflect/inject.h"
#include "social/forward.h"

#include <string_view>

namespace velkor::social {

/// Tells the analytics how far players get with signing in.
class SocialAnalyticsTracker {
 public:
  using Dependencies = Uses<ISocialNetwork*>;

  INJECT(SocialAnalyticsTracker(Lazy<analytics::IEventTracker> tracker, Lazy<analytics::BIEventFacts> facts,
                                Dependencies services));

  void LogConnectAttempt(std::string_view origin) const;
  void LogConnectFailed() const;
  void LogConnectSuccess(const network::AuthResponse& response) const;
  void LogDisconnect() const;

  void LogSdkSuccess() const;
  void LogSdkFailed(std::string_view reason) const;
  void LogProfileSuccess() const;
  void LogProfileFailed(std::string_view reason) const;
  void LogLinkSuccess() const;
  void LogLinkFailed(std::string_view reason) const;
  void LogAlreadyConnected() const;

  // For the social network's own analytics; other editions drop them.
  void LogAppEvent(std::string_view name, const Json& parameters) const;
  void LogPurchase(float amount, std::string_view currency, const Json& parameters) const;

 private:
  // Events tell who is signed in, so these two need the sign-in.
  Dependencies services_;
  Lazy<analytics::IEventTracker> tracker_;
  Lazy<analytics::BIEventFacts> facts_;
};

}  // namespace velkor::social
