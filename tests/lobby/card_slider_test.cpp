/*
 * Drives the lobby's card screens, from the games to the rewards and the wallet, in a running
 * program against a test server, and checks what the player sees, what the server holds and what
 * stays on the device. The fixture starts the program and brings it home; a test then opens a
 * screen through the action router, presses cards and waits for the outcome. Tests that need a
 * dialog switch dismissesMessages off before it can appear, and many switch it on again afterwards
 * so that the program can go on. The last two tests check the arithmetic of the card strip without
 * a program.
 */
#include "base/containers/collections.h"
#include "base/files.h"
#include "commerce/rewards/rewards_manager.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/templates/templates.h"
#include "framework/config_manager.h"
#include "framework/game_manager.h"
#include "framework/prefs/player_prefs.h"
#include "lobby/lobby_catalogue.h"
#include "lobby/menu_cards/progress_card.h"
#include "lobby/rewards/reward_dialog.h"
#include "lobby/rewards/rewards_view.h"
#include "lobby/slider/lobby_view.h"
#include "player/balances_api_controller.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/auth/social_auth_flow_controller.h"
#include "tests/support/edited_documents.h"
#include "tests/support/hud_fixture.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/widgets/buttons/base_button.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <regex>

namespace velkor::lobby {

namespace {

using sequencer::EventActionPreset;

struct CardSliderTest : HudTest {
  /// Of the first reward.
  const Decimal price = server.GetWorld().ReadRules("Rewards")["Rewards"][0]["Cost"].AsDecimal();

  // The edition must be chosen before the program starts. One test calls this again in its middle
  // to restart the program.
  void SetUp() override {
    edition = "social";
    StartProgram();
    ASSERT_TRUE(ArriveHome());
  }
  // Null while the program isn't at home or another kind of screen is shown, so it can be polled
  // with RunUntil.
  template <class View>
  View* Shown() {
    return IsHome() ? dynamic_cast<View*>(Get<ui::IMainController>().GetSubview()) : nullptr;
  }
  // Throws instead of asserting, because a fatal assertion needs a function that returns void. The
  // screen is looked up again at the end, after the two seconds in which it settles.
  template <class View>
  View& Open(EventActionPreset preset) {
    Get<sequencer::IActionRouter>().StartAction(preset);
    // Home and the games are both a LobbyView, so without this pause the wait below could be
    // satisfied by the screen that is about to go.
    RunFor(0.5);
    if (!RunUntil([this] { return Shown<View>(); })) throw std::runtime_error("The screen doesn't open.");
    RunFor(2);
    return *Shown<View>();
  }
  void SignIn() {
    // A failed assertion here ends this helper but not the test that called it.
    const TaskHandle login = Get<social::ISocialAuthFlowController>().Login("test");
    ASSERT_TRUE(RunUntil([&] { return !login.IsRunning() && IsHome(); }));
    RunFor(3);
  }
  static void Press(GameObject& card) { card.Require<ui::BaseButton>().Click(); }
  /// For a player who has signed in and can just buy it.
  void OpenFirstReward() {
    // Afterwards the dialog is open and the account holds five points more than the price, so a
    // purchase leaves exactly 5. Messages are no longer dismissed from here on, or the dialog
    // would vanish before the test can tap it; a caller switches that back on when it has finished
    // with the dialog.
    SignIn();
    ServerAccount().balances["Loyalty"] = price + 5;
    Get<player::BalancesApiController>().Verify();
    dismissesMessages = false;
    Press(*Open<RewardsView>(EventActionPreset::Rewards).GetActivePageCards().front());
    RunFor(1.5);
  }
};

TEST_F(CardSliderTest, AGameIsDownloadedAndOpenedFromItsCard) {
  LobbyView& games = Open<LobbyView>(EventActionPreset::Games);
  EXPECT_EQ(games.CurrentMenu(), "Games");
  const Ref<GameObject> card = games.GetActivePageCards().front();
  // The number of taps isn't fixed, since some may go to the download and a later one to opening
  // the game. The Ref is tested in each round because the card can disappear when the lobby gives
  // way to the slot.
  for (int i = 0; i < 5 && card && !SlotContext(); ++i) {
    Press(*card);
    RunFor(3);
  }
  ASSERT_TRUE(RunUntil([this] { return SlotContext() && IsHome(); }));
  ASSERT_TRUE(LeaveSlot());
  EXPECT_TRUE(RunUntil([this] { return Shown<LobbyView>(); }));
}

TEST_F(CardSliderTest, AnActionPagesToItsCardAndAReloadStaysThere) {
  LobbyView& games = Open<LobbyView>(EventActionPreset::Games);
  EXPECT_EQ(games.GetPageNumber(), 1);
  // The games are on the screen already, so the action has to turn the pages of that same view,
  // which is the one asked for its page number afterwards.
  Get<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Lobby, "Games", "PedlarsCart"));
  RunFor(1);
  const int page = games.GetPageNumber();
  EXPECT_GT(page, 1);
  games.Reload();
  RunFor(4);
  EXPECT_EQ(games.GetPageNumber(), page);
}

