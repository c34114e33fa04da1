/*
 * Starts utility actions through the router, as game content would, and checks what reaches the
 * browser, the phone and the analytics. The fixture itself stands in for the publisher's web view
 * and for the collection book, so it can record a request and answer it later. Sharing is covered
 * from the menu, from a button in the scene and through the reports on its outcome.
 */
#include "base/exceptions.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "platform/platform_hooks.h"
#include "platform/sharing/native_share_controller.h"
#include "platform/sharing/share_button_controller.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/platform/simulated_phone.h"
#include "tests/support/test_context.h"
#include "ui/widgets/buttons/scaling_button.h"

namespace velkor::platform {
namespace {

using testing::ElementsAre;

struct UtilActionTest : PhoneTest, ISocialController, ICollectionBookActions {
  UtilActionTest() {
    // This is set in the constructor because SetUp launches the program, and the bindings are read
    // then.
    bindMore = [this](TestModule& module) {
      module.Rebind<ISocialController>().To(static_cast<ISocialController&>(*this)).CrossContext();
      module.Rebind<ICollectionBookActions>().To(static_cast<ICollectionBookActions&>(*this)).CrossContext();
    };
  }
  void SetUp() override {
    Launch();
    // The launch leaves calls of its own, such as the desk's install, which would upset the exact
    // lists below.
    phone.calls.clear();
  }
  void LoadWebview(const std::string& url, bool, Callback onSuccess, Callback) override {
    phone.calls.push_back("publisher " + url);
    // The answer is kept and not given, so a test decides when the page replies and with what.
    answerPage = std::move(onSuccess);
  }
  std::optional<sequencer::EventAction> GetCollectionBookDialogAction(std::string_view id, bool firstOpen) override {
    // The book's answer is itself an action that opens an address, so the address shows which
    // arguments arrived.
    return sequencer::EventAction(sequencer::EventActionSystem::UtilActions, "GoToURL",
                                  fmt::format("https://{}/{}", id, firstOpen ? "first" : "again"));
  }
  void Start(const std::string& job, const std::string& parameter = {}) {
    Get<sequencer::IActionRouter>().StartAction(
        sequencer::EventAction(sequencer::EventActionSystem::UtilActions, job, parameter));
  }

