/*
 * Plays sign-in, sign-out and restarts through the whole client and checks which account, credits,
 * preferences and dialogs come out of it. The tests steer the server from two sides: `Tell` sets
 * what the social network answers next, and `interceptor` holds back, delays or replaces single
 * replies. Both, like `configure`, have to be set before the step they are meant for, since a mere
 * start may already sign the player in.
 */
#include "base/text/number_format.h"
#include "commerce/purchases/purchase_api_controller.h"
#include "framework/prefs/stored_list.h"
#include "social/auth/social_account_link.h"
#include "social/auth/social_sdk_controller.h"
#include "social/profile_pic_controller.h"
#include "tests/social/edition_fixture.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::social {
namespace {

using testing::Combine, testing::Values;

enum class Provider { Accepts, IsCancelled, Fails, NeverAnswers };
ENUM_NAMES(Provider, Accepts, IsCancelled, Fails, NeverAnswers)

struct SignInTableTest : EditionTest,
                         testing::WithParamInterface<std::tuple<std::string, SocialAuthStrategy, Provider>> {};

// Forced must show a message and stay away from home until the provider relents. Optional reaches
// home first and tries the login from there. AlwaysConnected has to end signed in whatever the
// provider does.
TEST_P(SignInTableTest, ThePlayerAlwaysHasAWayForward) {
  const auto [name, strategy, provider] = GetParam();
  edition = name;
  configure = [strategy](AppConfig& config) { config.socialAuthStrategy = strategy; };
  // The waits here last up to 400 seconds, which is 800 frames at this step.
  frameTime = std::chrono::milliseconds(500);
  if (provider == Provider::IsCancelled) Tell("social-network/next", Json::Object({{"IsCancelled", true}}));
  if (provider == Provider::Fails) Tell("social-network/next", Json::Object({{"Error", "No cookies"}}));
  bool isSilent = provider == Provider::NeverAnswers;
  interceptor = [&](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    // The server has already handled the request; only its reply is lost. The flag is captured by
    // reference, so the test can let the provider speak again while the program runs.
    if (isSilent && (request.path.ends_with("/login") || request.path == "partner/connect"))
      reply.delivery = server::Delivery::Nothing;
    return reply;
  };
  StartProgram();

  if (strategy == SocialAuthStrategy::Forced && provider != Provider::Accepts) {
    ASSERT_TRUE(RunUntil([this] { return !messages.empty(); }, 400)) << "a dialog offers another attempt";
    EXPECT_FALSE(IsHome());
    // Ends either kind of trouble: the flag for a silent provider, the named user for one that has
    // cancelled or failed.
    isSilent = false;
    Tell("social-network/next", Json::Object({{"User", "anna"}}));
  }
  ASSERT_TRUE(ArriveHome());
  if (strategy == SocialAuthStrategy::Optional) {
    // Read before the attempt, as an optional sign-in must leave the account the same whether it
    // succeeds or not.
    const std::string account = Account();
    const TaskHandle login = Flow().Login("test");
    ASSERT_TRUE(RunUntil([&] { return !login.IsRunning() && IsHome(); }, 400));
    EXPECT_EQ(Flow().IsLoggedIn(), provider == Provider::Accepts);
    EXPECT_EQ(Account(), account);
    // The regional publisher doesn't say that the player has cancelled.
    const bool isTold = provider != Provider::Accepts && (provider != Provider::IsCancelled || name == "regional");
    // The bool stands for an exact count, 1 or 0: a cancelled login gives one such message in
    // "regional" and none in "partner".
    EXPECT_EQ(std::ranges::count(messages, "DIALOG/SIGN_IN_FAILED_TITLE"), isTold);
  } else {
    EXPECT_TRUE(Flow().IsLoggedIn());
  }
}

// GoogleTest allows only letters, digits and underscores in these names, so underscores join the
// three parts.
std::string NameOfCase(const testing::TestParamInfo<SignInTableTest::ParamType>& info) {
  const auto& [name, strategy, provider] = info.param;
  return fmt::format("{}_{}_{}", name, EnumName(strategy), EnumName(provider));
}

// 3 editions, 3 strategies and 4 provider behaviours make 36 runs.
INSTANTIATE_TEST_SUITE_P(
    , SignInTableTest,
    Combine(Values("partner", "social", "regional"),
            Values(SocialAuthStrategy::Optional, SocialAuthStrategy::Forced, SocialAuthStrategy::AlwaysConnected),
            Values(Provider::Accepts, Provider::IsCancelled, Provider::Fails, Provider::NeverAnswers)),
    NameOfCase);

TEST_F(EditionTest, WhoeverSignsInToAnotherGameSeesBothGames) {
  StartAtHome("social");
  SignIn();
  // Kept before the logout, after which `Credits` tells the guest's balance.
  const Decimal own = Credits();
  const TaskHandle logout = Flow().Logout();
  ASSERT_TRUE(RunUntil([&logout] { return !logout.IsRunning(); }));
  Settle();
  // A pending purchase under the guest's account is what the explanation beside the guest's game
  // has to mention.
  commerce::PurchaseRequest paid;
  paid.qvaId = Account();
  StoreList(Get<PlayerPrefs>(), PlayerPrefsKey::PendingPurchases, std::vector{paid});
  dismissesMessages = false;
  Flow().Login("test");
  ASSERT_TRUE(RunUntil([this] { return FindActive("FacebookDeviceSyncedDialog/Own"); }));
  EXPECT_THAT(TextOf("Guest/Explanation"), testing::HasSubstr("package you have paid for"));
  EXPECT_EQ(TextOf("Own/Chips"), FormatNumber(own));
  EXPECT_EQ(TextOf("Guest/Chips"), "1,000,000");
}

TEST_F(EditionTest, WhatIsAskedForOnTheOldScreenGoesWithTheAccount) {
  StartAtHome("partner");
  dismissesMessages = false;
  const TaskHandle login = Flow().Login("test");
  ASSERT_TRUE(RunUntil([this] { return FindActive("FacebookDeviceSyncedDialog"); }));
  // Asked for while the login still waits for the player's choice; it must not come up once the
  // account has been chosen.
  Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::DEFAULT, ui::GenericDialog());
  ASSERT_TRUE(TapInDialog("FacebookDeviceSyncedDialog/Ok"));
  ASSERT_TRUE(TapInDialog("CurrencyAwardsDialog/Ok"));
  bool hasOpened = false;
  // The comma operator notes the dialog at each check but lets only the end of the login stop the
  // wait, so a dialog that has closed again by then still counts.
  EXPECT_TRUE(RunUntil([&] { return hasOpened |= FindActive("GenericDialog") != nullptr, !login.IsRunning(); }));
  Settle();
  EXPECT_FALSE(hasOpened);
}

