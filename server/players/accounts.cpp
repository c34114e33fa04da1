#include "server/players/accounts.h"

#include "base/files.h"
#include "base/reflect/fields.h"
#include "base/secure_random.h"

#include <crypt.h>

namespace velkor::server {

static void Describe(Fields& f, Account& a) {
  f("Id", a.id)("DeviceId", a.deviceId)("PasswordHash", a.passwordHash)("SocialUser", a.socialUser);
  f("SocialTokenHash", a.socialTokenHash)("IsSetAside", a.isSetAside)("Level", a.level);
  f("Balances", a.balances)("Areas", a.areas);
}

namespace {

/// With an empty setting it draws a new salt; with an old hash the same password gives that hash again.
std::string Hash(std::string_view password, std::string setting = {}) {
  if (setting.empty()) {
    // The cheapest cost: what is hashed here was drawn by a program, and nobody can guess it.
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    if (!crypt_gensalt_rn("$y$", 1, nullptr, 0, salt, sizeof salt)) throw std::runtime_error("No salt for a password.");
    setting = salt;
  }
  const auto work = std::make_unique<crypt_data>();
  const char* hash = crypt_r(std::string(password).c_str(), setting.c_str(), work.get());
  return hash && hash[0] != '*' ? hash : throw std::runtime_error("A password can't be hashed.");
}

bool Matches(std::string_view secret, const std::string& hash) { return !hash.empty() && Hash(secret, hash) == hash; }

}  // namespace

Accounts::Accounts(const std::filesystem::path& folder) : file_(folder.empty() ? folder : folder / "accounts.json") {
  if (file_.empty()) return;
  if (const auto text = ReadFile(file_)) ReadInto(Json::Parse(*text), accounts_);
}

Account& Accounts::Create(std::string_view deviceId, std::string_view password) {
  std::string id;
  do {
    id = fmt::format("{}{:09}", 1 + SecureRandomBits() % 9, SecureRandomBits() % 1'000'000'000);
  } while (accounts_.Contains(id));
  Account& account = accounts_[id];
  account.id = id;
  account.deviceId = deviceId;
  account.passwordHash = Hash(password);
  MarkChanged();
  return account;
}

Account* Accounts::LogIn(std::string_view id, std::string_view deviceId, std::string_view password) {
  Account* account = Find(id);
  return account && account->deviceId == deviceId && Matches(password, account->passwordHash) ? account : nullptr;
}

void Accounts::SetAside(Account& account) {
  account.isSetAside = true;
  MarkChanged();
}

Account* Accounts::TakeBack(std::string_view deviceId, std::string_view password) {
  for (auto& [id, account] : accounts_) {
    if (!account.isSetAside || account.deviceId != deviceId) continue;
    account.isSetAside = false;
    account.passwordHash = Hash(password);
    MarkChanged();
    return &account;
  }
  return nullptr;
}

Account* Accounts::FindSocialUser(std::string_view user) {
  const auto found =
      std::ranges::find_if(accounts_, [&](const auto& entry) { return entry.second.socialUser == user; });
  return user.empty() || found == accounts_.end() ? nullptr : &found->second;
}

void Accounts::Link(Account& account, std::string_view user, std::string_view token) {
  account.socialUser = user;
  account.socialTokenHash = Hash(token);
  MarkChanged();
}

Account* Accounts::LogInWithToken(std::string_view id, std::string_view token) {
  Account* account = Find(id);
  return account && Matches(token, account->socialTokenHash) ? account : nullptr;
}

void Accounts::Save() {
  if (!isChanged_) return;
  if (!file_.empty()) WriteFile(file_, Write(accounts_).ToText(1));
  isChanged_ = false;
}

}  // namespace velkor::server
