#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

struct World;
class Player;

/// A user of the sign-in providers that this server plays. Everybody is everybody's friend.
struct Person {
  std::string_view id;  // at the social network and the regional publisher
  int64_t coreUserId;   // at the publishing partner
  std::string_view firstName, lastName;
  int level;  // 0 for somebody who doesn't play and can be invited

  bool Plays() const { return level > 0; }
  std::string Name() const;
};

std::span<const Person> People();
/// By id, or by core user id in decimal. Null when there is nobody.
const Person* FindPerson(std::string_view externalId);

struct Friend {
  std::string externalId;  // as the player's sign-in provider gives it to the client
  const Person* person;
};
/// The three friends who play. None until the player has signed in.
std::vector<Friend> FriendsOf(World& world, const Player& player);

}  // namespace velkor::server
