// Sign-in that isn't up to the player.

#include "framework/prefs/player_prefs.h"
#include "network/i_startup_controller.h"
#include "server/players/people.h"
#include "social/auth/always_connected_social_auth_controller.h"
#include "social/auth/forced_social_auth_flow_controller.h"
#include "tests/social/sign_in_fixture.h"

namespace velkor::social {
namespace {

/// Counts how often the player's state is fetched.
struct CountedStartup final : network::IStartupController {
  // Completes without suspending, so a caller that awaits it goes on at once, and the count is the
  // only trace of the call.
  Task<> CoLoopStartupUntilSuccess() override {
    ++count;
    co_return;
  }
  int count = 0;
};

struct ForcedSignInTest : SignInTest {
  // The program is started from this constructor's body because by then startup exists and virtual
  // calls reach the AddModules below; from a base constructor they would reach the base's version.
  ForcedSignInTest() { StartProgram<ForcedSocialAuthFlowController>(); }
  void AddModules(Context& root) override {
    SignInTest::AddModules(root);
    root.AddModule<TestModule>([this](TestModule& module) {
      // Binds the fixture's own object, so the count carries on when a test starts the program a
      // second time.
      module.Rebind<network::IStartupController>().To(static_cast<network::IStartupController&>(startup));
    });
  }
  CountedStartup startup;
};

TEST_F(ForcedSignInTest, ThePlayersStateIsFetchedOnceTheyAreSignedIn) {
  const std::string account = Account();
  SetNextLogin(Json::Object({{"IsCancelled", true}}));
  Wait(Flow().Login("force"));
  EXPECT_FALSE(Flow().IsLoggedIn());
  EXPECT_EQ(startup.count, 0);

  SetNextLogin(Json::Object({{"User", "anna"}}));
  // Refuses one request with 403, so the same Login call has to get through with its repeat.
  gameServer.Misbehave({.path = "auth", .trouble = server::Trouble::Status, .times = 1, .status = 403});
  Wait(Flow().Login("force"));  // with a second try
  EXPECT_TRUE(Flow().IsLoggedIn());
  EXPECT_EQ(Account(), account);
  EXPECT_EQ(startup.count, 1);
}

TEST_F(ForcedSignInTest, LoggingOutLeadsToTheNextLogin) {
  Wait(Flow().Login("force"));
  const std::string annas = Account();
  int refreshed = 0;
  // The comma operator counts the call and then returns an empty task handle, as there is nothing
  // to wait for.
  listening += Get<EventManager>().restartAppNoStartup.AddListener([&] { return ++refreshed, TaskHandle(); });

  SetNextLogin(Json::Object({{"User", "ben"}}));
  Wait(Flow().Logout());
  EXPECT_EQ(dialogs, std::vector<std::string>{"sign in"}) << "the player decides when";
  EXPECT_EQ(Flow().GetCurrentUser()->name, "Ben Fielding");
  EXPECT_NE(Account(), annas);
  EXPECT_EQ(resets, 1);
  // One fetch belongs to Anna's login and one to Ben's after the logout.
  EXPECT_EQ(startup.count, 2);
  EXPECT_EQ(refreshed, 1);
  EXPECT_FALSE(isAlertShown);
}

TEST_F(ForcedSignInTest, AnotherUserAtTheStartGetsTheirOwnAccountAndNothingOfTheLastOnes) {
  Wait(Flow().Login("force"));
  const std::string annas = Account();
  SetNextLogin(Json::Object({{"User", "ben"}}));
  // Signs Ben in at the SDK alone, past the flow, so the next start finds his session there beside
  // Anna's stored account.
  Wait(Sdk().LoginSDK());
  StartProgram<ForcedSocialAuthFlowController>();
  prefs.SetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_Email, "anna@dunmarrow.example");
  // With times = 0 the trouble is expected to last until the misbehaviours are cleared below, so
  // repeated tries don't help.
  gameServer.Misbehave({.path = "login", .trouble = server::Trouble::Status, .times = 0, .status = 500});
  Wait(Flow().Login("force"));
  EXPECT_FALSE(Flow().IsLoggedIn()) << "the stored account is Anna's";
  // This is still the fetch of Anna's login, since the failed login must not add one.
  EXPECT_EQ(startup.count, 1);

  gameServer.GetWorld().misbehaviours.Clear();
  Wait(Flow().Login("force"));
  EXPECT_TRUE(Flow().IsLoggedIn());
  EXPECT_NE(Account(), annas);
  EXPECT_EQ(resets, 1);
  EXPECT_EQ(prefs.GetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_Email), "");
}

TEST_F(ForcedSignInTest, AfterALogoutWithoutALoginTheProgramFetchesThePlayersState) {
  Wait(Flow().Login("force"));
  int restartsWithStartup = 0;
  listening +=
      Get<EventManager>().restartAppWithStartup.AddListener([&] { return ++restartsWithStartup, TaskHandle(); });
  SetNextLogin(Json::Object({{"IsCancelled", true}}));
  Wait(Flow().Logout());
  EXPECT_FALSE(Flow().IsLoggedIn());
  EXPECT_EQ(restartsWithStartup, 1);
}

struct AlwaysConnectedTest : SignInTest {
  /// The partner is signed in before the game starts.
  void StartAs(const char* user, int login) {
    // The login number makes a new token for the same user, so "anna" with 1 and with 2 differ in
    // the token but not in the UserId.
    const std::string token = fmt::format("{}.{}", server::TokenOf(user), login);
    WriteFile(folder / "social-network.json", Json::Object({{"AccessToken", token}, {"UserId", user}}).ToText());
    StartProgram<AlwaysConncetedSocialAuthController>();
  }
};

TEST_F(AlwaysConnectedTest, OnlyAnotherPlayerClearsTheDevice) {
  StartAs("anna", 1);
  const std::string annas = Account();
  EXPECT_TRUE(Credentials().HasSocialAuthCredentials());
  // A mark on the device: it has to outlast Anna's later logins and be gone after Ben's.
  prefs.SetString("choice", "Owls");

  StartAs("anna", 2);
  EXPECT_EQ(Account(), annas);
  gameServer.Misbehave({.path = "social-network/me", .trouble = server::Trouble::Html});
  StartAs("anna", 3);
  EXPECT_EQ(Account(), annas);
  EXPECT_EQ(prefs.GetString("choice"), "Owls");

  // Ben's login has to outlast five failures, and the device must still end up with his account.
  gameServer.Misbehave({.path = "login", .trouble = server::Trouble::Status, .times = 5, .status = 500});
  StartAs("ben", 1);
  EXPECT_TRUE(Credentials().HasSocialAuthCredentials());
  EXPECT_NE(Account(), annas);
  EXPECT_EQ(prefs.GetString("choice"), "");
  EXPECT_EQ(signals, std::vector<std::string>());
}

}  // namespace
}  // namespace velkor::social
