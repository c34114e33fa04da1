/*
 * Buys packages in the running program and compares what the player sees with what the server has
 * credited. Most tests go through Pay, which opens the store and answers the mock payment window,
 * then through ConfirmMessage or PageThroughAward for the outcome. Misbehave makes the server
 * delay, drop or refuse the purchase request, to show that a paid purchase stays pending until it
 * is credited, and is credited once. StartProgram stands for a restart, across which pending
 * payments must survive. Chip amounts are derived from the server's own store rules, not written
 * out here.
 */
#include "analytics/events/bi_events_list.h"
#include "base/containers/collections.h"
#include "base/text/number_format.h"
#include "commerce/purchases/purchase_flow_controller.h"
#include "commerce/purchases/purchase_package_store.h"
#include "config/localizer.h"
#include "config/texts/localization_config.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/device_profile.h"
#include "network/account/stored_credentials.h"
#include "network/session_controller.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/hud_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/widgets/buttons/base_button.h"

#include <gmock/gmock.h>

namespace velkor::commerce {

namespace {

using server::Trouble;
using testing::ElementsAre;

struct PurchaseTest : HudTest {
  void SetUp() override {
    // The edition has to be set before the base class starts up, and the balance read after it. A
    // test that changes the edition later must call StartProgram again.
    edition = "social";
    dismissesMessages = false;
    HudTest::SetUp();
    chipsBefore = ServerChips();
  }
  void OpenStore() {
    ASSERT_TRUE(Tap("StoreButton"));
    ASSERT_TRUE(RunUntil([this] { return FindActive("Medium/Buy"); }));
    RunFor(1.5);
  }
  /// Up to the answer of the payment window.
  void Pay(std::string_view button = "Ok") {
    OpenStore();
    ASSERT_TRUE(Tap("Medium/Buy"));
    ASSERT_TRUE(RunUntil([this] { return FindActive("MockPaymentDialog"); }));
    RunFor(0.5);
    ASSERT_TRUE(Tap(fmt::format("MockPaymentDialog/{}", button)));
  }
  void ConfirmMessage(std::string_view says) {
    ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog"); }));
    EXPECT_THAT(TextOf("GenericDialog/NP-messageText"), testing::HasSubstr(says));
    RunFor(0.5);
    ASSERT_TRUE(Tap("GenericDialog/Ok"));
  }
  void ShowGift() {
    ui::GenericDialog gift;
    gift.message = "A gift!";
    gift.ok = "META/UI_OK_BUTTON";
    Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::DEFAULT, gift);
  }
  // The award takes two taps: the first opens the box, the second closes the list of its contents.
  // The amount is compared with the Medium package, so this suits no other purchase.
  void PageThroughAward() {
    ASSERT_TRUE(RunUntil([this] { return FindActive("AwardDialog/Box"); }));
    RunFor(1);
    ASSERT_TRUE(Tap("AwardDialog/Ok"));
    RunFor(1);
    EXPECT_EQ(TextOf("Item0/Amount"), "+" + FormatNumber(mediumChips));
    ASSERT_TRUE(Tap("AwardDialog/Ok"));
    ASSERT_TRUE(RunUntil([this] { return !FindActive("AwardDialog"); }));
  }

  /// Of an event that has reached the server.
  Json DetailsOf(const analytics::BIEvent& event) {
    const Json records = Json::Parse(server.Answer({"GET", "analytics/records", {}, {}, {}}).body);
    for (const Json& record : records.Items()) {
      if (record["EG"].AsText() == event.awsEventGroup && record["EN"].AsText() == event.awsEventName)
        return record["Z"];
    }
    return {};
  }

