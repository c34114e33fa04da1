/*
 * Keeps the accounts in an SQLite database, with copies in memory of those in use. Within a
 * Transaction, Find and Create note in before_ what each account was before the call touched it.
 * Commit compares against these notes and saves what differs; without it, the destructor uses them
 * to put memory back while the database rolls back. Changes to what accounts are looked up by are
 * saved at once, since those lookups ask the database. Passwords and tokens are stored only as
 * salted hashes.
 */
#include "server/players/accounts.h"

#include "base/files.h"
#include "base/reflect/fields.h"
#include "base/secure_random.h"
#include "server/server_clock.h"

#include <crypt.h>

namespace velkor::server {

// The record is made from these fields. One that is added to Account but not here is compared in
// Commit, yet lost when the account is next loaded.
static void Describe(Fields& f, Account& a) {
  f("Id", a.id)("DeviceId", a.deviceId)("PasswordHash", a.passwordHash)("SocialUser", a.socialUser);
  f("SocialTokenHash", a.socialTokenHash)("IsSetAside", a.isSetAside)("Level", a.level);
  f("Balances", a.balances)("Areas", a.areas);
}

namespace {

// Checked only when a transaction begins, so a single call may go beyond it.
constexpr size_t kMostInUse = 1000;

// What accounts are looked up by has columns of its own; the record holds everything.
constexpr const char* kSchema = R"(
  CREATE TABLE IF NOT EXISTS accounts (
    id TEXT PRIMARY KEY, waitingDevice TEXT NOT NULL, socialUser TEXT NOT NULL, record TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS accountsByWaitingDevice ON accounts (waitingDevice) WHERE waitingDevice <> '';
  CREATE INDEX IF NOT EXISTS accountsBySocialUser ON accounts (socialUser) WHERE socialUser <> '';
  CREATE TABLE IF NOT EXISTS receipts (receipt TEXT PRIMARY KEY, account TEXT NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS lastSave (id INTEGER PRIMARY KEY, time TEXT NOT NULL, deviceTime TEXT NOT NULL);
)";

/// With an empty setting it draws a new salt; with an old hash the same password gives that hash again.
std::string Hash(std::string_view password, std::string setting = {}) {
  if (setting.empty()) {
    // The cheapest cost: what is hashed here was drawn by a program, and nobody can guess it.
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    // Without random bytes of its own, the library takes them from the operating system.
    if (!crypt_gensalt_rn("$y$", 1, nullptr, 0, salt, sizeof salt)) throw std::runtime_error("No salt for a password.");
    setting = salt;
  }
  // The work area is too large to put on the stack lightly. The hash points into it, and is copied
  // into the returned string before the area is freed.
  const auto work = std::make_unique<crypt_data>();
  const char* hash = crypt_r(std::string(password).c_str(), setting.c_str(), work.get());
  // Depending on how the library is built, a failure is a null pointer or a text that begins with
  // an asterisk.
  return hash && hash[0] != '*' ? hash : throw std::runtime_error("A password can't be hashed.");
}

// The stored hash begins with its method and salt, so it serves as the setting. An account without
// a hash matches nothing, and is spared the work of drawing a salt.
bool Matches(std::string_view secret, const std::string& hash) { return !hash.empty() && Hash(secret, hash) == hash; }

}  // namespace

// Members are initialized in the order of their declaration: the database with its schema has to
// come before the statements, which can't be prepared without their tables. In the statement for
// receipts, setting the account to itself changes nothing, but makes RETURNING give the row that
// is already there, so the first owner stays.
Accounts::Accounts(const std::filesystem::path& folder, ServerClock& clock)
    : clock_(clock),
      database_(folder.empty() ? folder : folder / "accounts.db", kSchema),
      version_(database_, "PRAGMA data_version"),
      load_(database_, "SELECT record FROM accounts WHERE id = ?"),
      save_(database_,
            "INSERT INTO accounts VALUES (?, ?, ?, ?) ON CONFLICT DO UPDATE SET "
            "waitingDevice = excluded.waitingDevice, socialUser = excluded.socialUser, record = excluded.record"),
      saveTime_(database_, "INSERT OR REPLACE INTO lastSave VALUES (1, ?, ?)"),
      findWaiting_(database_, "SELECT id FROM accounts WHERE waitingDevice = ? AND waitingDevice <> ''"),
      findSocialUser_(database_, "SELECT id FROM accounts WHERE socialUser = ? AND socialUser <> ''"),
      ownReceipt_(database_,
                  "INSERT INTO receipts VALUES (?, ?) ON CONFLICT DO UPDATE SET account = account RETURNING account") {
  const auto last = Statement(database_, "SELECT time, deviceTime FROM lastSave").Run();
  // The clock is moved only if it would be earlier than the last save, so that time doesn't run
  // backwards for the stored accounts.
  if (!last.empty() && clock.UtcNow() < DateTime::Parse(last[0])) {
    clock.GoOnFrom(DateTime::Parse(last[0]).value(), DateTime::Parse(last[1]).value());
    SaveTime();
  }
  // This comes after the clock is set, because each Save stores its time as well.
  if (!folder.empty()) Import(folder / "accounts.json");
}

/// Takes over the accounts of the one file in which they used to be.
void Accounts::Import(const std::filesystem::path& file) {
  const std::optional<std::string> text = ReadFile(file);
  if (!text) return;
  OrderedMap<std::string, Account> accounts;
  try {
    ReadInto(Json::Parse(*text), accounts);
  } catch (const JsonError& error) {
    throw std::runtime_error(fmt::format("{} is damaged: {}", file.string(), error.what()));
  }
  // All accounts are taken over together or none is.
  Transaction transaction(*this);
  for (const auto& [id, account] : accounts) {
    // An account that the database already has is left alone, as it may be newer than the file.
    if (!Find(id)) Save(account);
  }
  transaction.Commit();
  // Only after the commit: if the program ends in between, the next start reads the file again,
  // finds its accounts present and just renames it.
  std::filesystem::rename(file, file.string() + ".old");
}

Account& Accounts::Create(std::string_view deviceId, std::string_view password) {
  std::string id;
  do {
    // Ten digits without a leading zero: a first draw of 4 and a second of 42 give 5000000042.
    id = fmt::format("{}{:09}", 1 + SecureRandomBits() % 9, SecureRandomBits() % 1'000'000'000);
  } while (Find(id));
  // The empty entry says that there was no such account before, so that undoing the call erases
  // it.
  before_[id].reset();
  Account& account = inUse_[id];
  account.id = id;
  account.deviceId = deviceId;
  account.passwordHash = Hash(password);
  // Saved now, so that lookups in the database find it within the same call. Later changes follow
  // with Commit.
  Save(account);
  return account;
}

// Looks in memory first, then in the database. The pointer stays good while other accounts are
// loaded, but not beyond the start of the next Transaction, which may empty the memory.
Account* Accounts::Find(std::string_view id) {
  auto account = inUse_.find(id);
  if (account == inUse_.end()) {
    const std::vector<std::string> row = load_.Run({id});
    if (row.empty()) return nullptr;
    try {
      account = inUse_.emplace(id, Read<Account>(Json::Parse(row.front()))).first;
    } catch (const JsonError& error) {
      throw std::runtime_error(fmt::format("{}: account {} is damaged: {}", database_.Name(), id, error.what()));
    }
  }
  // This keeps the first copy: a second Find in the same call must not replace it with a state
  // that has already been changed.
  before_.try_emplace(account->first, account->second);
  return &account->second;
}

Account* Accounts::LogIn(std::string_view id, std::string_view deviceId, std::string_view password) {
  Account* account = Find(id);
  // The cheap comparison of devices comes first; the password is hashed only if it holds.
  return account && account->deviceId == deviceId && Matches(password, account->passwordHash) ? account : nullptr;
}

void Accounts::SetAside(Account& account) {
  account.isSetAside = true;
  Save(account);
}

Account* Accounts::TakeBack(std::string_view deviceId, std::string_view password) {
  const std::vector<std::string> row = findWaiting_.Run({deviceId});
  Account* account = row.empty() ? nullptr : Find(row.front());
  if (!account) return nullptr;
  account->isSetAside = false;
  // The old password no longer opens the account.
  account->passwordHash = Hash(password);
  Save(*account);
  return account;
}

Account* Accounts::FindSocialUser(std::string_view user) {
  const std::vector<std::string> row = findSocialUser_.Run({user});
  return row.empty() ? nullptr : Find(row.front());
}

void Accounts::Link(Account& account, std::string_view user, std::string_view token) {
  account.socialUser = user;
  account.socialTokenHash = Hash(token);
  Save(account);
}

Account* Accounts::LogInWithToken(std::string_view id, std::string_view token) {
  Account* account = Find(id);
  return account && Matches(token, account->socialTokenHash) ? account : nullptr;
}

void Accounts::ForgetAnswers() {
  answersToPlayers_.Forget();
  answersToOthers_.Forget();
}

void Accounts::Save(const Account& account) const {
  // The device is written to its column only while the account is set aside, so findWaiting_ can't
  // find any other.
  save_.Run({account.id, account.isSetAside ? account.deviceId : "", account.socialUser, Write(account).ToText()});
  SaveTime();
}

void Accounts::SaveTime() const { saveTime_.Run({clock_.UtcNow().ToIso(), clock_.device.UtcNow().ToIso()}); }

Accounts::Transaction::Transaction(Accounts& accounts) : accounts_(accounts) {
  // The write lock is taken before the version is read. From here to the end no other server can
  // save, so what memory holds stays true.
  accounts.begin_.Run();
  accounts.before_.clear();
  std::string version = accounts.version_.Run().front();
  // SQLite's data_version changes when another connection has committed, not through this one's
  // own commits. The copies may then be outdated and are dropped. The same happens above 1000
  // accounts, to limit the memory.
  if (version != accounts.knownVersion_ || accounts.inUse_.size() > kMostInUse) {
    accounts.inUse_.clear();
    accounts.ForgetAnswers();
  }
  accounts.knownVersion_ = std::move(version);
}

Accounts::Transaction::~Transaction() {
  if (!isOpen_) return;
  for (auto& [id, account] : accounts_.before_) {
    if (account) {
      accounts_.inUse_[id] = *std::move(account);
    } else {
      accounts_.inUse_.erase(id);
    }
  }
  // The lists may name rows that the rollback is about to remove or restore.
  accounts_.ForgetAnswers();
  try {
    accounts_.rollback_.Run();
  } catch (const std::exception&) {  // a failure that has already rolled it back
  }
}

void Accounts::Transaction::Commit() {
  for (const auto& [id, before] : accounts_.before_) {
    const Account& account = accounts_.inUse_.at(id);
    // A new account has an empty entry, which differs from any account, so it is saved here with
    // all that the call did to it.
    if (account != before) accounts_.Save(account);
  }
  accounts_.commit_.Run();
  // Set only once the commit has succeeded: if saving or committing throws, the destructor still
  // undoes everything.
  isOpen_ = false;
}

}  // namespace velkor::server