TEST_F(CardSliderTest, TheLobbyReturnsToTheLastGamesCardUnlessThePlayerHasSeenTheRewards) {
  // Each call goes home and sets the last game again, so the second result doesn't depend on the
  // first. Only the visit to the rewards differs between the two, and it brings the games back to
  // page 1.
  const auto pageAfter = [this](EventActionPreset screen) {
    Open<LobbyView>(EventActionPreset::Home);
    Get<GameManager>().previousGameId = "PedlarsCart";
    if (screen == EventActionPreset::Rewards) Open<RewardsView>(screen);
    return Open<LobbyView>(EventActionPreset::Games).GetPageNumber();
  };
  EXPECT_GT(pageAfter(EventActionPreset::Home), 1);
  EXPECT_EQ(pageAfter(EventActionPreset::Rewards), 1);
}

TEST_F(CardSliderTest, ACardWhoseArtFailedToDownloadTriesAgainWhenItIsTapped) {
  using enum ProgressCard::Status;
  // The trouble must be in place before the games are opened, as that is when the cards fetch
  // their art. The test ends it itself, and only then taps the card.
  server.Misbehave({.path = "assets/dunmarrow/cards/_lanternmoor", .trouble = server::Trouble::Status, .times = 0});
  auto& card = Open<LobbyView>(EventActionPreset::Games).GetActivePageCards().front()->Require<ProgressCard>();
  ASSERT_TRUE(RunUntil([&] { return card.GetStatus() == CARD_DOWNLOAD_REQUIRED && IsHome(); }));
  server.GetWorld().misbehaviours.Clear();
  Press(card.Object());
  EXPECT_TRUE(RunUntil([&] { return card.GetStatus() == READY; }));
}

// Adds a shader name to one card by replacing a piece of the document's text. This happens in the
// constructor because SetUp starts the program, which must find both the binding and the edited
// document.
struct GreyCardTest : CardSliderTest {
  GreyCardTest() {
    bind = [this](TestModule& module) { documents.Bind(module); };
    documents.EditText("LobbyCards", R"("Id":"LanternMoor",)", R"("Id":"LanternMoor","ShaderName":"Grey",)");
  }
  // The members are destroyed before the base classes, so the program has to stop here while the
  // documents it is bound to still exist.
  ~GreyCardTest() override { StopProgram(); }
  EditedDocuments documents{*this};
};

TEST_F(GreyCardTest, AGamesArtIsDrawnWithTheShaderThatItsCardNames) {
  const GameObject& card = *Open<LobbyView>(EventActionPreset::Games).GetActivePageCards().front();
  // The figure and its material may each be absent while the art is loading, so both are checked
  // in every round before the shader is read.
  EXPECT_TRUE(RunUntil([&] {
    const GameObject* figure = card.Find("Top/Foreground");
    const Shared<Material> material = figure ? figure->Require<SpriteRenderer>().SharedMaterial() : Shared<Material>();
    return material && material->GetShader() == Shader::Grey;
  }));
}

TEST_F(CardSliderTest, TheAwardsOfANewLevelReachTheMetersOnce) {
  dismissesMessages = false;
  ASSERT_TRUE(OpenSlot());
  // One point short of the threshold, so that the next spin crosses it: with a threshold of 100
  // the account would start at 99.
  ServerAccount().balances["LevelIndexPoint"] = server.GetWorld().levels.At(1).points - 1;
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("LevelUpDialog"); }));
  dismissesMessages = true;
  ASSERT_TRUE(RunUntil([this] { return !FindActive("LevelUpDialog"); }));
  // An award that was added twice on the client, or not at all, would leave a meter apart from the
  // server's balance.
  EXPECT_TRUE(MetersReachTheServersBalances(8));
}

