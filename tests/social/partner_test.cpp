/*
 * Plays the "partner" edition against a test server that runs inside the test, and checks sign-in,
 * event tracking, promotions, purchases and pushes. Requests of the program pass through the
 * interceptor, which can record them or change their replies, while tests also ask the server
 * directly to see its state. A test that sets its own interceptor replaces the fixture's, and with
 * it the filling of tracked and the use of promotion. Tests let time pass in frames, so a larger
 * frameTime makes long waits cheaper.
 */
#include "base/files.h"
#include "commerce/purchases/purchase_flow_controller.h"
#include "commerce/purchases/purchase_package_store.h"
#include "sequencer/routing/event_action.h"
#include "social/auth/social_user.h"
#include "social/partner/brask_event_tracker.h"
#include "social/partner/i_cross_promo_controller.h"
#include "social/partner/sdk/brask_sdk_settings.h"
#include "tests/social/edition_fixture.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::social {
namespace {

using testing::ElementsAre, testing::EndsWith;

struct PartnerTest : EditionTest {
  PartnerTest() {
    // Tracking requests are recorded and still answered by the server. The query for a promotion
    // is answered from here once a test has set one; until then the server picks its own.
    interceptor = [this](const server::HttpRequest& request) {
      if (request.path == "partner/track") tracked.push_back(Json::Parse(request.body));
      if (request.path == "partner/service/query" && promotion) return server::HttpReply{200, {}, promotion.ToText()};
      return server.Answer(request);
    };
  }
  /// The last parameter of each event with that id.
  std::vector<int64_t> Milestones(int id) {
    // Gives events that are still on their way time to arrive before the list is read.
    RunFor(0.2);
    std::vector<int64_t> amounts;
    for (const Json& entry : tracked) {
      // The event is JSON text inside a JSON field, so it is parsed a second time. An entry
      // without one becomes an empty object and matches no id.
      const Json event = Json::Parse(entry["Event"].AsText("{}"));
      // With params of [42,"x",-1] this takes -1, the last one; the parameters before it are
      // ignored.
      if (event["id"] == Json(id)) amounts.push_back(event["params"][event["params"].Size() - 1].AsLong(0));
    }
    return amounts;
  }
  // Lets 250 seconds pass before asking, because a query soon after the last promotion shows
  // nothing. Frames of 300 ms need about 830 steps for that where 50 ms would need 5000. The short
  // frames are put back before the query so that what follows runs at the usual pace.
  void AskForPromotion() {
    frameTime = std::chrono::milliseconds(300);
    RunFor(250);
    frameTime = std::chrono::milliseconds(50);
    Get<ICrossPromoController>().QueryBackToLobby();
  }

  std::vector<Json> tracked;
  Json promotion;
};

TEST(PartnerEventTest, IsCompactAscii) {
  // Characters beyond ASCII are escaped as UTF-16 units: é is the single unit 00E9, while the
  // emoji, U+1F600, needs the pair D83D and DE00.
  EXPECT_EQ(CreateEventJson(353004, Json::Array({42, "\"é😀", -1})),
            R"({"ver":2,"id":353004,"params":[42,"\"\u00E9\uD83D\uDE00",-1],"fill":[null,null,null]})");
}

TEST(PartnerCertificateTest, AnOutdatedBundleIsReplaced) {
  const TemporaryFolder content, profile;
  WriteFile(content.Path() / "ca-bundle.crt", "new");
  WriteFile(profile.Path() / "ca-bundle.crt", "ol");
  Resources resources;
  // Without a bundle in the resources the result is empty, even though the profile holds a copy.
  EXPECT_EQ(GetSslPemFilePath(resources, profile.Path(), "ca-bundle.crt"), "");
  resources.AddFolder(content.Path());
  EXPECT_EQ(ReadFile(GetSslPemFilePath(resources, profile.Path(), "ca-bundle.crt")), "new");
}