TEST_F(EditionTest, AnUnreachablePartnerSignsNobodyOut) {
  StartAtHome("partner");
  SignIn();
  const std::string account = Account();

  // Only connects use up the failures, since the path is compared first: with 2 and then 1 left
  // the answer is 503, and the third connect reaches the server.
  int failures = 2;
  interceptor = [&](const server::HttpRequest& request) {
    return request.path == "partner/connect" && failures-- > 0 ? server::HttpReply{503, {}, ""}
                                                               : server.Answer(request);
  };
  StartAtHome("partner");
  EXPECT_EQ(Account(), account);
  EXPECT_TRUE(Flow().IsLoggedIn());
  EXPECT_EQ(Flow().GetCurrentUser()->name, "Anna Marsh");
}

TEST_F(EditionTest, AnAlwaysConnectedPlayerKeepsThePreferences) {
  configure = [](AppConfig& config) { config.socialAuthStrategy = SocialAuthStrategy::AlwaysConnected; };
  StartAtHome("partner");
  Get<PlayerPrefs>().SetInt("Kept", 1);
  // The restart reads the preferences anew, so they have to be stored by then.
  Get<PlayerPrefs>().SaveAndWait();
  StartAtHome("partner");
  EXPECT_EQ(Get<PlayerPrefs>().GetInt("Kept"), 1);
}

TEST_F(EditionTest, AnotherAlwaysConnectedPlayerClearsThePreferencesButNotTheReceipts) {
  configure = [](AppConfig& config) { config.socialAuthStrategy = SocialAuthStrategy::AlwaysConnected; };
  StartAtHome("partner");
  const std::string receipts = R"([{"QvaId": "somebody else"}])";
  Get<PlayerPrefs>().SetInt("Cleared", 1);
  // Names another user than the one who signs in, so that the next start sees a change of player.
  Get<PlayerPrefs>().SetString(kLastUserKey, "77");
  Get<PlayerPrefs>().SetString("PendingPurchases", receipts);
  Get<PlayerPrefs>().SaveAndWait();
  StartAtHome("partner");
  EXPECT_FALSE(Get<PlayerPrefs>().HasKey("Cleared"));
  EXPECT_EQ(Get<PlayerPrefs>().GetString("PendingPurchases"), receipts);
}

TEST_F(EditionTest, TwoCallersWaitForTheSameFriends) {
  StartAtHome("partner");
  SignIn();
  std::vector<bool> answers;
  TaskScope tasks(Get<CoroutineRunner>());
  const auto ask = [](ISocialSdkController& sdk, std::vector<bool>& answered) -> Task<> {
    answered.push_back((co_await sdk.CoGetFriends()).has_value());
  };
  // Long enough that neither caller can have its answer when `answers` is checked, 2 seconds
  // later.
  server.Misbehave({.path = "partner/friends", .trouble = server::Trouble::Delay, .seconds = 20});
  const TaskHandle first = tasks.Start(ask(Get<ISocialSdkController>(), answers));
  tasks.Start(ask(Get<ISocialSdkController>(), answers));
  RunFor(1);
  // Ends the first wait alone; the second caller must neither be answered by this nor lose its
  // answer, which the last line waits for.
  TaskHandle(first).Stop();
  RunFor(1);
  EXPECT_THAT(answers, testing::IsEmpty()) << "the end of one wait is no answer for the other";
  EXPECT_TRUE(RunUntil([&] { return !answers.empty(); }));
}

