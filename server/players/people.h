#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::server {

struct Account;
struct World;
class Player;

/// A user of the sign-in providers that this server plays. Everybody is everybody's friend.
struct Person {
  std::string_view id;  // in the social network's tokens, and for `World::nextSignIn`
  int64_t coreUserId;   // what clients know them by
  std::string_view firstName, lastName;
  int levelsInAWeek;  // of the simulated player; 0 for somebody who plays only once they have an account here

  std::string Name() const;
};

std::span<const Person> People();
/// By id, or by core user id in decimal. Null when there is nobody.
const Person* FindPerson(std::string_view externalId);
/// The account that the person has linked at the provider of another user; null when there is none.
Account* AccountOf(World& world, const Person& person, std::string_view otherUser);
/// Whether the person has such an account or is simulated. Others can be invited.
bool Plays(World& world, const Person& person, std::string_view otherUser);
std::string PortraitUrl(const World& world, const Person& person);

/// There is no provider to ask here, so a token begins with its user and a checksum: "anna.1f8e7a30". More may follow.
std::string TokenOf(std::string_view user);
/// Empty for a token that no provider has given.
std::string_view UserOfToken(std::string_view token);

struct Friend {
  std::string externalId;  // the core user id, in decimal
  const Person* person;
  Account* account;  // null for a simulated one
};
/// The friends who play. None until the player has signed in.
std::vector<Friend> FriendsOf(World& world, const Player& player);
/// How far a simulated friend has come who does that much in a week. They began a week before the player.
int SimulatedProgress(const Player& player, double inAWeek);

}  // namespace velkor::server