  // Members are initialised in the order of their declaration: medium reads store, and mediumChips
  // reads medium, so they can't be rearranged.
  const Json store = server.GetWorld().ReadRules("Store"), medium = store["Packages"]["Medium"];
  // The bonus is added to the base amount: 20 percent, for instance, multiplies the chips by 120
  // and divides them by 100.
  const Decimal mediumChips = InChips(medium["Base"]["Bets"]) * (100 + medium["BonusPercent"].AsDecimal()) / 100;
  Decimal chipsBefore;
};

TEST_F(PurchaseTest, WhatWaitsBehindTheStoreIsShownAfterThePurchase) {
  OpenStore();
  ui::GenericDialog gift;
  gift.message = "A gift!";
  gift.ok = "META/UI_OK_BUTTON";
  Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::DEFAULT, gift);
  ASSERT_TRUE(Tap("Medium/Buy"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("MockPaymentDialog"); }));
  // One gift is queued behind the store and the other behind the payment window. Once the award is
  // done they appear in reverse, the latest first.
  gift.message = "Another gift!";
  Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::DEFAULT, gift);
  RunFor(0.5);
  ASSERT_TRUE(Tap("MockPaymentDialog/Ok"));
  PageThroughAward();
  ConfirmMessage("Another gift!");
  RunFor(0.5);
  ConfirmMessage("A gift!");
}

TEST_F(PurchaseTest, AnAwardThatStillLoadsFollowsThePlayerToAnotherScreen) {
  edition = "partner";
  // The fixture has already started with the social edition, so only a new start brings in the
  // partner's.
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The dialog's configuration takes four seconds. After 2.5 the award is still loading, which
  // leaves time to enter another screen before it opens.
  server.Misbehave({.path = "yendraconfig/AwardDialog", .trouble = Trouble::Delay, .seconds = 4});
  OpenStore();
  ASSERT_TRUE(Tap("Medium/Buy"));
  RunFor(2.5);
  ASSERT_FALSE(FindActive("AwardDialog"));
  ASSERT_TRUE(TapCard("LanternMoor"));
  PageThroughAward();
}

TEST_F(PurchaseTest, TheStoreSellsThePackageThatItShows) {
  OpenStore();
  EXPECT_EQ(TextOf("Medium/Buy/Text"), "$4.99");
  EXPECT_EQ(TextOf("Medium/Chips/Text"), FormatNumber(mediumChips));
  EXPECT_EQ(TextOf("Medium/Bonus/Text"), fmt::format("+{}%", medium["BonusPercent"].ToText()));
  EXPECT_FALSE(FindActive("Small/Bonus"));
  ASSERT_TRUE(Tap("NP-closeButton"));

  Pay();
  PageThroughAward();
  EXPECT_EQ(ServerChips(), chipsBefore + mediumChips);
  const Json sold = DetailsOf(analytics::BIEventsList::IAPComplete);
  EXPECT_EQ(sold["sInfo"].ToText(), R"({"c":"USD","v":4.99})");
  EXPECT_EQ(sold["cInfo"]["cp"].AsDecimal(), mediumChips);
  // The meters are checked after 2.8 seconds because the stamp card's dialog, expected 1.5 seconds
  // later, hides them.
  RunFor(2.8);
  EXPECT_TRUE(MetersReachTheServersBalances(0)) << "before the stamp card covers them";
  RunFor(1.5);
  EXPECT_EQ(TextOf("PurchaseBonusProgressDialog/Amount"),
            fmt::format("{} × your average purchase", store["BonusMultipliers"][0].ToText()));
  EXPECT_TRUE(FindActive("Slot1/Stamp"));
  EXPECT_FALSE(FindActive("Slot2/Stamp"));
  ASSERT_TRUE(Tap("PurchaseBonusProgressDialog/Ok"));
  EXPECT_TRUE(MetersReachTheServersBalances(8));
  OpenStore();
  EXPECT_THAT(TextOf("Body/Note"), testing::EndsWith("Stamps on your card: 1"));
}

