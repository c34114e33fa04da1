/*
 * Checks the "regional" edition: the plugin's message bridge, the publisher's web pages, offers
 * and videos that pay chips, the exchange of gems and the exit dialog. The bridge is tested alone,
 * while the other tests start the program against a server inside the test, tap through dialogs
 * and let time pass. Expected amounts come from the server's own rules, so the tests follow when
 * those change. Replacements for services are set in bind before StartAtHome, and a test that
 * binds its own local objects stops the program before they go out of scope.
 */
#include "base/text/number_format.h"
#include "social/ads/i_advertising_sdk_controller.h"
#include "social/publisher/sdk/tevash_plugin.h"
#include "social/publisher/sdk/tevash_plus_settings.h"
#include "social/publisher/sdk/web_view.h"
#include "social/publisher/tv_interactive_webview.h"
#include "tests/social/edition_fixture.h"
#include "tests/support/recorded_events.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/system_dialogs.h"

namespace velkor::social {
namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

struct RecordingPlugin final : ITevashPlugin {
  void Initialize(TVPlugController&) override {}
  Json Call(std::string_view, const Json& arguments) override {
    // Keeps the last argument, which is the key the bridge expects back in the answer; the
    // arguments must not be empty.
    key = arguments[arguments.Size() - 1].AsText();
    return {};
  }
  std::string key;  // of the last call
};

TEST(PublisherBridgeTest, MessagesReachTheirHandlerOnceAndOnlyWhole) {
  // Each case pairs the messages sent with the texts that must be heard. K stands for the key of
  // the login call, and a leading + sends the rest through OnEvent2, whose messages come in parts.
  // There "1|2|hel" and "2|2|lo" make "hello" in either order, and a repeated part changes
  // nothing. Part numbers run from 1 to the total, so 0 or 3 of 2 and "x" are dropped, as are
  // parts that disagree on the total. A key serves for one answer, while "main" is heard each
  // time.
  const std::pair<std::vector<std::string>, std::vector<std::string>> cases[] = {
      {{"K|onLogin|a|b", "K|onLogin|again"}, {"a|b"}},
      {{"K|onLoginFail|x", "main|onLoginFail|y", "main|onLogin|z"}, {"failed x", "failed y", "z"}},
      {{"abc", "K|onLogin", "other|onLogin|x", "main|onProfileFail|x"}, {}},
      {{"main|onLogout|x"}, {"dashboard x"}},
      {{"+K|onLogin|2|2|lo", "+K|onLogin|2|2|xx", "+K|onLogin|1|2|hel"}, {"hello"}},
      {{"+K|onLogin|1|2|hel", "+K|onLogin|3|2|lo", "+K|onLogin|0|2|lo", "+K|onLogin|x|2|lo"}, {}},
      {{"+K|onLogin|3|3|lo", "+K|onLogin|1|2|hel"}, {}}};
  for (const auto& [messages, expected] : cases) {
    const LogCapture log;
    RecordingPlugin plugin;
    TVPlugController bridge(plugin, Named<Logger, "SOCIAL">(Logger::Get("SOCIAL")));
    std::vector<std::string> heard;
    // Makes a listener that puts its prefix before the text, so one list shows which handler was
    // reached: "x" through the failure handler becomes "failed x".
    const auto hear = [&heard](std::string prefix) {
      return [&heard, prefix](const std::string& text) { heard.push_back(prefix + text); };
    };
    const Subscription dashboard = bridge.onLogoutFromDashboard.AddListener(hear("dashboard "));
    // Has to run before the messages are sent, since this call hands the plugin the key that
    // replaces K.
    bridge.Login({hear(""), hear("failed ")});
    for (std::string message : messages) {
      // Replaces the single letter and leaves the bar, so "+K|onLogin" keeps its plus sign and its
      // fields.
      if (const size_t at = message.find("K|"); at != message.npos) message.replace(at, 1, plugin.key);
      message.starts_with('+') ? bridge.OnEvent2(message.substr(1)) : bridge.OnEvent(message);
    }
    EXPECT_EQ(heard, expected) << messages.front();
  }
}

struct PublisherTest : EditionTest {
  // The rules state rewards in bets, and InChips turns them into the chips that the balance should
  // gain.
  Decimal ForOffer(std::string_view offer) { return InChips(rules["BetsForOffers"][offer]); }
  Decimal ForGems(std::string_view gems) { return InChips(rules["BetsForGems"][gems]); }

