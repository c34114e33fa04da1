/*
 * Takes the place of the sign-in providers with a fixed table of people, whose tokens can be
 * checked without a lookup because the checksum is derived from the user. A user is either a name
 * or a number, and the player's own form decides under which one the friends' accounts are sought.
 * FriendsOf brings this together: it finds the player in the table, then keeps the others who
 * play.
 */
#include "server/players/people.h"

#include "base/text/hash.h"
#include "base/text/text.h"
#include "server/world.h"

namespace velkor::server {
namespace {

constexpr Person kPeople[] = {{"anna", 1001, "Anna", "Marsh", 4},
                              {"ben", 1002, "Ben", "Fielding", 7},
                              {"chiyo", 1003, "Chiyo", "Hara", 12},
                              {"dora", 1004, "Dora", "Lindt", 3},
                              {"emil", 1005, "Emil", "Novak", 0}};

}  // namespace

std::string Person::Name() const { return fmt::format("{} {}", firstName, lastName); }

std::span<const Person> People() { return kPeople; }

const Person* FindPerson(std::string_view externalId) {
  const auto* found = std::ranges::find_if(kPeople, [externalId](const Person& person) {
    return person.id == externalId || std::to_string(person.coreUserId) == externalId;
  });
  return found == std::end(kPeople) ? nullptr : found;
}

Account* AccountOf(World& world, const Person& person, std::string_view otherUser) {
  // The publishing partner knows its users by number, the social network by name.
  return world.accounts.FindSocialUser(ParseInteger<int64_t>(otherUser) ? std::to_string(person.coreUserId)
                                                                        : std::string(person.id));
}

// A simulated person plays even without an account, so callers must still expect AccountOf to give
// null.
bool Plays(World& world, const Person& person, std::string_view otherUser) {
  return person.levelsInAWeek > 0 || AccountOf(world, person, otherUser);
}

std::string PortraitUrl(const World& world, const Person& person) {
  return fmt::format("{}assets/web/{}.png", world.url, person.id);
}

std::string TokenOf(std::string_view user) { return fmt::format("{}.{:08x}", user, Fnv1a(user)); }
// The user ends at the first dot, so a user with a dot of its own would never be recognised. What
// follows the checksum must begin with another dot. The result points into `token` and lives no
// longer than its text.
std::string_view UserOfToken(std::string_view token) {
  const std::string_view user = token.substr(0, token.find('.'));
  const std::string genuine = TokenOf(user);
  return token == genuine || token.starts_with(genuine + ".") ? user : std::string_view();
}

std::vector<Friend> FriendsOf(World& world, const Player& player) {
  const std::string& user = world.accounts.Find(player.Id())->socialUser;
  const Person* self = FindPerson(user);
  std::vector<Friend> friends;
  for (const Person& person : kPeople) {
    // Comparing addresses works because FindPerson returns a pointer into this same table.
    if (!self || &person == self || !Plays(world, person, user)) continue;
    friends.push_back({std::to_string(person.coreUserId), &person, AccountOf(world, person, user)});
  }
  return friends;
}

// At 7 a week, a player who started 3.5 days ago sees 7 * 1.5 = 10.5, cut to 10.
int SimulatedProgress(const Player& player, double inAWeek) {
  constexpr TimeSpan kWeek = std::chrono::weeks(1);
  return static_cast<int>(inAWeek * (kWeek + player.SinceFirstStart()) / kWeek);
}

}  // namespace velkor::server