TEST_F(PurchaseTest, PricesAreWrittenAsTheLanguageDoesUnlessThePartnerWordsThem) {
  OpenStore();
  auto& store = Get<PurchasePackageStore>();
  auto& texts = Get<config::Localizer>();
  // The two formats number their arguments differently. In the language's text, {0:L} gives 4 and
  // {1} gives 99; in a format passed by the caller, {0} gives USD and {1:N2} gives 4.99.
  texts.Import({.language = "de", .languageSource = {.font = {}, .data = {{"PRICE/USD", "{0:L},{1} $"}}}});
  texts.SetCurrentLanguageCode("de");
  EXPECT_EQ(store.GetDisplayPrice("Tier2"), "4,99 $");
  EXPECT_EQ(store.GetDisplayPrice("Tier2", "{0} {1:N2}"), "USD 4.99");

  // The partner's wording is keyed by product and replaces the computed price. The store is still
  // open, so its button must change without being reopened.
  store.SetPartnerPrices({{"dunmarrow.tier2", "4.99 dollars"}});
  EXPECT_EQ(TextOf("Medium/Buy/Text"), "4.99 dollars");
}

TEST_F(PurchaseTest, TheThirdPurchaseFillsTheStampCardAndWinsItsPrize) {
  // The prize is a multiple of the average purchase. Three equal purchases make that average the
  // chips of one Medium package.
  const Decimal prize = mediumChips * store["BonusMultipliers"][0].AsDecimal();
  for (int purchase = 1; purchase <= 3; ++purchase) {
    Pay();
    PageThroughAward();
    RunFor(4);
    // The third stamp completes the card, so the spin dialog comes instead of the progress dialog.
    if (purchase < 3) ASSERT_TRUE(Tap("PurchaseBonusProgressDialog/Ok"));
  }
  EXPECT_EQ(TextOf("PurchaseBonusSpinDialog/Amount"), FormatNumber(prize) + " chips");
  EXPECT_TRUE(FindActive("Slot3/Stamp"));
  ASSERT_TRUE(Tap("PurchaseBonusSpinDialog/Ok"));
  EXPECT_GE(ServerChips(), chipsBefore + mediumChips * 3 + prize);
  EXPECT_TRUE(MetersReachTheServersBalances(8));
}

TEST_F(PurchaseTest, APackageThatIsWithdrawnDisablesOnlyItsOwnButton) {
  OpenStore();
  // The offer is edited as a copy and takes effect only when it is set again, while the store is
  // showing.
  PurchasePackages packages = Get<PurchasePackageStore>().Packages();
  packages.packageAwards.Remove("Small");
  packages.packageAwards["Large"].chips.total = 1234;
  Get<PurchasePackageStore>().SetPurchasePackages(packages);
  EXPECT_FALSE(FindActive("Small/Buy")->Require<ui::BaseButton>().IsButtonEnabled());
  EXPECT_TRUE(FindActive("Large/Buy")->Require<ui::BaseButton>().IsButtonEnabled());
  EXPECT_EQ(TextOf("Large/Chips/Text"), "1,234");
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("No PurchasePackageId 'Small' found")));
}

TEST_F(PurchaseTest, AReplyFromBeforeALevelUpLeavesTheNewPackages) {
  network::CommonResponseBlock stale;
  // Naming the player's present level as the next one marks the reply as older than the level-up.
  // Its empty package list would otherwise take Medium out of the store.
  stale.nextLevelInfo = Get<player::PlayerProgressManager>().GetLevelInfo();
  stale.purchasePackages = Json::Object();
  Get<network::CommonResponseProcessor>().Process(stale, clock.UtcNow());
  EXPECT_TRUE(Get<PurchasePackageStore>().Packages().packageAwards.Contains("Medium"));
}

TEST_F(PurchaseTest, ACancelledOrFailedPaymentAwardsNothingAndSaysSo) {
  // The payment window's cancel button stands for a cancelled payment, its back button for a
  // failed one.
  for (const auto& [button, says] :
       {std::pair("NP-cancelButton", "cancelled"), {"NP-backButton", "did not go through"}}) {
    Pay(button);
    ConfirmMessage(says);
    ASSERT_TRUE(RunUntil([this] { return IsHome(); }));
  }
  EXPECT_EQ(ServerChips(), chipsBefore);
}

