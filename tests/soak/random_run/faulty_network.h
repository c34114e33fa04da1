#pragma once

#include "base/random.h"
#include "server/game_server.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::soak {

class Journal;
class Outcomes;
class SumCheck;

/// Stands between the client and the server. It injects faults and checks that nothing is charged twice.
class FaultyNetwork {
 public:
  FaultyNetwork(uint32_t seed, server::GameServer& server, Journal& journal, Outcomes& outcomes, SumCheck& sums)
      : random_(seed), server_(server), journal_(journal), outcomes_(outcomes), sums_(sums) {}

  server::HttpReply Answer(const server::HttpRequest& request);

  /// The routes that the edition's client uses and that may fail for good: the player can still play without them.
  static std::vector<std::string> DispensableRoutes(std::string_view edition);
  /// After so many requests to that route, all others fail in the same way.
  void FailRoute(std::string route, int successes);

  /// The share of requests that go wrong; 0 also ends an outage.
  void SetFaultPercent(int percent);
  /// Each reply takes 0.05 to 1.6 seconds, which is no fault.
  void SetSlow(bool isSlow) { isSlow_ = isSlow; }
  /// Nothing is answered for that long.
  void GoOffline(double seconds);
  bool IsOffline() const;
  /// The account whose balances are watched.
  void Watch(std::string accountId);
  /// Whether a fault has told the client to give up the watched account.
  bool HasOrderedNewAccount() const { return hasOrderedNewAccount_; }

  /// After a touch, a call with another body is a new order, not a repeat. So is a call to a partner, which has no id.
  void NoteTouch();

  /// False while the client can't know the balances, because the last reply with them was lost or corrupted.
  bool ClientKnowsBalances() const { return clientKnowsBalances_; }
  /// Empty unless a request was charged twice.
  const std::string& DoubleCharge() const { return doubleCharge_; }
  int Faults() const { return faults_; }
  /// "NoAnswer" or "Status 500", and how often it has hit.
  std::string DescribeRouteFailure() const;
  /// When a reply was last withheld until the client's timeout, or delayed: at a start, one delay follows another.
  double LastWithheld() const { return lastWithheld_; }
  /// Whether a document got a wrong value, which no validation can rule out.
  bool HasCorruptedADocument() const { return hasCorruptedADocument_; }

 private:
  struct Charge {
    std::string path, requestId, body;
    bool isFollowedByTouch = false;
  };

  bool IsFailingRoute(const server::HttpRequest& request);
  std::optional<server::Misbehaviour> DrawFault();
  void NoteCharge(const server::HttpRequest& request, bool isReplyLost);
  Json Balances() const;

  Random random_;
  server::GameServer& server_;
  Journal& journal_;
  Outcomes& outcomes_;
  SumCheck& sums_;
  int faultPercent_ = 0;
  bool isSlow_ = false;
  bool clientKnowsBalances_ = true, hasOrderedNewAccount_ = false, hasCorruptedADocument_ = false;
  std::optional<server::Misbehaviour> outage_;  // hits every request until `outageEnds_`
  double outageEnds_ = 0, offlineUntil_ = 0, lastWithheld_ = -1;
  std::string failingRoute_;
  server::Misbehaviour routeFailure_;
  int routeSuccesses_ = 0, successesLeft_ = 0, routeFailures_ = 0;
  std::string accountId_, doubleCharge_;
  std::optional<Charge> unconfirmed_;  // charged, and the client hasn't heard of it
  std::set<std::string> chargedIds_;
  int faults_ = 0;
};

}  // namespace velkor::soak
