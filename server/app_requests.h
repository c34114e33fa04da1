#pragma once

#include "server/players/player.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::server {

/// An invitation or a gift from a friend.
struct AppRequest {
  uint32_t id = 0;
  int64_t from = 0;
  std::string type, data;
};

/// The app requests of one user of a sign-in provider, kept with the game account that the user has linked. The three
/// friends send their gifts by themselves.
class AppRequests {
 public:
  AppRequests(World& world, std::string user) : world_(world), user_(std::move(user)) {}

  std::vector<AppRequest> List();
  bool Delete(uint32_t id);
  /// `to` lists ids; without any it reaches those who don't play. Returns the recipients' ids.
  Json Send(const Json& to, const std::string& type, const std::string& data);

 private:
  /// Empty until the user has a game account.
  std::optional<Player> FindPlayer(const std::string& user) const;

  World& world_;
  const std::string user_;
};

}  // namespace velkor::server
