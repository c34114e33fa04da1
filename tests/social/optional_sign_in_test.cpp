/*
 * Checks a sign-in that is optional: a player begins with an anonymous account, may connect a
 * social one and may leave it again without losing either. Flow is the game's side of the login
 * and Sdk the partner's; several tests change only the partner's side, so that the two disagree.
 * Account, restarts, resets, dialogs and the signals in heard show the outcome. Start can be
 * called again in a test to play the next launch with what was stored before.
 */
#include "framework/prefs/player_prefs.h"
#include "social/auth/optional_social_auth_flow_controller.h"
#include "social/auth/social_permission_manager.h"
#include "social/auth/social_user.h"
#include "tests/social/sign_in_fixture.h"

namespace velkor::social {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

struct OptionalSignInTest : SignInTest {
  OptionalSignInTest() { Start(); }

  // The listeners are added after the program has started, so signals sent during the start itself
  // aren't in heard.
  void Start() {
    StartProgram<OptionalSocialAuthFlowController>();
    heard.clear();
    const auto note = [this](const char* name) { return [this, name] { heard.emplace_back(name); }; };
    listening += Flow().LoginAttemptedSignal().AddListener(note("attempted"));
    listening += Flow().LoginFailureSignal().AddListener(note("failure"));
    listening += Flow().LoginSuccessSignal().AddListener(note("success"));
    listening += Flow().LogoutSuccessSignal().AddListener(note("logout"));
  }