TEST_F(CardSliderTest, TheWalletAsksGuestsToSignInAndOpensThen) {
  dismissesMessages = false;
  Get<sequencer::IActionRouter>().StartAction(EventActionPreset::Wallet);
  ASSERT_TRUE(RunUntil([this] { return FindActive("FacebookLoginDialog"); }, 5));
  EXPECT_THAT(TextOf("FacebookLoginDialog/NP-messageText"), testing::HasSubstr("wallet"));
  RunFor(1);
  ASSERT_TRUE(Tap("NP-logIntoFacebookBtn"));
  dismissesMessages = true;
  // Nothing asks for the wallet a second time. The action that was interrupted by the sign-in has
  // to carry on by itself.
  EXPECT_TRUE(RunUntil([this] { return Shown<RewardsWalletView>(); }));
}

TEST_F(CardSliderTest, ARewardIsBoughtWithLoyaltyPointsAndKeptInTheWallet) {
  OpenFirstReward();
  ASSERT_TRUE(Tap("RewardDialog/Ok"));
  dismissesMessages = true;
  // The account began with the price and 5 more, so 5 shows that the price was taken exactly once.
  ASSERT_TRUE(RunUntil([this] { return ServerAccount().balances["Loyalty"] == 5; }));
  RunFor(3);

  EXPECT_EQ(Open<RewardsWalletView>(EventActionPreset::Wallet).GetActivePageCards().size(), 1u);
  EXPECT_EQ(TextOf("Bottom/Title"), "Tea for two");
}

TEST_F(CardSliderTest, ARewardHasALinkBeforeItsPurchaseAndAnotherAfterIt) {
  // Lets the server answer and then writes two links into the reward. The reply with the details
  // is the reward itself, while a purchase holds it as the first of its PurchasedRewards, so each
  // is taken apart and put together differently. Other replies pass unchanged.
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    const bool isDetails = request.path.ends_with("v2/details"), isPurchase = request.path.ends_with("v2/purchase");
    if (!isDetails && !isPurchase) return reply;
    const Json body = Json::Parse(reply.body);
    // The link for after the purchase comes first in the list, so a dialog that took the first
    // link instead of choosing by type would fail the check of the label.
    const Json reward = Json(isDetails ? body : body["PurchasedRewards"][0]).Set("Links", Json::Parse(R"([
        {"Type": "Post", "Url": "https://a.example/map"},
        {"Type": "Pre", "Url": "https://a.example/photos", "Label": "Photos", "Description": "See it first"}])"));
    reply.body = (isDetails ? reward : Json(body).Set("PurchasedRewards", Json::Array({reward}))).ToText();
    return reply;
  };
  // SetUp has already run the program without the interceptor, so it starts anew before any reward
  // is opened.
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  OpenFirstReward();
  EXPECT_EQ(TextOf("RewardDialog/Link/text"), "Photos");
  ASSERT_TRUE(Tap("RewardDialog/Link"));
  ASSERT_TRUE(Tap("RewardDialog/Ok"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("RewardCode/Link"); }));
  RunFor(1);
  EXPECT_TRUE(FindActive("RewardCode/Image/Top/Background")) << "not the reward's picture";
  ASSERT_TRUE(Tap("RewardCode/Link"));
  // The order matters: the first address was opened from the offer and the second from the dialog
  // that follows the purchase.
  EXPECT_THAT(openedAddresses, testing::ElementsAre("https://a.example/photos", "https://a.example/map"));
}

