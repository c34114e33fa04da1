#pragma once

#include "base/random.h"
#include "server/game_server.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::soak {

class Journal;

/// Makes the server's rare decisions frequent, and gives the player a past that would take hours to play. It draws
/// from the server's rules.
class Outcomes {
 public:
  Outcomes(uint32_t seed, server::GameServer& server, Journal& journal);

  /// Call before the server answers. With `hasFaults` it also chooses outcomes that are errors.
  void Prepare(const server::HttpRequest& request, std::string_view accountId, bool hasFaults);
  /// Off on the way back to the lobby, or one feature could follow another without end.
  void SetForcesSpins(bool forcesSpins) { forcesSpins_ = forcesSpins; }
  /// Notes the bonus games that the client plays.
  void NoteReply(const server::HttpRequest& request, const server::HttpReply& reply);
  /// Changes level, balances and saga progress. The client must not be running.
  void AdvancePlayer(server::Account& account);

  std::vector<std::string> CouponCodes() const;
  int Spins() const { return spins_; }

 private:
  bool OneIn(int count) { return random_.Between(1, count) == 1; }
  void Control(const std::string& path, const Json& body);
  void ForceSpin(std::string_view game, bool hasFaults);
  void AdvanceSaga(server::Player& player);

  Random random_;
  server::GameServer& server_;
  server::World& world_;
  Journal& journal_;
  std::vector<std::string> spinOutcomes_, faultySpinOutcomes_;  // of every machine
  bool helpsWithChallenges_ = false, forcesSpins_ = true;
  int spins_ = 0;
};

}  // namespace velkor::soak