  std::vector<std::string> heard;
};

TEST_F(OptionalSignInTest, SigningInAndOutLosesNoAccount) {
  const std::string first = Account();
  Wait(Flow().Login("6"));
  EXPECT_TRUE(Flow().IsLoggedIn());
  EXPECT_EQ(Flow().GetCurrentUser()->name, "Anna Marsh");
  // The first login connects the anonymous account instead of replacing it. The account stays the
  // same, so the game restarts but isn't reset.
  EXPECT_EQ(Account(), first);
  EXPECT_EQ(Flow().GetAuthResponse()->creditsAwarded, Decimal(50'000));
  EXPECT_THAT(dialogFactory.titles, ElementsAre("FacebookDeviceSyncedDialog", "CurrencyAwardsDialog"));
  EXPECT_THAT(heard, ElementsAre("attempted", "success"));
  EXPECT_EQ(restarts, 1);
  EXPECT_EQ(resets, 0);

  Get<SocialPermissionManager>().SetFriendsPermissionRequestedFlag();
  // The key contains the account, so it is put together before the logout changes who is signed
  // in.
  const std::string friendsFlag = Account() + "_friend_permission_requested";
  Wait(Flow().Logout());
  EXPECT_FALSE(Get<PlayerPrefs>().HasKey(std::string_view(friendsFlag)));
  Wait(Get<network::AnonymousAccountCreater>().CreateAnonymousAccount());
  const std::string second = Account();
  EXPECT_NE(second, first);
  EXPECT_FALSE(Flow().IsLoggedIn());
  EXPECT_TRUE(Credentials().HasAnonymousCredentials());
  EXPECT_EQ(Flow().GetCurrentUser(), nullptr);
  EXPECT_EQ(resets, 1);

  dialogFactory.titles.clear();
  Wait(Flow().Login("6"));
  EXPECT_EQ(Account(), first);
  EXPECT_EQ(resets, 2);  // what was on the screen belongs to the other account
  // The credits were awarded with the first connection, so no second dialog tells of any.
  EXPECT_THAT(dialogFactory.titles, ElementsAre("FacebookDeviceSyncedDialog"));

  Wait(Flow().Logout());
  Wait(Get<network::AnonymousAccountCreater>().CreateAnonymousAccount());
  // Signing out again leads back to the second anonymous account and doesn't make a third.
  EXPECT_EQ(Account(), second);
  EXPECT_FALSE(isAlertShown);
}

TEST_F(OptionalSignInTest, AFailedLoginIsToldOnceAndChangesNothing) {
  const std::string account = Account();
  // Each case gives the number of dialogs it may show. A player who cancels knows why nothing
  // happened and gets none.
  const struct {
    const char* name;
    size_t dialogs;
    std::function<void()> cause;
  } kCases[] = {
      {"the player changes their mind", 0, [this] { SetNextLogin(Json::Object({{"IsCancelled", true}})); }},
      {"the network refuses", 1, [this] { SetNextLogin(Json::Object({{"Error", "No cookies"}})); }},
      {"no profile", 1,
       [this] {
         // Names a valid user, so that only the profile can make this login fail.
         SetNextLogin(Json::Object({{"User", "anna"}}));
         gameServer.Misbehave({.path = "social-network/me", .trouble = server::Trouble::Html});
       }},
      {"the game server refuses", 1,
       [this] {
         gameServer.Misbehave({.path = "auth", .trouble = server::Trouble::Status, .times = 0, .status = 403});
       }},
  };
  // All cases run in the same program, so each one also shows that the failure before it has left
  // nothing behind.
  for (const auto& [name, dialogs, cause] : kCases) {
    SCOPED_TRACE(name);
    cause();
    heard.clear();
    dialogFactory.titles.clear();
    Wait(Flow().Login("1"));
    EXPECT_THAT(heard, ElementsAre("attempted", "failure"));
    EXPECT_FALSE(Flow().IsLoggedIn());
    EXPECT_TRUE(Credentials().HasAnonymousCredentials());
    EXPECT_EQ(Account(), account);
    EXPECT_FALSE(isAlertShown);
    EXPECT_EQ(dialogFactory.titles.size(), dialogs);
  }
  EXPECT_EQ(restarts, 0);
}

TEST_F(OptionalSignInTest, TheNextStartKnowsThePlayer) {
  Wait(Flow().Login("6"));
  const std::string account = Account();
  Start();
  EXPECT_TRUE(Flow().IsLoggedIn());
  EXPECT_EQ(Account(), account);
  std::string token;
  // Added long after the login, the listener is called at once with the current token. Otherwise
  // the text would stay empty.
  const Subscription late = Flow().LoginSDKSuccessSignal().AddListener([&](const std::string& t) { token = t; });
  EXPECT_EQ(token, Credentials().GetSocialAccessToken());
}

TEST_F(OptionalSignInTest, ALoginThatThePartnerForgotLeavesAnAnonymousPlayer) {
  Wait(Flow().Login("6"));
  const std::string account = Account();
  std::filesystem::remove(folder / "social-network.json");
  Start();
  EXPECT_FALSE(Flow().IsLoggedIn());
  EXPECT_TRUE(Credentials().HasAnonymousCredentials());
  Wait(Flow().Login("6"));
  // The account was never lost: the same user gets it back by logging in.
  EXPECT_EQ(Account(), account);
}

TEST_F(OptionalSignInTest, WhoeverThePartnerKnowsAtTheStartGetsTheirOwnAccount) {
  Wait(Flow().Login("6"));
  const std::string annas = Account();
  SetNextLogin(Json::Object({{"User", "ben"}}));
  // Only the partner's side changes to Ben; the game still has Anna's credentials when it starts.
  Wait(Sdk().LoginSDK());
  constexpr int kFailures = 5;  // more than one call repeats
  gameServer.Misbehave({.path = "login", .trouble = server::Trouble::Status, .times = kFailures, .status = 500});
  dialogs.clear();
  Start();
  // The failures outlast the repeats of a single call, so the player sees the error, and the start
  // must still succeed after it.
  EXPECT_THAT(dialogs, Each("error"));
  EXPECT_THAT(dialogs, Not(IsEmpty()));
  EXPECT_TRUE(Flow().IsLoggedIn());
  EXPECT_NE(Account(), annas);
  EXPECT_EQ(resets, 1);
}

TEST_F(OptionalSignInTest, LoggingInAgainOnlyRenewsTheTokenAndAnotherPersonGetsTheirOwnAccount) {
  Wait(Flow().Login("6"));
  const std::string annas = Account(), token = Credentials().GetSocialAccessToken();
  dialogFactory.titles.clear();

  // The game isn't told of this logout and still takes the player for signed in. The login that
  // follows only fetches a new token.
  Wait(Sdk().LogoutSDK());
  Wait(Flow().Login("6"));
  EXPECT_EQ(Account(), annas);
  EXPECT_NE(Credentials().GetSocialAccessToken(), token);
  EXPECT_THAT(dialogFactory.titles, ElementsAre("FacebookDeviceSyncedDialog"));
  EXPECT_EQ(heard.back(), "success");

  Wait(Sdk().LogoutSDK());
  SetNextLogin(Json::Object({{"User", "ben"}}));
  Wait(Flow().Login("6"));
  EXPECT_NE(Account(), annas);
  // Another person's account replaces everything on the screen, which the renewed token before did
  // not.
  EXPECT_EQ(resets, 1);

  Wait(Sdk().LogoutSDK());
  SetNextLogin(Json::Object({{"User", "anna"}}));
  Wait(Flow().Login("6"));
  EXPECT_EQ(Account(), annas);
}

TEST_F(OptionalSignInTest, ASecondLoginDuringTheFirstDoesNothing) {
  const TaskHandle first = Flow().Login("6");
  // Both tasks are over at once, because the first login is still under way.
  EXPECT_FALSE(Flow().Login("6").IsRunning());
  EXPECT_FALSE(Flow().Logout().IsRunning());
  Wait(first);
  // The second attempt is announced like the first, but only one success follows, and the logout
  // leaves no trace.
  EXPECT_THAT(heard, ElementsAre("attempted", "attempted", "success"));
  EXPECT_TRUE(Flow().IsLoggedIn());
}

TEST_F(OptionalSignInTest, OfflineNothingGoesOnUntilThePlayerIsBack) {
  network::ScriptedServer far(frames);
  // The old context goes before the configuration is cleared, and a new one is then built on the
  // scripted server.
  context.reset();
  config.Clear();
  StartContext(far, "https://game.example/");
  device.SetOnline(false);
  dialogs.clear();
  const TaskHandle start = Flow().Init();
  for (int frame = 0; frame < 3; ++frame) frames.Run(0.1);
  // Without a network the start doesn't give up: it keeps asking, at least once for each of the
  // three frames, and goes on by itself when the device is online.
  EXPECT_TRUE(start.IsRunning());
  EXPECT_THAT(dialogs, testing::Each("unreachable"));
  EXPECT_GE(dialogs.size(), 3u);
  device.SetOnline(true);
  for (int frame = 0; frame < 10; ++frame) frames.Run(0.1);
  EXPECT_FALSE(start.IsRunning());

  device.SetOnline(false);
  dialogs.clear();
  // Unlike the start, a login doesn't wait for the network. It ends at once after a single dialog.
  EXPECT_FALSE(Flow().Login("6").IsRunning());
  EXPECT_THAT(dialogs, ElementsAre("unreachable"));
  context.reset();  // which uses the far server
}

}  // namespace
}  // namespace velkor::social