TEST_F(PurchaseTest, AFailedPaymentOffersSupport) {
  Pay("NP-backButton");
  ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog"); }));
  RunFor(0.5);
  // In the message about a failed payment, the cancel button leads to support, while Ok merely
  // closes it.
  ASSERT_TRUE(Tap("GenericDialog/NP-cancelButton"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("SupportDeskDialog"); }, 5));
}

TEST_F(PurchaseTest, APurchaseWhoseReplyIsLostIsAwardedOnce) {
  server.Misbehave({.path = "purchase/v2/cheat", .trouble = Trouble::Dropped});
  Pay();
  ConfirmMessage("as soon as");
  // The gift keeps the screen occupied while the payment is sent again, so the award has to wait
  // until it is closed. The exact balance then shows that the repeated request was not credited
  // twice.
  ShowGift();
  RunFor(10);
  EXPECT_FALSE(FindActive("AwardDialog")) << "the player is reading something else by now";
  ConfirmMessage("A gift!");
  PageThroughAward();
  EXPECT_EQ(ServerChips(), chipsBefore + mediumChips);
  EXPECT_TRUE(MetersReachTheServersBalances(8));
}

TEST_F(PurchaseTest, TheNextPlayerIsNotThankedForALatePayment) {
  server.Misbehave({.path = "purchase/v2/cheat", .trouble = Trouble::Dropped});
  Pay();
  ConfirmMessage("as soon as");
  ShowGift();
  RunFor(10);
  // The player's state is reset while the award waits behind the gift. Closing the gift must then
  // bring up nothing for the next player.
  Get<EventManager>().resetPlayerStateSignal.Dispatch();
  ConfirmMessage("A gift!");
  RunFor(3);
  EXPECT_FALSE(FindActive("AwardDialog"));
}

TEST_F(PurchaseTest, OnlyTheServersOwnRefusalEndsAPaidPurchase) {
  // This body names the error and the package, as the server's own refusals do. That alone makes
  // the refusal final: the ten seconds below would give a retry time to credit the chips.
  const Json refusal = Json::Object({{"Error", "The receipt is for no package."}, {"PurchasePackageId", "Medium"}});
  server.Misbehave({.path = "purchase/v2/cheat", .trouble = Trouble::Status, .status = 422, .body = refusal});
  Pay();
  ConfirmMessage("did not go through");
  RunFor(10);
  EXPECT_EQ(ServerChips(), chipsBefore);

  // This body has another form, as a proxy might send. Even with status 200 it settles nothing, so
  // the payment stays pending and a later attempt is awarded.
  const Json proxys = Json::Object({{"status", 400}, {"error", "Bad Request"}});
  for (const int status : {400, 200}) {
    // Each round credits a purchase, so the next one needs a fresh starting balance.
    chipsBefore = ServerChips();
    server.Misbehave({.path = "purchase/v2/cheat", .trouble = Trouble::Status, .status = status, .body = proxys});
    Pay();
    ConfirmMessage("as soon as");
    PageThroughAward();
    EXPECT_EQ(ServerChips(), chipsBefore + mediumChips) << status;
    RunFor(4);
    ASSERT_TRUE(Tap("PurchaseBonusProgressDialog/Ok"));
  }
}

