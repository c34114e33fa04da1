#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "social/inbox/inbox_system.h"
#include "social/profile_pic_controller.h"
#include "social/requests/social_request_controller.h"
#include "tests/social/edition_fixture.h"

namespace velkor::social {
namespace {

using testing::Combine, testing::Values;

enum class Provider { Accepts, IsCancelled, Fails, NeverAnswers };
ENUM_NAMES(Provider, Accepts, IsCancelled, Fails, NeverAnswers)

struct SignInTableTest : EditionTest,
                         testing::WithParamInterface<std::tuple<std::string, SocialAuthStrategy, Provider>> {};

TEST_P(SignInTableTest, ThePlayerAlwaysHasAWayForward) {
  const auto [name, strategy, provider] = GetParam();
  edition = name;
  configure = [strategy](AppConfig& config) { config.socialAuthStrategy = strategy; };
  frameTime = std::chrono::milliseconds(500);
  if (provider == Provider::IsCancelled) Tell("social-network/next", Json::Object({{"IsCancelled", true}}));
  if (provider == Provider::Fails) Tell("social-network/next", Json::Object({{"Error", "No cookies"}}));
  bool isSilent = provider == Provider::NeverAnswers;
  interceptor = [&](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (isSilent && (request.path.ends_with("/login") || request.path == "partner/connect"))
      reply.delivery = server::Delivery::Nothing;
    return reply;
  };
  StartProgram();

  if (strategy == SocialAuthStrategy::Forced && provider != Provider::Accepts) {
    ASSERT_TRUE(RunUntil([this] { return !messages.empty(); }, 400)) << "a dialog offers another attempt";
    EXPECT_FALSE(IsHome());
    isSilent = false;
    Tell("social-network/next", Json::Object({{"User", "anna"}}));
  }
  ASSERT_TRUE(ArriveHome());
  if (strategy == SocialAuthStrategy::Optional) {
    const std::string account = Account();
    const TaskHandle login = Flow().Login("test");
    ASSERT_TRUE(RunUntil([&] { return !login.IsRunning() && IsHome(); }, 400));
    EXPECT_EQ(Flow().IsLoggedIn(), provider == Provider::Accepts);
    EXPECT_EQ(Account(), account);
  } else {
    EXPECT_TRUE(Flow().IsLoggedIn());
  }
}

std::string NameOfCase(const testing::TestParamInfo<SignInTableTest::ParamType>& info) {
  const auto& [name, strategy, provider] = info.param;
  return fmt::format("{}_{}_{}", name, EnumName(strategy), EnumName(provider));
}

INSTANTIATE_TEST_SUITE_P(
    , SignInTableTest,
    Combine(Values("partner", "social", "regional"),
            Values(SocialAuthStrategy::Optional, SocialAuthStrategy::Forced, SocialAuthStrategy::AlwaysConnected),
            Values(Provider::Accepts, Provider::IsCancelled, Provider::Fails, Provider::NeverAnswers)),
    NameOfCase);

TEST_F(EditionTest, AnUnreachablePartnerSignsNobodyOut) {
  StartAtHome("partner");
  SignIn();
  const std::string account = Account();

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
  Get<PlayerPrefs>().SaveAndWait();
  StartAtHome("partner");
  EXPECT_EQ(Get<PlayerPrefs>().GetInt("Kept"), 1);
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
    Tell("social-network/next", Json::Object({{"User", user}}));
    const TaskHandle logout = Flow().Logout();
    ASSERT_TRUE(RunUntil([&logout] { return !logout.IsRunning(); }));
    Settle();
    EXPECT_EQ(Flow().IsLoggedIn(), Flow().IsForced());
    if (!Flow().IsLoggedIn()) SignIn();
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
  for (const LogCapture::Line& line : log.Take()) {
    EXPECT_THAT(line.text, testing::Not(testing::ContainsRegex("Marsh|example.com|" + token)));
  }
}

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

struct FriendsTest : EveryEditionTest {};
INSTANTIATE_TEST_SUITE_P(, FriendsTest, Values("partner", "social"), [](const auto& info) { return info.param; });

TEST_P(FriendsTest, TheMenuSignsInAndThenInvites) {
  StartAtHome(GetParam());
  TapInMenu("ProviderMenu/Login");
  ASSERT_TRUE(RunUntil([this] { return Flow().IsLoggedIn() && messages.size() >= 2; }));
  Settle();

  dismissesMessages = false;
  TapInMenu("ProviderMenu/AppRequest");
  ASSERT_TRUE(TapInDialog("Ok"));
  EXPECT_TRUE(RunUntil([this] { return TextOf("NP-messageText") == "Your invitation is on its way."; }, 5));
}

TEST_P(FriendsTest, GiftsAreCollectedOnceAndReachTheFriend) {
  StartAtHome(GetParam());
  SignIn();
  int badge = -1;
  const Subscription count =
      Get<EventManager>().inboxMessageCountUpdated.AddListener([&badge](int value) { badge = value; });
  const auto gifts = [this] { return Get<ISocialRequestController>().GetCachedAppRequests(); };
  const auto press = [this](std::string_view title) {
    const std::vector<InboxRow> rows = Get<InboxSystem>().GetRows();
    const auto row = std::ranges::find(rows, title, &InboxRow::title);
    if (row == rows.end()) return false;
    const bool isPressed = TapInDialog(fmt::format("InboxDialog/Row{}/Button", row - rows.begin() + 1));
    RunFor(3);
    return isPressed;
  };
  const auto switchTo = [this](const char* user) {
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Tell("social-network/next", Json::Object({{"User", user}}));
    Flow().Logout();
    Settle();
    EXPECT_TRUE(Get<ISocialRequestController>().GetCachedAppRequests().empty());
    SignIn();
  };
  ASSERT_EQ(gifts().size(), 3u);
  const Decimal before = Credits();
  TapInMenu("MainMenu/Inbox");
  for (int gift = 0; gift < 3; ++gift) ASSERT_TRUE(press("INBOX/GIFT_TITLE"));
  EXPECT_EQ(Credits(), before + 30'000);
  EXPECT_EQ(badge, std::ssize(Get<InboxSystem>().GetRows()) - 1) << "all but the row that sends";

  switchTo("ben");
  TapInMenu("MainMenu/Inbox");
  for (int gift = 0; gift < 3; ++gift) ASSERT_TRUE(press("INBOX/GIFT_TITLE"));
  ASSERT_TRUE(press("INBOX/SEND_TITLE"));
  EXPECT_FALSE(press("INBOX/SEND_TITLE")) << "not again for some hours";

  switchTo("anna");
  ASSERT_EQ(gifts().size(), 1u);
  EXPECT_EQ(gifts()[0].fromName, "Ben Fielding");
  TapInMenu("MainMenu/Inbox");
  ASSERT_TRUE(press("INBOX/GIFT_TITLE"));
  EXPECT_EQ(Credits(), before + 40'000);
}

TEST_P(FriendsTest, InvitingWhileSignedOutAsksToSignIn) {
  StartAtHome(GetParam());
  dismissesMessages = false;
  Get<ISocialRequestController>().OpenInviteDialog();
  ASSERT_TRUE(TapInDialog("FacebookLoginDialog/NP-closeButton"));
  ASSERT_TRUE(TapInDialog("FacebookBenefitsDialog/Ok"));
  RunFor(2);
  EXPECT_FALSE(Flow().IsLoggedIn());

  Get<ISocialRequestController>().OpenInviteDialog();
  ASSERT_TRUE(TapInDialog("NP-logIntoFacebookBtn"));
  EXPECT_TRUE(RunUntil([this] { return Flow().IsLoggedIn(); }));
}

}  // namespace
}  // namespace velkor::social
