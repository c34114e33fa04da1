#include "base/text/number_format.h"
#include "commerce/purchases/purchase_api_controller.h"
#include "config/texts/localized_text.h"
#include "framework/event_manager.h"
#include "framework/prefs/stored_list.h"
#include "network/session_controller.h"
#include "social/auth/social_account_link.h"
#include "social/auth/social_sdk_controller.h"
#include "social/inbox/inbox_system.h"
#include "social/profile_pic_controller.h"
#include "social/requests/social_request_controller.h"
#include "tests/social/edition_fixture.h"
#include "tests/support/recorded_events.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

#include <regex>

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
    // The regional publisher doesn't say that the player has cancelled.
    const bool isTold = provider != Provider::Accepts && (provider != Provider::IsCancelled || name == "regional");
    EXPECT_EQ(std::ranges::count(messages, "DIALOG/SIGN_IN_FAILED_TITLE"), isTold);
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

TEST_F(EditionTest, WhoeverSignsInToAnotherGameSeesBothGames) {
  StartAtHome("social");
  SignIn();
  const Decimal own = Credits();
  const TaskHandle logout = Flow().Logout();
  ASSERT_TRUE(RunUntil([&logout] { return !logout.IsRunning(); }));
  Settle();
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
  Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::DEFAULT, ui::GenericDialog());
  ASSERT_TRUE(TapInDialog("FacebookDeviceSyncedDialog/Ok"));
  ASSERT_TRUE(TapInDialog("CurrencyAwardsDialog/Ok"));
  bool hasOpened = false;
  EXPECT_TRUE(RunUntil([&] { return hasOpened |= FindActive("GenericDialog") != nullptr, !login.IsRunning(); }));
  Settle();
  EXPECT_FALSE(hasOpened);
}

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

