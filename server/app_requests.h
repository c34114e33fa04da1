#pragma once

#include "server/players/player.h"

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::server {

struct Person;

/// An invitation or a gift from a friend.
struct AppRequest {
  uint32_t id = 0;
  int64_t from = 0;
  std::string type, data;
};

/// The app requests of one user of a sign-in provider, kept with the game account that the user has linked. The
/// simulated friends send their gifts by themselves.
class AppRequests {
 public:
  AppRequests(World& world, std::string user) : world_(world), user_(std::move(user)) {}

  std::vector<AppRequest> List();
  bool Delete(uint32_t id);
  /// `to` lists ids; without any it invites all who can be. Returns the recipients' ids.
  Json Send(const Json& to, const std::string& type, const std::string& data);
  /// Their names, for the provider's dialog.
  Json DescribeInvitable() const;

 private:
  /// Those who don't play, and whom this user hasn't invited today.
  std::vector<const Person*> Invitable() const;
  /// Empty until the user has a game account.
  std::optional<Player> FindPlayer() const;

  World& world_;
  const std::string user_;
};

}  // namespace velkor::server