TEST_F(CardSliderTest, ARewardThatIsSentToSomebodyNeedsAllFieldsOfItsDialog) {
  SignIn();
  dismissesMessages = false;
  Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
      ui::DialogPriority::REWARDS, LobbyBundle(Get<ConfigManager>().Config()), "prefabs/dialogs/RewardDialog",
      [this](ui::Dialog& dialog) {
        Scene& scene = engine->scene;
        // The two fields are added by hand under the dialog's body, and before Show, so that the
        // dialog can find them when it is filled. std::exchange returns the old height and stores
        // the next, which puts LastName at 190 and Email at 50.
        GameObject& form = scene.Create("Form", dialog.Object().Find("Body"));
        form.SetLocalPosition({320, 0, -3});
        for (float y = 190; const char* name : {"LastName", "Email"}) {
          GameObject& field = scene.Instantiate(*engine->resources.Load<Template>("Widgets/TextField"), &form);
          field.SetName(name);
          field.SetLocalPosition({0, std::exchange(y, y - 140), 0});
        }
        dialog.Object().Require<RewardDialog>().Show({}, nullptr, {});
      });
  ASSERT_TRUE(RunUntil([this] { return FindActive("RewardDialog/Ok"); }));
  RunFor(1);
  // Forty backspaces clear whatever the field held, which is enough for the 16 characters of the
  // first address, and the new text follows. The result tells whether the button can be pressed
  // with all that has been typed so far.
  const auto canBuyWith = [this](std::string_view field, std::string_view text) {
    EXPECT_TRUE(Tap(field));
    engine->scene.System<Input>().Type(std::string(40, '\b').append(text));
    RunFor(0.1);
    return FindActive("RewardDialog/Ok")->Require<ui::BaseButton>().IsButtonEnabled();
  };
  // The address alone isn't enough while the last name is empty. The last check replaces a good
  // address with one that has two dots in a row, which disables the button again although both
  // fields are filled.
  EXPECT_FALSE(canBuyWith("Email", "anna@example.com"));
  EXPECT_TRUE(canBuyWith("LastName", "Marsh"));
  EXPECT_FALSE(canBuyWith("Email", "anna@example..com"));
}

TEST_F(CardSliderTest, ARewardThatComesOncePerPlayerIsNotOfferedAgain) {
  SignIn();
  ServerAccount().balances["Loyalty"] = 1200;
  ServerAccount().level = 5;
  auto& screen = Open<RewardsView>(EventActionPreset::Rewards);
  screen.ShowNextPage();
  RunFor(1);
  TaskScope tasks(Get<CoroutineRunner>());
  // The lambda object is gone at the end of this statement while its coroutine still runs, so a
  // capture would dangle. The manager is passed as a parameter instead, because the coroutine
  // keeps its parameters.
  const TaskHandle purchase = tasks.Start([](commerce::RewardsManager& rewards) -> Task<> {
    co_await rewards.CoPurchase(104, {"Anna", "Marsh", "anna@example.com"});
  }(Get<commerce::RewardsManager>()));
  ASSERT_TRUE(RunUntil([&] { return !purchase.IsRunning(); }));
  dismissesMessages = false;
  Press(*screen.GetActivePageCards().front());
  ASSERT_TRUE(RunUntil([this] { return FindActive("RewardDialog/Reason"); }));
  EXPECT_EQ(TextOf("RewardDialog/Reason"), "You have this reward already.");
  EXPECT_FALSE(FindActive("RewardDialog/Ok"));
  ASSERT_TRUE(Tap("RewardDialog/NP-closeButton"));

  // A reference to the manager's own list, so the same name shows the offers before and after the
  // reload. The purchase alone doesn't remove the offer, which is why the card can still be
  // pressed and has to explain itself; the reload does.
  const std::vector<commerce::Reward>& offered = Get<commerce::RewardsManager>().Rewards();
  EXPECT_TRUE(FindBy(offered, 104, &commerce::Reward::offerId));
  screen.Reload();
  RunFor(4);
  EXPECT_FALSE(FindBy(offered, 104, &commerce::Reward::offerId));
}

TEST_F(CardSliderTest, AGuestSignsInForARewardAndReturnsToIt) {
  ServerAccount().balances["Loyalty"] = price + 5;
  Get<player::BalancesApiController>().Verify();
  dismissesMessages = false;
  Press(*Open<RewardsView>(EventActionPreset::Rewards).GetActivePageCards().front());
  ASSERT_TRUE(RunUntil([this] { return FindActive("RewardDialog/Ok"); }));
  EXPECT_EQ(TextOf("RewardDialog/Ok/Text"), "Sign in");
  RunFor(1);
  ASSERT_TRUE(Tap("RewardDialog/Ok"));
  dismissesMessages = true;
  // The dialog goes away for the sign-in and comes back, so its button must exist before its text
  // is read. The text has changed from that of a guest to that of a buyer.
  EXPECT_TRUE(RunUntil([this] { return FindActive("RewardDialog/Ok") && TextOf("RewardDialog/Ok/Text") == "Get it"; }));
  EXPECT_TRUE(Get<network::ISignInFlow>().IsLoggedIn());
}

