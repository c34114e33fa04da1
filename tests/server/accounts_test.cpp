// The accounts on the disk: what outlives the server, and what happens when they can't be read or saved.

#include "base/files.h"
#include "server/players/people.h"
#include "tests/server/server_fixture.h"
#include "tests/support/temporary_folder.h"

#include <sys/resource.h>

#include <csignal>

namespace velkor::server {
namespace {

using testing::Contains, testing::Field, testing::HasSubstr;

/// Files can't grow beyond that size while it lives, as on a full disk.
class FullDisk {
 public:
  // Lowers only the soft limit. The hard one stays as it was, since a process without privileges
  // couldn't raise it again afterwards. The limit holds for the whole process.
  explicit FullDisk(rlim_t size) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit full{.rlim_cur = size, .rlim_max = before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() {
    // The limit goes back first, so no write can meet it once the signal has its old handler
    // again.
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, signal_);
  }

 private:
  // Runs before the constructor's body sets the limit. By default SIGXFSZ ends the process; when
  // it is ignored, a write beyond the limit fails with an error that the server can handle.
  void (*signal_)(int) = std::signal(SIGXFSZ, SIG_IGN);
  rlimit before_{};
};

struct AccountsTest : ServerTest {
  AccountsTest() { Restart(); }

  // The old server is gone before the new one opens the folder. A session is started only if there
  // is an account, so a test can also start the server without one.
  void Restart() {
    server.reset();
    server.emplace(GameServer::Options{.data = folder.Path()}, clock);
    if (account) player = StartSession(account);
  }
  void JoinAsNew() {
    account = Ask(Request::Post("users/device", Json::Object({{"DeviceId", "device"}})));
    player = StartSession(account);
  }
  /// Costs gems.
  Request Roll(std::string_view id) {
    const Json price = server->GetWorld().ReadRules("Dice")["Price"];
    Request request =
        Request::Post("luckydice/roll", Json::Object({{"CurrencyType", "Premium"}, {"Amount", price}}), player);
    // The id marks a request as a repetition: the same id stands for the same roll, a new id for
    // another one.
    request.headers.Set("X-Request-ID", id);
    return request;
  }
  int Gems() { return Ask(Request::Get("balances", player))["Premium"].AsInt(); }
  // Returns the message of the failed start, or an empty text if the server came up, in which case
  // it is left running.
  std::string FailureOfStart() {
    server.reset();
    try {
      Restart();
    } catch (const std::exception& error) {
      return error.what();
    }
    return {};
  }