  const Json rules = server.GetWorld().ReadRules("Publisher");
};

// Shows nothing and runs no script. It keeps the address and the scripts, and since url is open to
// the test, the view can be moved to another page behind the program's back.
struct RecordingWebView final : IWebView {
  void Load(const std::string& address, bool) override { url = address; }
  void Show() override {}
  void Hide() override {}
  std::string CurrentUrl() const override { return url; }
  void EvaluateJavaScript(const std::string& script) override { scripts.push_back(script); }
  std::string url;
  std::vector<std::string> scripts;
};

TEST_F(PublisherTest, OnlyThePublishersPagesAreHeard) {
  RecordingWebView view;
  bind = [&view](TestModule& module) { module.Rebind<IWebView>().To(static_cast<IWebView&>(view)); };
  int calls = 0;
  interceptor = [&](const server::HttpRequest& request) {
    // Adds 1 for a request to the publisher's API and 0 for others, which are answered just the
    // same.
    calls += request.path.starts_with("publisher/api/");
    return server.Answer(request);
  };
  StartAtHome("regional");
  const auto ask = [&](const char* url) {
    Get<TVInteractiveWebview>().LoadWebview(url, true, {});
    // Percent-decoded, the callback is a, a quote, a closing bracket and a line break: characters
    // that would end the string in a script if they were passed on as they are.
    view.receivedMessage.Dispatch(
        "tvplus://Request?path=%2Fkvt%2Fexchange%2F2&type=1&game_money=5&callback=a%22%29%0A");
  };
  // Each address contains the publisher's host name, but not as the host of an https page: the
  // scheme is plain http, the name goes on, or it stands before an @, in the path, behind a
  // backslash or in the query.
  for (const char* url :
       {"http://pages.publisher.example/", "https://pages.publisher.example.evil.example/",
        "https://pages.publisher.example@evil.example/", "https://evil.example/pages.publisher.example",
        "https://evil.example\\@pages.publisher.example/", "https://evil.example?pages.publisher.example"}) {
    ask(url);
  }
  RunFor(1);
  EXPECT_EQ(calls, 0);

  ask("https://pages.publisher.example/exchange");
  // The request came from a proper page, but the view shows another by the time the reply arrives,
  // so the result must not be handed to it.
  view.url = "https://evil.example/";
  RunFor(1);
  EXPECT_THAT(view.scripts, IsEmpty()) << "the view has moved on";

  ask("https://pages.publisher.example/exchange");
  RunFor(1);
  // The quote and the line break arrive escaped, so the callback remains one string argument. The
  // rest of the reply holds amounts and isn't compared here.
  EXPECT_THAT(view.scripts,
              ElementsAre(testing::StartsWith(R"js(popAndRunCallback("a\")\n", "{\"result_msg\":\"API_OK\",)js")));
  // The view is a local of this test and is destroyed before the fixture, so the program that uses
  // it has to end first.
  StopProgram();
}

TEST_F(PublisherTest, OnlyTheAmountsOfAnExchangeReachAnalyticsAndNoFieldReachesTheLog) {
  RecordingWebView view;
  analytics::RecordedEvents events;
  bind = [&](TestModule& module) {
    module.Rebind<IWebView>().To(static_cast<IWebView&>(view));
    module.Rebind<analytics::IEventTracker>().To(events).CrossContext();
  };
  StartAtHome("regional");
  Get<TVInteractiveWebview>().LoadWebview("https://pages.publisher.example/exchange", true, {});
  // Drops what the start and the loading of the page have tracked.
  events.lines.clear();
  // The maintenance call is expected to leave no event, the exchange of 5 gems a request and a
  // success, and that of 7 gems a request and a failure.
  for (const char* call :
       {"exchange%2Fmaintenance&game_money=5", "exchange%2F2&game_money=5", "exchange%2F2&game_money=7"}) {
    // The page claims 9 chips, yet the success event has to carry the server's amount for 5 gems.
    // The phone number is there to be looked for in the events and the log.
    view.receivedMessage.Dispatch(
        fmt::format("tvplus://Request?path=%2Fkvt%2F{}&type=1&chip=9&phone=555-01&callback=a", call));
    RunFor(1);
  }
  EXPECT_THAT(
      events.lines,
      ElementsAre(R"(p/10-tvxr {"xInfo":{"type":"1","chip":"9","game_money":"5"}})",
                  fmt::format(R"(p/20-tvxs {{"xInfo":{{"chip":{},"game_money":5}}}})", ForGems("5").ToText()),
                  HasSubstr("p/10-tvxr"), testing::AllOf(HasSubstr("p/90-tvxf"), HasSubstr("API_ERR_REQ_WRONG"))));
  for (const LogCapture::Line& line : log.Take()) EXPECT_THAT(line.text, testing::Not(HasSubstr("555-01")));
  StopProgram();
}

TEST_F(PublisherTest, EachOfferPaysOnce) {
  StartAtHome("regional");
  dismissesMessages = false;
  const Decimal before = Credits();
  TapInMenu("ProviderMenu/Offers");
  // The second tap on LilyLeap must not pay again, so the sum below counts each offer once.
  for (const char* offer : {"LilyLeap", "LilyLeap", "KiteHill", "NP-closeButton"})
    ASSERT_TRUE(TapInDialog(fmt::format("OfferWall/{}", offer)));
  ASSERT_TRUE(TapInDialog("GenericDialog/Ok"));
  Settle();
  EXPECT_EQ(Credits(), before + ForOffer("LilyLeap") + ForOffer("KiteHill"));

  TapInMenu("ProviderMenu/Offers");
  ASSERT_TRUE(TapInDialog("OfferWall/KiteHill"));
  EXPECT_FALSE(FindActive("OfferWall/KiteHill/Reward"));
  EXPECT_EQ(TextOf("OfferWall/BrambleMarket/Amount"), "+" + FormatNumber(ForOffer("BrambleMarket")));
  // Three taps before and one now: the page opens each time, also for an offer that has been paid.
  EXPECT_EQ(openedAddresses.size(), 4);
  const std::string again = Json::Object({{"UserId", Account()}}).ToText();
  // Goes past the program to show that the server itself refuses to pay the same account twice.
  EXPECT_EQ(
      server.Answer({.method = "POST", .path = "ad-network/offers/KiteHill", .query = {}, .headers = {}, .body = again})
          .status,
      409);
}

TEST_F(PublisherTest, TheOffersWaitForTheEndOfASpin) {
  StartAtHome("regional");
  // Holds dialogs back as a running spin does. The wall must be kept waiting rather than dropped,
  // since it is expected as soon as the hold ends.
  Subscription spin = Get<ui::IDialogQueueManager>().SuppressDialogsUnderPriority(ui::DialogsHeldBackBy::Spin);
  TapInMenu("ProviderMenu/Offers");
  RunFor(2);
  EXPECT_FALSE(FindActive("OfferWall"));
  spin.End();
  EXPECT_TRUE(TapInDialog("OfferWall/NP-closeButton"));
}

TEST_F(PublisherTest, TheSumOfAllOffersIsToldAtTheHighestLevel) {
  StartAtHome("regional");
  dismissesMessages = false;
  server.GetWorld().accounts.Find(Account())->level = server::LevelRules::kHighest;
  TapInMenu("ProviderMenu/Offers");
  Decimal bets;
  for (const char* offer : {"LilyLeap", "BrambleMarket", "KiteHill"}) {
    ASSERT_TRUE(TapInDialog(fmt::format("OfferWall/{}", offer)));
    // Sums up bets rather than chips, because the player's level decides what a bet is worth.
    bets += rules["BetsForOffers"][offer].AsDecimal();
  }
  ASSERT_TRUE(TapInDialog("OfferWall/NP-closeButton"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog/Ok"); }, 10));
  const Decimal usualBet = server.GetWorld().levels.At(server::LevelRules::kHighest).bet;
  // Offers of 2, 3 and 5 bets at a usual bet of 100 would have to be told as 1000 chips.
  EXPECT_THAT(TextOf("GenericDialog/NP-messageText"), HasSubstr(FormatNumber(bets * usualBet)));
}

TEST_F(PublisherTest, TheOffersComeBackAsTheyWereAfterAnError) {
  // Without a browser each tap on an offer brings up a message with the address, which interrupts
  // the wall.
  hasBrowser = false;
  StartAtHome("regional");
  dismissesMessages = false;
  const Decimal before = Credits();
  TapInMenu("ProviderMenu/Offers");
  for (const char* offer : {"LilyLeap", "KiteHill"}) {
    ASSERT_TRUE(TapInDialog(fmt::format("OfferWall/{}", offer)));
    ASSERT_TRUE(TapInDialog("GenericDialog/Ok")) << "it tells the address";
  }
  // The wall has to return with the state it had: the offer is marked as taken and the others
  // still show their amounts.
  EXPECT_TRUE(RunUntil([this] { return FindActive("OfferWall/KiteHill/Taken"); }));
  EXPECT_EQ(TextOf("OfferWall/BrambleMarket/Amount"), "+" + FormatNumber(ForOffer("BrambleMarket")));
  ASSERT_TRUE(TapInDialog("OfferWall/NP-closeButton"));
  ASSERT_TRUE(TapInDialog("GenericDialog/Ok")) << "it tells the reward";
  Settle();
  EXPECT_EQ(Credits(), before + ForOffer("LilyLeap") + ForOffer("KiteHill"));
}

TEST_F(PublisherTest, AVideoThatAnErrorHasEndedDoesNotComeBack) {
  StartAtHome("regional");
  dismissesMessages = false;
  TapInMenu("ProviderMenu/Video");
  ASSERT_TRUE(RunUntil([this] { return FindActive("RewardedVideo"); }));
  RunFor(1);
  // Brings up an error message while the video plays; once that is confirmed, the video must not
  // be resumed.
  ui::ShowUnopenedAddress(Get<ui::ILegacyDialogFactory>(), "https://game.example/");
  ASSERT_TRUE(TapInDialog("GenericDialog/Ok"));
  Settle();
  EXPECT_FALSE(FindActive("RewardedVideo"));
}

TEST_F(PublisherTest, AnOfferWithoutAnAnswerDelaysNoOther) {
  StartAtHome("regional");
  const Decimal before = Credits();
  server.Misbehave({.path = "ad-network/offers/LilyLeap"});
  TapInMenu("ProviderMenu/Offers");
  for (const char* offer : {"LilyLeap", "KiteHill", "NP-closeButton"})
    ASSERT_TRUE(TapInDialog(fmt::format("OfferWall/{}", offer)));
  RunFor(6);
  // The offer in trouble is paid as well within the six seconds, so the failure costs time but no
  // reward.
  EXPECT_EQ(Credits(), before + ForOffer("LilyLeap") + ForOffer("KiteHill"));
}

TEST_F(PublisherTest, AnOfferThatIsPaidLateReachesTheMeter) {
  std::optional<server::HttpRequest> offer;
  interceptor = [&](const server::HttpRequest& request) {
    if (!request.path.ends_with("offers/LilyLeap")) return server.Answer(request);
    // The request is kept and not passed on, so the server hasn't paid yet although the reply
    // already names the amount.
    offer = request;
    server::HttpReply reply{200, {}, Json::Object({{"Amount", ForOffer("LilyLeap")}}).ToText()};
    // Longer than the five seconds after which the test looks at the balance, so the reply comes
    // when the wall has long closed.
    reply.delay = std::chrono::seconds(10);
    return reply;
  };
  StartAtHome("regional");
  const Decimal before = Credits();
  TapInMenu("ProviderMenu/Offers");
  for (const char* name : {"LilyLeap", "NP-closeButton"}) ASSERT_TRUE(TapInDialog(fmt::format("OfferWall/{}", name)));
  RunFor(5);
  EXPECT_EQ(Credits(), before) << "the wall has closed, and the balances were read";
  ASSERT_TRUE(offer);
  // Now the server pays, after the program has read the balances, so the late reply is what must
  // bring the meter up to date.
  EXPECT_EQ(server.Answer(*offer).status, 200);
  RunFor(10);
  EXPECT_EQ(Credits(), before + ForOffer("LilyLeap"));
}

TEST_F(PublisherTest, AnExchangeClosesItsPageAndBothBalancesAreRight) {
  analytics::RecordedEvents events;
  bind = [&events](TestModule& module) { module.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  StartAtHome("regional");
  dismissesMessages = false;
  const Decimal before = Credits();
  TapInMenu("ProviderMenu/Exchange");
  ASSERT_TRUE(RunUntil([this] { return FindActive("PublisherPage/Button2"); }, 5));
  // Kept apart because the page has to repeat this offer after the refusal below.
  const std::string offer = fmt::format("15 gems buy {} chips", FormatNumber(ForGems("15")));
  EXPECT_EQ(TextOf("PublisherPage/NP-messageText"),
            fmt::format("5 gems buy {} chips,\n{}.", FormatNumber(ForGems("5")), offer));
  ASSERT_TRUE(TapInDialog("PublisherPage/Button2"));
  EXPECT_TRUE(RunUntil([this] { return !FindActive("PublisherPage"); }, 3));
  RunFor(3);
  EXPECT_EQ(Credits(), before + ForGems("15"));
  // The player starts with 20 gems, so 15 spent leave 5.
  EXPECT_EQ(TextOf("PremiumMeter/Text"), "5");
  // Doubled braces stand for single ones in the format. Other events may be recorded around this
  // one.
  EXPECT_THAT(events.lines,
              testing::Contains(fmt::format(R"(p/10-tvxr {{"xInfo":{{"type":"1","chip":"{}","game_money":"15"}}}})",
                                            ForGems("15").ToText())));

  TapInMenu("ProviderMenu/Exchange");
  // The 5 gems left can't pay for 15, so the page stays open, explains itself and still makes its
  // offers.
  ASSERT_TRUE(TapInDialog("PublisherPage/Button2"));
  EXPECT_TRUE(
      RunUntil([this] { return TextOf("PublisherPage/NP-messageText").starts_with("You don't have enough"); }, 5));
  EXPECT_THAT(TextOf("PublisherPage/NP-messageText"), HasSubstr(offer));
  EXPECT_TRUE(TapInDialog("PublisherPage/NP-closeButton"));
  StopProgram();
}

TEST_F(PublisherTest, AnExchangeWhoseRepliesAreLostIsPaidOnceAlsoWithAnotherTap) {
  StartAtHome("regional");
  const Decimal before = Credits();
  // Both the first try and its automatic repeat lose their reply, which is why the page reports a
  // failure although the exchange may have been made.
  server.Misbehave({.path = "publisher/api", .trouble = server::Trouble::Dropped, .times = 2});
  TapInMenu("ProviderMenu/Exchange");
  ASSERT_TRUE(TapInDialog("PublisherPage/Button1"));
  ASSERT_TRUE(RunUntil([this] { return TextOf("PublisherPage/NP-messageText").starts_with("That didn't work"); }, 5));
  // The first tap repeats the exchange that seemed to fail and must not be charged again: 20 gems
  // become 15. The next one is made on a newly opened page and counts, leaving 10.
  for (const int gems : {15, 10}) {  // the same exchange, then a second one
    ASSERT_TRUE(TapInDialog("PublisherPage/Button1"));
    EXPECT_TRUE(RunUntil([this] { return !FindActive("PublisherPage"); }, 5));
    RunFor(3);
    EXPECT_EQ(Credits(), before + ForGems("5") * (gems == 15 ? 1 : 2));
    EXPECT_EQ(TextOf("PremiumMeter/Text"), std::to_string(gems));
    if (gems == 15) TapInMenu("ProviderMenu/Exchange");
  }
}

TEST_F(PublisherTest, AnExchangeWhosePageIsClosedTooEarlyReachesTheMetersAndTheNextOneIsAnother) {
  StartAtHome("regional");
  const Decimal before = Credits();
  int exchanges = 0;
  // A failed ASSERT leaves just this lambda, which therefore returns nothing, and the test goes on
  // with the next exchange.
  const auto exchange = [&] {
    TapInMenu("ProviderMenu/Exchange");
    ASSERT_TRUE(TapInDialog("PublisherPage/Button1"));
    static_cast<void>(TapInDialog("PublisherPage/NP-closeButton"));  // the last one closes by itself
    // Long enough for the meters to catch up when the page that would have heard the result is
    // gone.
    RunFor(40);
    // The count goes up here, before the gems are compared: the three calls expect 1, 2 and 3
    // times the chips and 15, 10 and 5 gems.
    EXPECT_EQ(Credits(), before + ForGems("5") * ++exchanges);
    EXPECT_EQ(TextOf("PremiumMeter/Text"), std::to_string(20 - 5 * exchanges));
  };
  server.Misbehave({.path = "publisher/api", .trouble = server::Trouble::NoAnswer});  // only the second try arrives
  exchange();
  // Both tries lose their reply, so the balances have to be learned in another way. The exchange
  // after this one must count as new and not as its repeat.
  server.Misbehave({.path = "publisher/api", .trouble = server::Trouble::Dropped, .times = 2});
  exchange();
  exchange();
}

TEST_F(PublisherTest, OnlyAWholeVideoIsRewardedAndASecondTapPlaysNoOther) {
  StartAtHome("regional");
  dismissesMessages = false;
  Decimal before = Credits();
  // late is a sum that reaches the account while the reward is still waiting on screen.
  const Decimal reward = InChips(rules["BetsForVideo"]), late = 500;
  TapInMenu("ProviderMenu/Video");
  ASSERT_TRUE(TapInDialog("RewardedVideo/NP-closeButton"));
  // Time enough for a reward message to turn up if the broken-off video had wrongly earned one.
  RunFor(8);
  EXPECT_TRUE(Get<ui::IDialogQueueManager>().AreDialogsFinished());

  TapInMenu("ProviderMenu/Video");
  ASSERT_TRUE(RunUntil([this] { return FindActive("RewardedVideo"); }, 5));
  // Asks for a second video while the first plays; it must not start one that would pay again or
  // leave a dialog behind.
  Get<IAdvertisingSdkController>().ShowRewardedVideoAd();
  ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog/Ok"); }, 15));
  RunFor(1);
  EXPECT_EQ(TextOf("ChipMeter/Text"), FormatNumber(before)) << "until the player collects them";
  server.GetWorld().accounts.Find(Account())->balances["Credits"] += late;  // the ad network's word took its time
  ASSERT_TRUE(Tap("GenericDialog/Ok"));
  RunFor(10);
  // The meter has to show both the 500 that came meanwhile and the reward. The assignment also
  // moves before on for the last part of the test.
  EXPECT_EQ(TextOf("ChipMeter/Text"), FormatNumber(before += late + reward));
  EXPECT_TRUE(Get<ui::IDialogQueueManager>().AreDialogsFinished());

  TapInMenu("ProviderMenu/Video");
  ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog/Ok"); }, 15));
  Get<ui::IDialogQueueManager>().DeactivateActiveDialog();  // as a change of screen drops those that wait
  RunFor(10);
  // The message was dropped without a tap, and the reward has to reach the meter all the same.
  EXPECT_EQ(TextOf("ChipMeter/Text"), FormatNumber(before + reward));
}

TEST_F(PublisherTest, AVideoThatCannotBeLoadedOrPlayedEndsWithAMessage) {
  // The first prefix fails every request to the ad network, the second just those below videos/,
  // so the failure comes at different stages.
  for (const char* failing : {"ad-network/", "ad-network/videos/"}) {
    interceptor = [this, failing](const server::HttpRequest& request) {
      return request.path.starts_with(failing) ? server::HttpReply{503, {}, ""} : server.Answer(request);
    };
    StartAtHome("regional");
    // Leaves out what the earlier pass or the start has shown, so the one message expected is that
    // of this video.
    messages.clear();
    TapInMenu("ProviderMenu/Video");
    Settle();
    Settle();
    EXPECT_THAT(messages, ElementsAre("DIALOG/NO_ADS_TITLE")) << failing;
  }
}

TEST_F(PublisherTest, TheExitDialogAdvertisesTheGamesInTurn) {
  StartAtHome("regional");
  dismissesMessages = false;
  std::string shown;
  for (int turn = 0; turn < 4; ++turn) {
    PressBackKey();
    RunFor(1);
    for (const std::string game : {"LilyLeap", "BrambleMarket", "KiteHill"}) {
      if (!FindActive("ExitDialogKO/" + game)) continue;
      shown += game.front();
      // Following the advertisement leaves the exit dialog open, so it has to be cancelled below
      // before the next turn.
      ASSERT_TRUE(TapInDialog("ExitDialogKO/" + game));
      EXPECT_THAT(openedAddresses.back(), testing::EndsWith(game + "?language=en"));
    }
    ASSERT_TRUE(TapInDialog("ExitDialogKO/NP-cancelButton"));
    Settle();
  }
  // Which game comes first is left open, but not the order: LilyLeap, BrambleMarket, KiteHill, and
  // the fourth turn is back at the first.
  EXPECT_THAT(shown, testing::AnyOf("LBKL", "BKLB", "KLBK"));
}

}  // namespace
}  // namespace velkor::social