  Callback answerPage;
};

TEST_F(UtilActionTest, OnlyWebMailAndStoreAddressesOpen) {
  for (const char* url : {"https://a.example", "mailto:a@a.example", "market://details", "file:///etc/passwd",
                          "javascript:alert(1)", "-x", ""}) {
    // Each address goes through all three jobs. The mail and store addresses are expected once,
    // from "GoToURL" alone, since both web views take only the web address.
    for (const char* job : {"GoToURL", "WebView", "TevashWebView"}) Start(job, url);
  }
  EXPECT_THAT(openedAddresses, ElementsAre("https://a.example", "mailto:a@a.example", "market://details"));
  EXPECT_THAT(phone.calls, ElementsAre("web view https://a.example", "publisher https://a.example"));
}

TEST_F(UtilActionTest, AJobIsAnExactNameOrANumber) {
  Start("0", "https://a.example");
  EXPECT_THAT(openedAddresses, ElementsAre("https://a.example"));
  // A name in the wrong case throws, while a number without a job is only logged.
  EXPECT_THROW(Start("gotourl"), ConfigException);
  Start("9");
  EXPECT_EQ(CountLogged("No UtilAction exists for 9."), 1);
}

TEST_F(UtilActionTest, OnlyThePublishersCloseReplyRaisesTheSignal) {
  int closes = 0;
  const Subscription listener = Get<EventManager>().webViewCloseSignal.AddListener([&closes] { ++closes; });
  Start("TevashWebView", "https://a.example");
  // Each reply falls short in one way: a code other than 0, another value, no code at all, text
  // that is not JSON, or an array. A code that is left out must not count as 0.
  for (const char* reply : {R"({"response_code": 1, "value": "close"})", R"({"response_code": 0, "value": "open"})",
                            R"({"value": "close"})", "close", "[]"}) {
    answerPage(reply);
  }
  EXPECT_EQ(closes, 0);
  answerPage(R"({"response_code": 0, "value": "close"})");
  EXPECT_EQ(closes, 1);
}

TEST_F(UtilActionTest, ACollectionBookOpensThroughItsOwnAction) {
  sequencer::EventAction action(sequencer::EventActionSystem::UtilActions, "OpenCollectionBook", "owls");
  // The state is compared exactly, so "firstopen" is not a first opening and leads to the second
  // address.
  for (const char* state : {"FirstOpen", "firstopen"}) {
    action.actionStateId = state;
    Get<sequencer::IActionRouter>().StartAction(action);
  }
  EXPECT_THAT(openedAddresses, ElementsAre("https://owls/first", "https://owls/again"));
}

TEST_F(UtilActionTest, ALockedLastGameGivesWayToTheFirstSlotWhichScreenshotsName) {
  // The stored game is still locked for this player, so the first slot is started in its place and
  // named in the event.
  Get<PlayerPrefs>().SetString(PlayerPrefsKey::last_slot_game_name, "Belfry");
  Start("PlayLastSlotGame");
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  RunFor(5);
  ASSERT_TRUE(Tap("MenuButton"));
  ASSERT_TRUE(Tap("MainMenu/Help"));
  RunFor(1);
  Get<NativeBridge>().OnScreenshotCaptured();

  analytics::AWSBIEventDetails expected;
  expected.gameName = "LanternMoor";
  expected.dialogName = "HelpDialog";
  // The whole record is compared, so a detail that was not set above would fail the case.
  EXPECT_THAT(Events("m/ss"), ElementsAre(Json::Parse(expected.ToJsonText())));
}

TEST_F(UtilActionTest, TheMenuSharesSubjectAndLink) {
  ASSERT_TRUE(Tap("MenuButton") && Tap("MainMenu/Share"));
  RunFor(1);
  EXPECT_THAT(phone.calls, ElementsAre("share Play Dunmarrow with me: https://dunmarrow.example/play"));
  EXPECT_EQ(Events("m/10-nss").size(), 1);
}

TEST_F(UtilActionTest, AShareButtonSharesAndShowsOnlyWhenBothSwitchesAllow) {
  GameObject& object = engine->scene.Create("ShareButton", nullptr, &program->Root());
  auto& button = engine->scene.Create("Share", &object).AddComponent<ui::ScalingButton>();
  auto& controller = object.AddComponent<ShareButtonController>();
  RunFor(0.2);
  button.Click();
  EXPECT_THAT(phone.calls, ElementsAre(testing::StartsWith("share ")));

  // The two switches are set apart from each other, and one refusal is enough to hide the button.
  controller.SetAllowShowFromQuestWidget(false);
  controller.SetAllowShowFromConfig(true);
  EXPECT_FALSE(FindActive("ShareButton"));
  controller.SetAllowShowFromQuestWidget(true);
  EXPECT_TRUE(FindActive("ShareButton"));
  object.Destroy();  // before the services that it uses
}

TEST_F(UtilActionTest, AShareWithoutAChannelStillReportsItsOutcome) {
  Get<NativeShareController>().LogNativeShareChannel(R"json({"channel": "(null)", "completed": "true"})json");
  // An empty report gives no event, so the two calls leave one. In the first, "(null)" counts as
  // no channel, and the text "true" becomes a flag.
  Get<NativeShareController>().LogNativeShareChannel("{}");
  analytics::AWSBIEventDetails expected;
  expected.shareCompleted = true;
  EXPECT_THAT(Events("m/20-nsc"), ElementsAre(Json::Parse(expected.ToJsonText())));
}

}  // namespace
}  // namespace velkor::platform