  TemporaryFolder folder;
  Json account;
  network::HttpHeaders player;
};

TEST_F(AccountsTest, AnAccountOutlivesTheServerAndItsSecretsAreInNoFile) {
  JoinAsNew();
  for (const auto& file : std::filesystem::directory_iterator(folder.Path())) {
    for (const std::string_view secret : {account["Password"].AsText(), player["Authorization"].substr(6)})
      EXPECT_THAT(*ReadFile(file), Not(HasSubstr(secret))) << file;
    // The mask 0077 covers all rights of the group and of others, so only the owner may have
    // access to the files.
    EXPECT_EQ(file.status().permissions() & std::filesystem::perms(0077), std::filesystem::perms::none) << file;
  }
  Restart();
  const Json start = Ask(Request::Get("initial/?language_code=en", player));
  EXPECT_EQ(start["Common"]["Balances"]["Credits"].AsDecimal(), server->GetWorld().levels.firstCredits);
}

TEST_F(AccountsTest, ARequestRepeatedAfterARestartIsChargedOnce) {
  JoinAsNew();
  const Json first = Ask(Roll("one"));
  const int gems = Gems();
  Restart();
  // The answer has to come from the disk, since the server that gave it no longer exists. Equal
  // gems show that the roll wasn't charged again.
  EXPECT_EQ(Ask(Roll("one")), first);
  EXPECT_EQ(Gems(), gems);
  EXPECT_NE(Ask(Roll("two")), first);
}

TEST_F(AccountsTest, AnExchangeIsChargedOnceHoweverLateItIsRepeated) {
  JoinAsNew();
  Accounts& accounts = server->GetWorld().accounts;
  // The exchange is authorized by the publisher's token and not by the player's session, so the
  // account has to be linked to that user first.
  accounts.Link(*accounts.Find(account["QvaId"].AsText()), "2001", TokenOf("2001"));
  const Json gems = Json::Object({{"game_money", "5"}, {"type", "1"}});
  const Request exchange = Request::Post("publisher/api/%2Fkvt%2Fexchange%2F2", gems,
                                         {{"Authorization", "Bearer " + TokenOf("2001")}, {"X-Request-ID", "a"}});
  const Json first = Ask(exchange);
  EXPECT_EQ(first["response_code"], 0);
  const Json balances = Ask(Request::Get("balances", player));
  // Puts 300 other requests with ids of their own between the exchange and its repetition, so the
  // answer can't depend on the exchange being among the latest.
  for (int i = 0; i < 300; ++i)
    Ask(Request::Post("analytics/records", Json::Object(), {{"X-Request-ID", std::to_string(i)}}));
  EXPECT_EQ(Ask(exchange), first);
  Restart();
  EXPECT_EQ(Ask(exchange), first);
  EXPECT_EQ(Ask(Request::Get("balances", player)), balances);
}

TEST_F(AccountsTest, ARequestCanBeRepeatedAfterHalfAnHourOfPlayButNotForEver) {
  // Makes 405 rolls with the ids 0 to 404, of which the last 200, from 205 on, must still be
  // known.
  constexpr int kKept = 200, kAll = 2 * kKept + 5;
  JoinAsNew();
  server->GetWorld().accounts.Find(account["QvaId"].AsText())->balances["Premium"] = 100'000;
  std::vector<Json> answers;
  for (int i = 0; i < kAll; ++i) answers.push_back(Ask(Roll(std::to_string(i))));
  const int gems = Gems();
  // Restart() belongs to the loop's step: the first pass asks the server that made the rolls, the
  // second one a server that knows them only from the disk.
  for (int start = 0; start < 2; ++start, Restart()) {
    for (int i = kAll - kKept; i < kAll; i += 9) EXPECT_EQ(Ask(Roll(std::to_string(i))), answers[i]) << i;
    EXPECT_EQ(Gems(), gems);
  }
  const int oldest = kAll - kKept;
  // Five new rolls push out the five oldest, 205 to 209. So 210 still gets its old answer, while
  // 205 is taken for a new roll.
  for (int i = 0; i < 5; ++i) Ask(Roll(fmt::format("new{}", i)));
  EXPECT_EQ(Ask(Roll(std::to_string(oldest + 5))), answers[oldest + 5]);
  EXPECT_NE(Ask(Roll(std::to_string(oldest))), answers[oldest]);
}

TEST_F(AccountsTest, WhatAFullDiskCannotKeepHasNotHappened) {
  JoinAsNew();
  const int gems = Gems();
  {
    // With the limit at the present size of the write-ahead log, the log can't grow and a
    // transaction that has to append to it fails.
    const FullDisk disk(file_size(folder / "accounts.db-wal"));
    for (int attempt = 0; attempt < 3; ++attempt) Ask(Roll("one"), 500);
    EXPECT_EQ(Gems(), gems) << "reading goes on";
    EXPECT_THAT(log.Take(), Contains(Field(&LogCapture::Line::text, HasSubstr(folder / "accounts.db"))));
  }
  // The id was used in the failed attempts, but their failure must not be kept as its answer. The
  // first call rolls, the second one gets the same answer again.
  EXPECT_EQ(Ask(Roll("one")), Ask(Roll("one")));
}

TEST_F(AccountsTest, AfterAFirstStartOnAFullDiskTheNextOneBeginsAnew) {
  server.reset();
  std::filesystem::remove(folder / "accounts.db");
  {
    const FullDisk disk(0);
    EXPECT_THAT(FailureOfStart(), HasSubstr(folder / "accounts.db"));
  }
  // The failed start must leave nothing behind that keeps the next one from creating its database.
  EXPECT_EQ(FailureOfStart(), "");
}

TEST_F(AccountsTest, TheOneFileOfEarlierVersionsIsTakenOver) {
  JoinAsNew();
  server.reset();
  std::filesystem::remove(folder / "accounts.db");
  WriteFile(folder / "accounts.json", R"({"12": {"Id": "12", "DeviceId": "device", "SocialUser": "1001", "Level": 7,
                                                 "Balances": {"Credits": 5}, "Areas": {"Language": "de"}}})");
  // The account was in the removed database, so without this Restart would try to start a session
  // for it.
  account = {};
  Restart();
  // The first pass sees the accounts just taken over, the second one what a further start makes of
  // them.
  for (int start = 0; start < 2; ++start, Restart()) {
    const Account* known = server->GetWorld().accounts.FindSocialUser("1001");
    ASSERT_TRUE(known);
    EXPECT_EQ(known->level, 7);
    EXPECT_EQ(known->areas.At("Language"), "de");
  }
}

TEST_F(AccountsTest, ADamagedFileIsNamed) {
  server.reset();
  WriteFile(folder / "accounts.json", "{ oops");
  EXPECT_THAT(FailureOfStart(), HasSubstr(folder / "accounts.json"));
  // Must go before the database is tried, or the next failure could still be about this file.
  std::filesystem::remove(folder / "accounts.json");
  for (const char* content : {"This is no database, and it is long enough to be seen as none.", ""}) {
    WriteFile(folder / "accounts.db", content);
    EXPECT_THAT(FailureOfStart(), HasSubstr(folder / "accounts.db"));
  }
}

TEST_F(AccountsTest, TwoServersCanShareTheFolder) {
  JoinAsNew();
  GameServer other({.data = folder.Path()}, clock);
  const std::string id(account["QvaId"].AsText());
  const auto chipsOf = [&id](GameServer& one) {
    // Reads within a transaction of its own, which ends without a Commit because it changes
    // nothing.
    const Accounts::Transaction call(one.GetWorld().accounts);
    return one.GetWorld().accounts.Find(id)->balances["Credits"];
  };
  EXPECT_EQ(chipsOf(other), other.GetWorld().levels.firstCredits);
  {
    Accounts::Transaction call(server->GetWorld().accounts);
    server->GetWorld().accounts.Find(id)->balances["Credits"] = 7;
    // Only after this may the other server see the 7.
    call.Commit();
  }
  EXPECT_EQ(chipsOf(other), 7);
}

TEST_F(AccountsTest, WhileAnotherProgramHasLockedThemCallsFailSoon) {
  JoinAsNew();
  // BEGIN IMMEDIATE takes SQLite's write lock at once instead of at the first write, and this
  // connection holds it until the ROLLBACK below.
  const Database other(folder / "accounts.db", "BEGIN IMMEDIATE");
  // The timeout is in milliseconds: a call that meets the lock gives up after a tenth of a second.
  EXPECT_EQ(Statement(other, "PRAGMA busy_timeout").Run()[0], "100") << "only the start may wait for seconds";
  Ask(Roll("one"), 500);
  other.Run("ROLLBACK");
  Ask(Roll("one"));
}

}  // namespace
}  // namespace velkor::server
