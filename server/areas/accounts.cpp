/*
 * Makes, resets and links accounts, for devices and for users of a sign-in partner. A device first
 * gets an account with a password; linking then ties that account to a partner user, or moves the
 * player to the account which that user already has. Signing in by partner alone finds the account
 * by its user, or makes one. Links and partner logins both pass SocialLoginOf first, so they work
 * with a user that matches the token.
 */
#include "network/transport/random_id.h"
#include "server/players/log_in.h"
#include "server/players/people.h"
#include "server/world.h"

namespace velkor::server {

namespace {

constexpr int kCreditsForSigningIn = 50'000;

struct SocialLogin {
  std::string user, token;
};

SocialLogin SocialLoginOf(const Json& body) {
  SocialLogin login;
  // A SessionKey comes with the id that the client claims; with the other token the user is taken
  // from the token itself.
  if (const Json& key = body["SessionKey"]) {
    login = {std::to_string(body["CoreUserId"].AsLong()), std::string(key.AsText())};
  } else {
    login.token = body["FacebookAccessToken"].AsText("");
    login.user = UserOfToken(login.token);
  }
  // For a SessionKey this compares the claimed id with the token's own; in the other case only an
  // empty user can fail.
  if (login.user.empty() || login.user != UserOfToken(login.token))
    throw Refusal(400, "This needs a sign-in partner's token.");
  return login;
}

/// As a new player has it.
Account& Reset(const World& world, Account& account) {
  // Level, areas and balances start over, while the id and the partner link aren't touched here.
  account.level = 1;
  account.areas.Clear();
  account.balances.Clear();
  account.balances[EnumName(Currency::Credits)] = world.levels.firstCredits;
  account.balances[EnumName(Currency::Premium)] = world.levels.firstPremium;
  return account;
}

Account& Create(World& world, std::string_view deviceId, std::string_view password) {
  return Reset(world, world.accounts.Create(deviceId, password));
}

}  // namespace

void AddAccounts(Routes& routes, World& world) {
  routes.OnOpen("POST users/device", [&world](Call& call) {
    const std::string_view deviceId = call.body["DeviceId"].AsText("");
    if (deviceId.empty()) throw Refusal(400, "An account needs a DeviceId.");
    const std::string password = network::MakeRandomId();
    // The password is new on each call, also for an account that the device gets back, so the
    // reply has to carry it.
    const Account* waiting = world.accounts.TakeBack(deviceId, password);
    const Account& account = waiting ? *waiting : Create(world, deviceId, password);
    return Json::Object({{"Id", account.id}, {"Password", password}, {"QvaId", account.id}});
  });

  routes.On("DELETE reset/device", [&world](Call& call) {
    Reset(world, *world.accounts.Find(call.player->Id()));
    return Json::Object();
  });

  // Links the device's account to the player's partner account. Who has played elsewhere goes on with that account; the
  // device gets its own back when the player signs out.
  const CallHandler link = [&world](Call& call) {
    Account& account = LogIn(world.accounts, call.request.headers);
    const SocialLogin login = SocialLoginOf(call.body);
    // Compares addresses: linking the same account again isn't a move and goes on below.
    if (Account* older = world.accounts.FindSocialUser(login.user); older && older != &account) {
      // An account that has a partner user of its own isn't set aside, since it can be found
      // through that user.
      if (account.socialUser.empty()) world.accounts.SetAside(account);
      world.accounts.Link(*older, login.user, login.token);
      const Player player(world, *older);
      return Json::Object(
          {{"QvaIdAfterMigration", Json::Number(older->id)},
           {"FacebookProgress", Json::Object({{"Balances", player.Balances()}, {"Level", player.Level()}})},
           {"CreditsAwarded", 0},
           {"LoyaltyAwarded", 0}});
    }
    // From here on the user has no other account, but this one may still be tied to a different
    // user.
    if (!account.socialUser.empty() && account.socialUser != login.user) {
      throw Refusal(403, "This account belongs to somebody else. Log in instead.");
    }
    // Decided before Link ties the user to the account: the first link pays 50,000, a repeated one
    // 0.
    const int credits = account.socialUser.empty() ? kCreditsForSigningIn : 0;
    world.accounts.Link(account, login.user, login.token);
    Player(world, account).Add(Currency::Credits, credits, "FacebookAssociation");
    return Json::Object({{"CreditsAwarded", credits}, {"LoyaltyAwarded", 0}});
  };
  routes.OnOpen("POST auth", link);
  routes.OnOpen("POST auth/brask", link);

  const CallHandler logIn = [&world](Call& call) {
    const SocialLogin login = SocialLoginOf(call.body);
    Account* account = world.accounts.FindSocialUser(login.user);
    // Such an account starts with the first balances only. It is linked right away, so a later
    // link doesn't pay the sign-in credits either.
    if (!account) account = &Create(world, call.request.headers["X-Device-ID"], network::MakeRandomId());
    world.accounts.Link(*account, login.user, login.token);
    return Json::Object({{"QvaId", account->id}});
  };
  routes.OnOpen("POST login", logIn);
  routes.OnOpen("POST login/brask", logIn);

  routes.On("POST logout", [&world](Call& call) {
    world.sessions.End(call.player->Id());
    return Json::Object();
  });
}

}  // namespace velkor::server
