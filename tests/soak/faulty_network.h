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

/// Stands between the client and the server. It injects faults, forces rare outcomes, and checks that nothing is
/// charged twice.
class FaultyNetwork {
 public:
  FaultyNetwork(uint32_t seed, server::GameServer& server, Journal& journal);

  server::HttpReply Answer(const server::HttpRequest& request);

  void SetFaultsEnabled(bool areEnabled);
  /// The account whose balances are watched.
  void Watch(std::string accountId) { accountId_ = std::move(accountId); }

  /// False while the client can't know the balances, because the last reply with them was lost or corrupted.
  bool ClientKnowsBalances() const { return clientKnowsBalances_; }
  /// Empty unless a request was charged twice.
  const std::string& DoubleCharge() const { return doubleCharge_; }
  int Spins() const { return spins_; }
  int Faults() const { return faults_; }

 private:
  struct Charge {
    std::string path, requestId;
  };

  std::optional<server::Misbehaviour> DrawFault();
  void ForceOutcome(std::string_view path);
  void NoteCharge(const server::HttpRequest& request, bool isReplyLost);
  Json Balances() const;

  Random random_;
  server::GameServer& server_;
  Journal& journal_;
  std::vector<std::string> outcomes_, faultyOutcomes_;
  bool areFaultsEnabled_ = false, clientKnowsBalances_ = true;
  std::optional<server::Misbehaviour> outage_;  // hits every request until `outageEnds_`
  double outageEnds_ = 0;
  std::string accountId_, doubleCharge_;
  std::optional<Charge> unconfirmed_;  // charged, and the client hasn't heard of it
  std::set<std::string> chargedIds_;
  int spins_ = 0, faults_ = 0;
};

}  // namespace velkor::soak