TEST_F(PurchaseTest, APaymentIsSentInItsBuyersSessionsOnly) {
  std::vector<std::string> senders;
  interceptor = [&](const server::HttpRequest& request) {
    // Notes the account behind each payment request and passes the request on unchanged. Repeats
    // are left out, so a single entry means a single sender.
    if (request.path.starts_with("purchase/v2/cheat")) AddDistinct(senders, std::string(request.headers["X-QVA-ID"]));
    return server.Answer(request);
  };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Three failures keep the payment pending long enough for the account to change.
  server.Misbehave({.path = "purchase/v2/cheat", .trouble = Trouble::Status, .times = 3, .status = 502});
  Pay();
  ConfirmMessage("as soon as");

  auto& credentials = Get<network::StoredCredentials>();
  const std::string buyer = credentials.GetQvaId(), password = credentials.GetDevicePassword();
  const Json device = Json::Object({{"DeviceId", Get<network::DeviceProfile>().DeviceId()}});
  // Creates a second account for the same device behind the program's back. The expired session
  // then makes the program sign in with it, and thirty seconds give the pending payment time to go
  // out under the wrong name.
  const Json another = Json::Parse(server.Answer({"POST", "users/device", {}, {}, device.ToText()}).body);
  credentials.StoreAnonymousCredentials(another["QvaId"].AsText(), another["Password"].AsText());
  Get<network::SessionController>().SessionExpired();
  RunFor(30);
  // Only with the buyer back may the payment be sent and awarded.
  credentials.StoreAnonymousCredentials(buyer, password);
  StartProgram();
  PageThroughAward();
  EXPECT_EQ(ServerChips(), chipsBefore + mediumChips);
  EXPECT_THAT(senders, ElementsAre(buyer));
}

TEST_F(PurchaseTest, APackageThatIsNoLongerOfferedShowsWhatTheServerCredited) {
  // Two failures keep the payment unsettled while Medium is withdrawn. The award then can't take
  // its contents from the offer, yet must still show the right chips.
  server.Misbehave({.path = "purchase/v2/cheat", .trouble = Trouble::Status, .times = 2, .status = 502});
  Pay();
  ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog"); }));
  PurchasePackages packages = Get<PurchasePackageStore>().Packages();
  packages.packageAwards.Remove("Medium");
  Get<PurchasePackageStore>().SetPurchasePackages(packages);
  RunFor(0.5);
  ASSERT_TRUE(Tap("GenericDialog/Ok"));
  PageThroughAward();
}

TEST_F(PurchaseTest, ALatePaymentThatNamesNoPackageStaysOpenAtTheStore) {
  // One payload is empty and the other names only the account. Neither tells which package was
  // paid for, so each is reported and left open with the store instead of being guessed at.
  const std::string account = Json::Object({{"QvaId", Get<player::PlayerProgressManager>().AccountId()}}).ToText();
  for (const std::string& payload : {std::string(), account})
    Get<IStorePurchaser>().latePayments.Dispatch({.data = "paid"}, payload);
  RunFor(6);
  EXPECT_THAT(TakeErrors(), testing::AllOf(testing::SizeIs(2), testing::Each(testing::HasSubstr("it stays open"))));
}

TEST_F(PurchaseTest, APaymentSurvivesTheEndOfTheProgramAndItsReceiptReachesNoLog) {
  // A stored purchase of a kind this program does not know must neither block the others nor be
  // lost.
  const std::string ofNewerVersion = R"([{"Kind":"NewStore","Receipt":"dunmarrow.tier2:new"}])";
  Get<PlayerPrefs>().SetString(PlayerPrefsKey::PendingPurchases, ofNewerVersion);
  server.Misbehave({.path = "purchase/v2/cheat", .trouble = Trouble::Status, .status = 502});
  Pay();
  ASSERT_TRUE(RunUntil([this] { return FindActive("GenericDialog"); }));
  EXPECT_EQ(ServerChips(), chipsBefore);

  StartProgram();
  PageThroughAward();
  // The second restart shows that the awarded payment was removed from storage: nothing is awarded
  // or credited again.
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  RunFor(6);
  EXPECT_FALSE(FindActive("AwardDialog"));
  EXPECT_EQ(ServerChips(), chipsBefore + mediumChips);
  // The program's own entry is gone and the unknown one is kept to the letter.
  EXPECT_EQ(Get<PlayerPrefs>().GetString(PlayerPrefsKey::PendingPurchases), ofNewerVersion);
  // Receipts start with the product's name, as in the stored one above, so this prefix would
  // reveal one in the log.
  EXPECT_FALSE(HasLogged("dunmarrow.tier2:"));
}

}  // namespace

}  // namespace velkor::commerce