TEST_F(CardSliderTest, WhatAPlayerTypedLeavesTheDeviceWithTheAccount) {
  SignIn();
  ServerAccount().balances["Loyalty"] = price + 5;
  TaskScope tasks(Get<CoroutineRunner>());
  const TaskHandle purchase = tasks.Start([](commerce::RewardsManager& rewards) -> Task<> {
    co_await rewards.CoPurchase(101, {"Philippa", "Quillfeather", "pq@example.com"});
    co_await rewards.CoRequestWallet();
  }(Get<commerce::RewardsManager>()));
  ASSERT_TRUE(RunUntil([&] { return !purchase.IsRunning(); }));
  ASSERT_EQ(Get<commerce::RewardsManager>().Wallet().size(), 1u);
  EXPECT_FALSE(HasLogged("@example.com"));
  static const std::regex kTyped("Philippa|Quillfeather|pq@");
  // Writes the preferences out first, so that what is still in memory counts too, and then
  // searches each regular file of the profile folder. It returns the names of the files that hold
  // any part of what was typed, so a failure says where to look.
  const auto findTraces = [this] {
    EXPECT_TRUE(Get<PlayerPrefs>().SaveAndWait());
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(profileFolder)) {
      const std::string text = file.is_regular_file() ? ReadFile(file.path()).value_or("") : "";
      if (std::regex_search(text, kTyped)) files.push_back(file.path().filename());
    }
    return files;
  };
  // Proves that the search can find something. Without this the empty results below would mean
  // nothing.
  EXPECT_FALSE(findTraces().empty());

  // The first round logs out in the run that made the purchase. The second plants a name in the
  // preferences, saves it and restarts the program, so the logout must also clear what an earlier
  // run left behind.
  for (const bool startsAgain : {false, true}) {
    SCOPED_TRACE(startsAgain);
    if (startsAgain) {
      SignIn();
      Get<PlayerPrefs>().SetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_LastName, "Quillfeather");
      Get<PlayerPrefs>().SaveAndWait();
      SetUp();
    }
    const TaskHandle logout = Get<social::ISocialAuthFlowController>().Logout();
    ASSERT_TRUE(RunUntil([&] { return !logout.IsRunning(); }));
    RunFor(3);
    ASSERT_TRUE(ArriveHome());
    EXPECT_THAT(findTraces(), testing::IsEmpty());
    EXPECT_TRUE(Get<commerce::RewardsManager>().Wallet().empty());
  }
}

TEST(CardStripTest, TheScreensEdgesCutNoCard) {
  constexpr float kCardWidth = 562;
  for (const auto& [width, columns] : {std::pair(1080.f, 1), {1920.f, 3}, {2160.f, 3}, {2340.f, 4}, {2560.f, 4}}) {
    const CardStrip strip = CardStrip::ForScreen(width);
    EXPECT_EQ(strip.columnsPerPage, columns) << width;
    // Measures from the left edge of the first card to the right edge of the last, without the gap
    // after it. For a page of three columns of 610, for example, that is 1830 - 610 + 562 = 1782,
    // which fits into 1920.
    EXPECT_LE(strip.PageWidth() - static_cast<float>(strip.columnWidth) + kCardWidth, width);
    EXPECT_GE(static_cast<float>(strip.columnWidth), kCardWidth) << width;
  }
}

TEST(CardStripTest, TheRecycledCardsCoverEveryPage) {
  for (const int columns : {1, 3, 4}) {
    const CardStrip strip{.entries = 30, .columnsPerPage = columns, .columnWidth = 610, .rowHeight = 810};
    EXPECT_LT(strip.RecycledCards(), strip.entries);
    for (int entry = 0; entry < strip.entries; ++entry) {
      // Thirty entries fill whole pages of one or three columns, but with four the last page holds
      // only two. The window of recycled cards must include each entry of the page and still not
      // reach past entry 30, so near the end it has to stop moving.
      const int first = strip.FirstRecycledEntry(strip.PageOffset(strip.PageOf(entry)));
      EXPECT_TRUE(first <= entry && entry < first + strip.RecycledCards()) << columns << " columns, entry " << entry;
      EXPECT_LE(first + strip.RecycledCards(), strip.entries);
    }
  }
}

}  // namespace

}  // namespace velkor::lobby
