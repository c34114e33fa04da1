#include "base/exceptions.h"
#include "framework/event_manager.h"
#include "platform/platform_hooks.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/platform/simulated_phone.h"
#include "tests/support/test_context.h"

namespace velkor::platform {
namespace {

using testing::ElementsAre;

struct UtilActionTest : PhoneTest, ISocialController {
  UtilActionTest() {
    bindMore = [this](TestModule& module) {
      module.Rebind<ISocialController>().To(static_cast<ISocialController&>(*this)).CrossContext();
    };
  }
  void SetUp() override {
    Launch();
    phone.calls.clear();
  }
  void LoadWebview(const std::string& url, bool, Callback onSuccess, Callback) override {
    phone.calls.push_back("publisher " + url);
    answerPage = std::move(onSuccess);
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
    for (const char* job : {"GoToURL", "WebView", "TevashWebView"}) Start(job, url);
  }
  EXPECT_THAT(openedAddresses, ElementsAre("https://a.example", "mailto:a@a.example", "market://details"));
  EXPECT_THAT(phone.calls, ElementsAre("web view https://a.example", "publisher https://a.example"));
}

TEST_F(UtilActionTest, AJobIsAnExactNameOrANumber) {
  Start("0", "https://a.example");
  EXPECT_THAT(openedAddresses, ElementsAre("https://a.example"));
  EXPECT_THROW(Start("gotourl"), ConfigException);
  Start("9");
  EXPECT_EQ(CountLogged("No UtilAction exists for 9."), 1);
}

TEST_F(UtilActionTest, OnlyThePublishersCloseReplyRaisesTheSignal) {
  int closes = 0;
  const Subscription listener = Get<EventManager>().webViewCloseSignal.AddListener([&closes] { ++closes; });
  Start("TevashWebView", "https://a.example");
  for (const char* reply : {R"({"response_code": 1, "value": "close"})", R"({"response_code": 0, "value": "open"})",
                            R"({"value": "close"})", "close", "[]"}) {
    answerPage(reply);
  }
  EXPECT_EQ(closes, 0);
  answerPage(R"({"response_code": 0, "value": "close"})");
  EXPECT_EQ(closes, 1);
}

TEST_F(UtilActionTest, ALockedLastGameGivesWayToTheFirstSlotWhichScreenshotsName) {
  Get<PlayerPrefs>().SetString(PlayerPrefsKey::last_slot_game_name, "Belfry");
  Start("PlayLastSlotGame");
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  RunFor(5);
  ASSERT_TRUE(Tap("MenuButton") && Tap("MainMenu/Help"));
  RunFor(1);
  Get<NativeBridge>().OnScreenshotCaptured();

  analytics::AWSBIEventDetails expected;
  expected.gameName = "LanternMoor";
  expected.dialogName = "HelpDialog";
  EXPECT_THAT(Events("m/ss"), ElementsAre(Json::Parse(expected.ToJsonText())));
}

TEST_F(UtilActionTest, TheMenuSharesSubjectAndLink) {
  ASSERT_TRUE(Tap("MenuButton") && Tap("MainMenu/Share"));
  RunFor(1);
  EXPECT_THAT(phone.calls, ElementsAre("share Play Dunmarrow with me: https://dunmarrow.example/play"));
  EXPECT_EQ(Events("m/10-nss").size(), 1);
}

}  // namespace
}  // namespace velkor::platform