TEST_F(EditionTest, SigningOutWhileFriendsLoadIsNoError) {
  StartAtHome("partner");
  SignIn();
  server.Misbehave({.path = "partner/friends", .trouble = server::Trouble::Delay, .seconds = 5});
  const auto load = [](ISocialSdkController& sdk) -> Task<> { co_await sdk.CoGetFriends(); };
  const TaskHandle friends = Get<CoroutineRunner>().Start(load(Get<ISocialSdkController>()));
  RunFor(1);
  // Drops what was logged before, so that only the lines from the logout on are judged.
  log.Take();
  const TaskHandle logout = Flow().Logout();
  ASSERT_TRUE(RunUntil([&logout] { return !logout.IsRunning(); }));
  // The friends were asked for at least 1 second ago and come after 5, so a reply that outlasts
  // the logout arrives within this time.
  RunFor(5);
  for (const LogCapture::Line& line : log.Take()) EXPECT_LT(line.level, LogLevel::Error) << line.text;
}

struct EveryEditionTest : EditionTest, testing::WithParamInterface<std::string> {};
INSTANTIATE_TEST_SUITE_P(, EveryEditionTest, Values("partner", "social", "regional"),
                         [](const auto& info) { return info.param; });

TEST_P(EveryEditionTest, TheAccountSurvivesARestartAndAnotherUser) {
  StartAtHome(GetParam());
  if (!Flow().IsLoggedIn()) SignIn();
  const std::string annas = Account();
  StartAtHome(GetParam());
  EXPECT_TRUE(Flow().IsLoggedIn());
  EXPECT_EQ(Account(), annas);

  for (const char* user : {"ben", "anna"}) {
    // Set before the logout, because a forced edition signs in again by itself and would otherwise
    // do so as the wrong user.
    Tell("social-network/next", Json::Object({{"User", user}}));
    const TaskHandle logout = Flow().Logout();
    ASSERT_TRUE(RunUntil([&logout] { return !logout.IsRunning(); }));
    Settle();
    EXPECT_EQ(Flow().IsLoggedIn(), Flow().IsForced());
    if (!Flow().IsLoggedIn()) SignIn();
    // For "ben" both sides must be false, for "anna" both true: another user has another account,
    // and coming back gives the first one again.
    EXPECT_EQ(Account() == annas, user == std::string_view("anna"));
  }
}

TEST_P(EveryEditionTest, TheSettingsShowNameAndPictureAndTheLogDoesNot) {
  StartAtHome(GetParam());
  if (!Flow().IsLoggedIn()) SignIn();
  dismissesMessages = false;
  TapInMenu("MainMenu/Settings");
  EXPECT_TRUE(RunUntil([this] { return FindActive("GeneralCard/ProfilePicture/ImagePlane"); }, 5));
  EXPECT_EQ(TextOf("GeneralCard/Facebook/Name"), "Anna Marsh");

  const std::string token = Get<network::StoredCredentials>().GetSocialAccessToken();
  // The test takes the log only now, so the lines of the sign-in are searched along with those of
  // the settings.
  for (const LogCapture::Line& line : log.Take()) {
    EXPECT_THAT(line.text, testing::Not(testing::ContainsRegex("Marsh|example.com|" + token)));
  }
}

// The picture of 1002 comes 2 seconds late, when the widget has already moved on to 999. Running
// for 10 seconds lets it arrive, so an image at the end would be the wrong friend's. The level
// must be 12 from the second call, not 7 from the first, though 999 brings no picture.
TEST_F(EditionTest, AFriendWithoutAPictureKeepsTheLevelAndALateDownloadIsIgnored) {
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (request.path == "social-network/1002/picture") reply.delay = std::chrono::seconds(2);
    return reply;
  };
  StartAtHome("social");
  GameObject& widget =
      engine->scene.Instantiate(*engine->resources.Load<Template>("Widgets/ProfilePicture"), FindActive("RootContext"));
  auto& picture = widget.Require<ProfilePicController>();
  SocialUser user;
  user.userId = "1002";
  picture.SetPlayerProfileInfo(user, 7);
  user.userId = "999";
  picture.SetPlayerProfileInfo(user, 12);
  RunFor(10);
  EXPECT_FALSE(picture.HasProfileImage());
  EXPECT_EQ(widget.Find("LevelPlacard/LevelText")->Require<Text>().GetText(), "12");
}

}  // namespace
}  // namespace velkor::social