TEST_F(EditionTest, AnotherAlwaysConnectedPlayerClearsThePreferencesButNotTheReceipts) {
  configure = [](AppConfig& config) { config.socialAuthStrategy = SocialAuthStrategy::AlwaysConnected; };
  StartAtHome("partner");
  const std::string receipts = R"([{"QvaId": "somebody else"}])";
  Get<PlayerPrefs>().SetInt("Cleared", 1);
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
  server.Misbehave({.path = "partner/friends", .trouble = server::Trouble::Delay, .seconds = 20});
  const TaskHandle first = tasks.Start(ask(Get<ISocialSdkController>(), answers));
  tasks.Start(ask(Get<ISocialSdkController>(), answers));
  RunFor(1);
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
  log.Take();
  const TaskHandle logout = Flow().Logout();
  ASSERT_TRUE(RunUntil([&logout] { return !logout.IsRunning(); }));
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

struct FriendsTest : EveryEditionTest {
  void OpenInbox() {
    TapInMenu("MainMenu/Inbox");
    RunFor(1.5);
  }
  /// Presses the first row of that title in the open inbox. False when none has a button.
  bool PressRow(std::string_view title) {
    for (int number = 1;; ++number) {
      const std::string row = fmt::format("InboxDialog/Row{}", number);
      const GameObject* view = FindActive(row);
      if (!view) return false;
      if (view->Require<config::LocalizedText>("Title").Key() != title || !FindActive(row + "/Button")) continue;
      const bool isPressed = bool(Tap(row + "/Button"));
      RunFor(3);
      return isPressed;
    }
  }
  /// Whether the player sends a message to friends through the provider.
  static bool IsMessage(const server::HttpRequest& request) {
    return request.method == "POST" &&
           (request.path.ends_with("messages/send") || request.path.ends_with("apprequests"));
  }
  /// The server takes it, but no message reaches the friends.
  void SendUnheardGift() {
    interceptor = [this](const server::HttpRequest& request) {
      if (!IsMessage(request)) return server.Answer(request);
      ++unheard_;
      return server::HttpReply{502, {}, ""};
    };
    StartAtHome(GetParam());
    SignIn();
    OpenInbox();
    ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
  }
  int CountMessagesOfStart() {
    unheard_ = 0;
    StartAtHome(GetParam());
    RunFor(3);
    return unheard_;
  }

 private:
  int unheard_ = 0;
};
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

TEST_P(FriendsTest, TheStandInOfAProviderAsksAndThePlayerWaitsAfterwards) {
  StartAtHome(GetParam());
  Tell("social-network/next", Json::Object({{"User", "anna"}, {"IsAsked", true}}));
  TapInMenu("ProviderMenu/Login");
  ASSERT_TRUE(RunUntil([this] { return FindActive("MockSignIn/Ok"); }));
  RunFor(1);
  EXPECT_TRUE(Get<ui::IAlertManager>().OnAndroidBackButtonPressed());
  Settle();
  EXPECT_FALSE(Flow().IsLoggedIn());
  EXPECT_FALSE(FindActive("AlertAnchor/Body"));

  server.Misbehave({.path = "auth", .trouble = server::Trouble::Delay, .seconds = 5});
  TapInMenu("ProviderMenu/Login");
  ASSERT_TRUE(TapInDialog("MockSignIn/Ok"));
  RunFor(2);
  EXPECT_TRUE(FindActive("WaitingAlert")) << "nothing else can be opened meanwhile";
  EXPECT_TRUE(RunUntil([this] { return Flow().IsLoggedIn(); }));
  Settle();
  EXPECT_FALSE(FindActive("WaitingAlert"));
}

TEST_P(FriendsTest, GiftsAreCollectedOnceAndReachTheFriend) {
  StartAtHome(GetParam());
  SignIn();
  int badge = -1;
  const Subscription count =
      Get<EventManager>().inboxMessageCountUpdated.AddListener([&badge](int value) { badge = value; });
  const auto gifts = [this] { return Get<ISocialRequestController>().GetCachedAppRequests(); };
  const auto switchTo = [this](const char* user) {
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Tell("social-network/next", Json::Object({{"User", user}}));
    Flow().Logout();
    Settle();
    EXPECT_TRUE(Get<ISocialRequestController>().GetCachedAppRequests().empty());
    SignIn();
  };
  ASSERT_EQ(gifts().size(), 3u);
  const Decimal before = Credits(), gift = InChips(server.GetWorld().ReadRules("Gifts")["Bets"]);
  OpenInbox();
  messages.clear();
  ASSERT_TRUE(PressRow("INBOX/ALL_GIFTS_TITLE"));
  EXPECT_EQ(Credits(), before + gift * 3);
  EXPECT_EQ(badge, 0) << "neither the news, which were seen, nor the row that sends";
  EXPECT_THAT(messages, testing::ElementsAre("INBOX/SEND_TITLE")) << "it asks before it sends gifts back";

  switchTo("ben");
  OpenInbox();
  EXPECT_EQ(gifts().size(), 3u) << "Anna's has waited for him, too";
  for (int gift = 0; gift < 2; ++gift) ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  EXPECT_TRUE(PressRow("INBOX/SEND_TITLE"));
  EXPECT_FALSE(PressRow("INBOX/SEND_TITLE")) << "each friend has got a gift, and gets no other for some hours";

  switchTo("anna");
  ASSERT_EQ(gifts().size(), 1u);
  EXPECT_EQ(gifts()[0].fromName, "Ben Fielding");
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  EXPECT_EQ(Credits(), before + gift * 4);
}

TEST_P(FriendsTest, TheInboxFetchesNewGiftsAndThanksAlsoFriendsWhoHaveSentNone) {
  StartAtHome(GetParam());
  Tell("social-network/next", Json::Object({{"User", "ben"}}));
  SignIn();  // from now on he sends his own
  Flow().Logout();
  Settle();
  Tell("social-network/next", Json::Object({{"User", "anna"}}));
  SignIn();
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/ALL_GIFTS_TITLE"));
  EXPECT_FALSE(PressRow("INBOX/SEND_TITLE")) << "all of them have got one";

  Get<ui::IDialogQueueManager>().DismissAllDialogs();
  server.GetWorld().clock.shift += std::chrono::hours(25);
  Settle();
  OpenInbox();
  EXPECT_TRUE(PressRow("INBOX/ALL_GIFTS_TITLE"));
}

TEST_P(FriendsTest, TheNextGiftNeedsNotWaitForTheBalances) {
  StartAtHome(GetParam());
  SignIn();
  const Decimal before = Credits(), gift = InChips(server.GetWorld().ReadRules("Gifts")["Bets"]);
  server.Misbehave({.path = "balances", .times = 2});
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  ASSERT_TRUE(PressRow("INBOX/GIFT_TITLE"));
  EXPECT_TRUE(RunUntil([&] { return Credits() == before + gift * 2; }));
}

TEST_P(FriendsTest, AGiftIsSentWhileTheQuestionWhomToInviteIsStillOpen) {
  StartAtHome(GetParam());
  SignIn();
  dismissesMessages = false;
  for (const char* path : {"partner/messages/invitable", "social-network/me/invitable"})
    server.Misbehave({.path = path, .trouble = server::Trouble::Delay, .seconds = 5});
  TapInMenu("ProviderMenu/AppRequest");
  ASSERT_TRUE(TapInDialog("MainMenu/Inbox"));
  RunFor(1.5);
  ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
  EXPECT_TRUE(TapInDialog("GenericDialog/NP-cancelButton")) << "no waiting alert covers it";
}

TEST_P(FriendsTest, FriendsOnlyHearOfAGiftThatTheServerHasTaken) {
  analytics::RecordedEvents events;
  bind = [&](TestModule& module) { module.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  bool refuses = true;
  int announcements = 0;
  interceptor = [&](const server::HttpRequest& request) {
    announcements += IsMessage(request);
    if (refuses && request.method == "PUT" && request.path.starts_with("gifts/"))
      return server::HttpReply{200, {{"Content-Type", "application/json"}}, R"({"Code": "GiftNotValid"})"};
    return server.Answer(request);
  };
  StartAtHome(GetParam());
  SignIn();
  const auto press = [&](std::string_view title) {
    OpenInbox();
    ASSERT_TRUE(PressRow(title));
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Settle();
  };
  for (int gift = 0; gift < 3; ++gift) press("INBOX/GIFT_TITLE");
  press("INBOX/SEND_TITLE");
  EXPECT_EQ(announcements, 0);
  refuses = false;
  press("INBOX/SEND_TITLE");
  EXPECT_EQ(announcements, 1);
  for (const char* event : {"gf/rgf", "gf/90-sge", "gf/sgf"})
    EXPECT_THAT(events.lines, testing::Contains(testing::StartsWith(event)));
  StopProgram();
}

TEST_P(FriendsTest, AFriendHearsOnceOfEachGiftWhateverFails) {
  std::string_view trouble;
  std::string gift;  // the session that names the last one
  int messages = 0;
  interceptor = [&](const server::HttpRequest& request) {
    const bool isMessage = IsMessage(request);
    const bool isGift = request.method == "PUT" && request.path.starts_with("gifts/");
    if (isMessage && (trouble == "message" || trouble == "restart")) return server::HttpReply{502, {}, ""};
    const server::HttpReply reply = server.Answer(request);
    if (isGift) gift = request.path.substr(6, request.path.rfind('/') - 6);
    if (isGift && trouble == "gift") return server::HttpReply{502, {}, ""};
    if (isMessage && request.body.find(gift) != request.body.npos) ++messages;
    return reply;
  };
  StartAtHome(GetParam());
  SignIn();
  for (int expected = 0; const std::string_view next : {"session", "gift", "message", "restart"}) {
    SCOPED_TRACE(next);
    server.GetWorld().clock.shift += std::chrono::hours(25);  // until when friends get no other gift
    OpenInbox();
    Get<ISocialRequestController>().DeleteAllAppRequest();
    RunFor(1);
    trouble = next;
    if (trouble == "session") Get<network::SessionController>().SessionExpired();
    ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
    RunFor(20);
    EXPECT_EQ(messages, expected += trouble == "session");
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Settle();
    trouble = {};
    next == "restart" ? StartAtHome(GetParam()) : OpenInbox();
    RunFor(3);
    EXPECT_EQ(messages, expected += next != "session");
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    Settle();
  }
}

TEST_P(FriendsTest, AnExpiredGiftIsAnnouncedOnceMoreAtMost) {
  SendUnheardGift();
  for (const int expected : {1, 1, 0}) {  // it expires after the first
    EXPECT_EQ(CountMessagesOfStart(), expected);
    server.GetWorld().clock.shift += std::chrono::hours(25);
  }
}

TEST_P(FriendsTest, AGiftThatAnEarlierVersionHasKeptIsAnnouncedMoreThanOnce) {
  SendUnheardGift();
  auto& prefs = Get<PlayerPrefs>();
  const std::string kept = prefs.GetString(PlayerPrefsKey::OutgoingGifts);
  prefs.SetString(PlayerPrefsKey::OutgoingGifts, std::regex_replace(kept, std::regex(R"(,"ExpireDate":"[^"]*")"), ""));
  prefs.Save();
  for (int start = 0; start < 2; ++start) EXPECT_EQ(CountMessagesOfStart(), 1);
}

struct ProviderDialogTest : FriendsTest {};
INSTANTIATE_TEST_SUITE_P(, ProviderDialogTest, Values("social"));

TEST_P(ProviderDialogTest, APlayerWhoSendsNoMessageIsntAskedAgain) {
  int messages = 0;
  interceptor = [&](const server::HttpRequest& request) {
    if (!IsMessage(request)) return server.Answer(request);
    ++messages;
    return server::HttpReply{200, {}, R"({"cancelled": true})"};
  };
  StartAtHome(GetParam());
  SignIn();
  OpenInbox();
  ASSERT_TRUE(PressRow("INBOX/SEND_TITLE"));
  RunFor(3);
  StartAtHome(GetParam());
  OpenInbox();
  RunFor(3);
  EXPECT_EQ(messages, 1);
}

TEST_F(EditionTest, ARequestThatIsNoGiftGetsNoRow) {
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (request.path != "partner/messages") return reply;
    const Json gifts = Json::Parse(reply.body)["Messages"];
    if (gifts.Size() < 3) return reply;
    const Json forged = Json::Array(
        {Json(gifts[0]).Set("Type", "reset").Set("Data", "cheats"), Json(gifts[1]).Set("Data", ".."), gifts[2]});
    reply.body = Json::Object({{"Messages", forged}}).ToText();
    return reply;
  };
  StartAtHome("partner");
  SignIn();
  EXPECT_EQ(std::ranges::count(Get<InboxSystem>().GetRows(), "INBOX/GIFT_TITLE", &InboxRow::title), 1);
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
