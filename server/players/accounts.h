#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/json/json.h"
#include "server/players/answers.h"
#include "server/players/database.h"

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::server {

struct ServerClock;

struct Account {
  std::string id, deviceId;
  std::string passwordHash;  // salted; only the device knows the password
  std::string socialUser;    // of the sign-in partner; empty until the player signs in
  std::string socialTokenHash;
  bool isSetAside = false;
  int level = 1;
  OrderedMap<std::string, Decimal> balances;  // by `Currency`
  OrderedMap<std::string, Json> areas;        // what each area of the server remembers of the player

  bool operator==(const Account&) const = default;
};

/// All accounts, one row each in a database. Those in use are kept in memory, too.
class Accounts {
 public:
  /// Without a folder nothing is stored. The clock goes on from when they were last saved.
  Accounts(const std::filesystem::path& folder, ServerClock& clock);

  Account& Create(std::string_view deviceId, std::string_view password);
  /// Null when there is none.
  Account* Find(std::string_view id);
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

  /// The account that a store's receipt belongs to: the first that has asked.
  std::string OwnerOfReceipt(std::string_view receipt, std::string_view id) const {
    return ownReceipt_.Run({receipt, id}).front();
  }

  /// What one call changes in accounts and answers. Without `Commit` it is undone, in memory as well.
  class Transaction {
   public:
    explicit Transaction(Accounts& accounts);
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    ~Transaction();

    void Commit();

   private:
    Accounts& accounts_;
    bool isOpen_ = true;
  };

  /// To calls with a session, saved with their accounts.
  Answers& AnswersToPlayers() { return answersToPlayers_; }
  /// To all others, in memory only: they may hold passwords and tokens.
  Answers& AnswersToOthers() { return answersToOthers_; }

 private:
  void Import(const std::filesystem::path& file);
  void Save(const Account& account) const;
  void SaveTime() const;
  void ForgetAnswers();

  const ServerClock& clock_;
  const Database database_;
  Answers answersToPlayers_{database_, "main"}, answersToOthers_{database_, "temp"};
  const Statement begin_{database_, "BEGIN IMMEDIATE"}, commit_{database_, "COMMIT"}, rollback_{database_, "ROLLBACK"};
  const Statement version_, load_, save_, saveTime_, findWaiting_, findSocialUser_, ownReceipt_;

  std::map<std::string, Account, std::less<>> inUse_;
  std::map<std::string, std::optional<Account>, std::less<>> before_;  // what this call has used; empty for new ones
  std::string knownVersion_ = version_.Run().front();                  // changes when another server saves something
};

}  // namespace velkor::server