TEST_F(PartnerTest, APlayerWhomThePartnerHasNamedWronglyComesInAtTheNextTry) {
  StartAtHome("partner");
  SignIn();
  const std::string account = Account();
  // The flag lives in the lambda, hence mutable. The path is tested first, so other requests don't
  // use the flag up, and exchange makes just the first connect reply carry the wrong id.
  interceptor = [this, isWrong = true](const server::HttpRequest& request) mutable {
    server::HttpReply reply = server.Answer(request);
    if (request.path == "partner/connect" && std::exchange(isWrong, false))
      reply.body = Json::Parse(reply.body).Set("CoreUserId", 77).ToText();
    return reply;
  };
  StartAtHome("partner");
  EXPECT_EQ(Account(), account);
  EXPECT_EQ(Flow().GetCurrentUser()->name, "Anna Marsh");
}

TEST_F(PartnerTest, OnlyMilestonesAreTracked) {
  StartAtHome("partner");
  auto& tracker = Get<IBraskEventTracker>();
  for (int spin = 0; spin < 99; ++spin) tracker.LogSpin();
  // The jump from 400,000 to 2,500,000 is expected to report 2,000,000 alone, and 2,600,000 adds
  // nothing. The fall to 0 starts over, so 500,000 is reported although more had been reached
  // before.
  for (const int64_t xp : {400'000, 2'500'000, 2'600'000, 0, 500'000}) tracker.LogXp(xp);
  // The second "A" is no new game, so A, B and C give 1, 2 and 3; the fourth game, D, is not
  // reported.
  for (const char* game : {"A", "B", "A", "C", "D"}) tracker.LogSlotsGameStarted(game);
  tracker.LogNewInstall();

  EXPECT_THAT(Milestones(353004), ElementsAre(1, 50));
  EXPECT_THAT(Milestones(353005), ElementsAre(2'000'000, 500'000));
  EXPECT_THAT(Milestones(353006), ElementsAre(1, 2, 3));
  EXPECT_EQ(Milestones(353001).size(), 1u);
}

TEST_F(PartnerTest, AnIconLeadsToThePromotionAndItsLink) {
  StartAtHome("partner");
  AskForPromotion();
  ASSERT_TRUE(Tap("DogEar_P/Icon"));
  ASSERT_TRUE(TapInDialog("Simple_P/Link"));
  EXPECT_EQ(TextOf("Simple_P/NP-titleText"), "Lily Leap");
  Settle();
  EXPECT_THAT(openedAddresses, ElementsAre(EndsWith("pages/LilyLeap?language=en")));
  std::vector<std::string> actions;
  for (const Json& entry : tracked) {
    // Entries without an action, such as those that carry an event, are left out.
    if (entry["Action"]) actions.emplace_back(entry["Action"].AsText());
  }
  EXPECT_THAT(actions, ElementsAre("SL_ICON", "BUTTON", "SL_CLOSE"));

  // Asks again without the long wait of AskForPromotion, so no icon may appear.
  Get<ICrossPromoController>().QueryBackToLobby();
  RunFor(2);
  EXPECT_FALSE(FindActive("DogEar_P")) << "too soon";
  AskForPromotion();
  ASSERT_TRUE(Tap("DogEar_P/Icon"));
  ASSERT_TRUE(TapInDialog("Multilink5_P/Link3"));
  EXPECT_FALSE(FindActive("Multilink5_P/Link4"));
  Settle();
  EXPECT_THAT(openedAddresses.back(), EndsWith("pages/KiteHill?language=en"));
}

TEST_F(PartnerTest, WithoutABrowserAPromotionIsOverOnceItsLinkHasBeenPressed) {
  hasBrowser = false;
  StartAtHome("partner");
  // The message with the address has to stay on screen until the test itself taps Ok.
  dismissesMessages = false;
  AskForPromotion();
  ASSERT_TRUE(Tap("DogEar_P/Icon"));
  ASSERT_TRUE(TapInDialog("Simple_P/Link"));
  ASSERT_TRUE(TapInDialog("GenericDialog/Ok")) << "it tells the address";
  RunFor(2);
  EXPECT_FALSE(FindActive("Simple_P"));
}

TEST_F(PartnerTest, AnUnknownViewTypeIsReportedAndLaterPromotionsStillShow) {
  StartAtHome("partner");
  promotion = Json::Parse(R"({"Message": {"ViewType": "Survey"}})");
  AskForPromotion();
  RunFor(1);
  // The failure is told to the partner as the latest tracking request, with Success set to false.
  EXPECT_EQ(tracked.back()["Success"], Json(false));

  promotion = Json::Parse(R"({"Message": {"ViewType": "Simple", "Texts": {"MESSAGE": "Hello"}}})");
  AskForPromotion();
  EXPECT_TRUE(RunUntil([this] { return TextOf("Simple_P/NP-messageText") == "Hello"; }, 5));
  // This promotion brings a text but no link, so the dialog has to show without its link button.
  EXPECT_FALSE(FindActive("Simple_P/Link"));
}

TEST_F(PartnerTest, EachPaymentIsAwardedOnceAndOnlyAPendingOneStaysOpen) {
  // restarts starts the program anew while the payment is open; isAwarded tells whether credits
  // and a receipt are expected in the end.
  struct Case {
    const char* status;
    bool restarts, isAwarded;
  };
  StartAtHome("partner");
  // Asks the server directly, so the count doesn't depend on what the program knows. The device's
  // id selects the transactions.
  const auto openTransactions = [this] {
    const std::string body = Json::Object({{"InstallId", Get<Device>().Id()}}).ToText();
    return Json::Parse(server.Answer({"POST", "partner/store/transactions", {}, {}, body}).body)["Transactions"].Size();
  };
  const auto receipts = [this] {
    return server.GetWorld().accounts.Find(Account())->areas["Purchases"]["Receipts"].Size();
  };
  size_t awarded = 0;
  frameTime = std::chrono::milliseconds(200);
  for (const Case& one : {Case{"Success", false, true},
                          {"Cancelled", false, false},
                          {"Error", false, false},
                          {"Pending", false, true},
                          {"Pending", true, true}}) {
    SCOPED_TRACE(one.status);
    // Read anew for each case, since the awards of earlier ones stay in the balance.
    const Decimal before = Credits();
    // Has to come before Buy. A pending payment of 20 seconds is still open after the first 10
    // seconds and decided within the 40 that follow.
    Tell("control/partner/purchase", Json::Object({{"Status", one.status}, {"Seconds", 20}}));
    Get<commerce::PurchaseFlowController>().Buy(
        Get<commerce::PurchasePackageStore>().Packages().packageAwards.begin()->first);
    RunFor(10);
    // Compared as a string_view because == on two char pointers would compare addresses.
    if (one.status == std::string_view("Pending")) {
      EXPECT_EQ(openTransactions(), 1u);
      EXPECT_EQ(Credits(), before);
      EXPECT_THAT(messages, testing::Not(testing::IsEmpty()));
    }
    // The purchase that was being waited for is gone with the old program, so the new one has to
    // find the open payment and award it.
    if (one.restarts) StartAtHome("partner");
    RunFor(40);
    for (int dialog = 0; dialog < 4; ++dialog) {  // the award, and the purchase bonus's
      Get<ui::IDialogQueueManager>().CloseCurrentDialog(false);
      RunFor(2);
    }
    Settle();
    // The bool adds 0 or 1, so the running total over the five cases is 1, 1, 1, 2, 3. A payment
    // awarded twice would leave more receipts.
    EXPECT_EQ(receipts(), awarded += one.isAwarded);
    EXPECT_EQ(Credits() > before, one.isAwarded);
    EXPECT_EQ(openTransactions(), 0u);
  }
}

TEST_F(PartnerTest, APaymentFindsItsPurchaseHoweverTheReportsArrive) {
  StartAtHome("partner");
  frameTime = std::chrono::milliseconds(200);
  // The packages are reached by iterator, so the index must be below their number.
  const auto buy = [this](size_t package) {
    Get<commerce::PurchaseFlowController>().Buy(
        std::next(Get<commerce::PurchasePackageStore>().Packages().packageAwards.begin(), package)->first);
  };
  Tell("control/partner/purchase", Json::Object({{"Status", "Pending"}, {"Seconds", 300}}));
  buy(0);
  Settle();
  for (const size_t package : {0, 1}) {  // the same as the pending one, and another
    SCOPED_TRACE(package);
    // The pending one is looked up meanwhile, which reports this payment before its purchase is answered.
    server.Misbehave({.path = "partner/store/purchase", .trouble = server::Trouble::Delay, .seconds = 5});
    // In the first round two payments for the same package are under way, so the package alone
    // can't tell which purchase a report belongs to.
    buy(package);
    RunFor(2);
    EXPECT_TRUE(FindActive("WaitingAlert")) << "nothing else can be tapped";
    EXPECT_TRUE(RunUntil([this] { return FindActive("AwardDialog"); }, 10));
    for (int dialog = 0; dialog < 4; ++dialog) {  // the award, and the purchase bonus's
      Get<ui::IDialogQueueManager>().CloseCurrentDialog(false);
      RunFor(2);
    }
    Settle();
  }
}

TEST_F(PartnerTest, APurchaseWithADamagedReplyEndsAndIsAwarded) {
  // Has to name a field before the first Buy, since the interceptor reads it whenever a purchase
  // is answered.
  const char* damaged = nullptr;
  bool isListDamaged = false;
  interceptor = [&](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (request.path == "partner/store/purchase") {
      // An empty array stands where a plain value is expected, so the reply is valid JSON with one
      // unusable field.
      reply.body = Json::Parse(reply.body).Set(damaged, Json::Array()).ToText();
      // Only a damaged status spoils the next list of transactions too. That happens once, so a
      // later look-up is whole and can still lead to the award.
      isListDamaged = damaged == std::string_view("Status");
    } else if (request.path == "partner/store/transactions" && std::exchange(isListDamaged, false)) {
      // Takes the first transaction, so the list must not be empty here, and sends it back as the
      // only one with the same field damaged.
      Json transaction = Json::Parse(reply.body)["Transactions"][0];
      const Json list = Json::Array().Append(transaction.Set(damaged, Json::Array()));
      reply.body = Json::Object({{"Transactions", list}}).ToText();
    }
    return reply;
  };
  StartAtHome("partner");
  frameTime = std::chrono::milliseconds(200);
  for (const char* field : {"UserData", "Status", "TransactionId"}) {
    damaged = field;
    SCOPED_TRACE(field);
    const Decimal before = Credits();
    Get<commerce::PurchaseFlowController>().Buy(
        Get<commerce::PurchasePackageStore>().Packages().packageAwards.begin()->first);
    RunFor(5);
    EXPECT_FALSE(FindActive("WaitingAlert"));
    for (int dialog = 0; dialog < 6; ++dialog) {  // the failure, the award, and the purchase bonus's
      Get<ui::IDialogQueueManager>().CloseCurrentDialog(false);
      RunFor(5);
    }
    Settle();
    // Any rise will do: the test is about the purchase not being lost, not about its amount.
    EXPECT_GT(Credits(), before);
  }
}

TEST_F(PartnerTest, AClickedPushOpensItsLink) {
  StartAtHome("partner");
  // The push is clicked while the game is paused, so its link has to be followed when the game
  // resumes.
  Get<Device>().SetPaused(true);
  Tell("control/partner/push", Json::Object({{"Payload", "deeplink=Game&actionid=LanternMoor"}}));
  Get<Device>().SetPaused(false);
  EXPECT_TRUE(RunUntil(
      [this] { return IsHome() && Get<ui::IMainController>().GetCurrentAction()->actionId == "LanternMoor"; }, 20));
}

}  // namespace
}  // namespace velkor::social
