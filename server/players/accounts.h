#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/json/json.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace velkor::server {

struct Account {
  std::string id, deviceId;
  std::string passwordHash;  // salted; only the device knows the password
  std::string socialUser;    // of the sign-in partner; empty until the player signs in
  std::string socialTokenHash;
  bool isSetAside = false;
  int level = 1;
  OrderedMap<std::string, Decimal> balances;  // by `Currency`
  OrderedMap<std::string, Json> areas;        // what each area of the server remembers of the player
};

/// All accounts, kept in one file.
class Accounts {
 public:
  /// Without a folder nothing is stored.
  explicit Accounts(const std::filesystem::path& folder);

  /// Others found before may have moved.
  Account& Create(std::string_view deviceId, std::string_view password);
  /// Null when there is none.
  Account* Find(std::string_view id) { return accounts_.Find(id); }
  /// Null unless all three belong together.
  Account* LogIn(std::string_view id, std::string_view deviceId, std::string_view password);

  /// For an anonymous account whose player goes on with another one: it waits for its device.
  void SetAside(Account& account);
  /// The account that waits for the device, which opens with the new password only; null when none does.
  Account* TakeBack(std::string_view deviceId, std::string_view password);

  /// The account of a player who has signed in with a partner; null when there is none.
  Account* FindSocialUser(std::string_view user);
  /// From now on the account opens with that partner's token.
  void Link(Account& account, std::string_view user, std::string_view token);
  /// Null unless both belong together.
  Account* LogInWithToken(std::string_view id, std::string_view token);

  void MarkChanged() { isChanged_ = true; }
  /// Writes the file if anything has changed.
  void Save();

 private:
  const std::filesystem::path file_;
  OrderedMap<std::string, Account> accounts_;
  bool isChanged_ = false;
};

}  // namespace velkor::server
