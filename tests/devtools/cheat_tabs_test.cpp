// What the controls of the cheat panel do, against the local server.

#include "config/localizer.h"
#include "devtools/cheats/cheat_manager.h"
#include "engine/text/text.h"
#include "framework/prefs/player_prefs.h"
#include "framework/server_time.h"
#include "meta/collections/collection_data_model.h"
#include "meta/draws/basic_gacha_api_controller.h"
#include "meta/hourly_bonus/hourly_bonus_model.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/timers/active_timers_model.h"
#include "player/content_unlock_cheat.h"
#include "player/player_progress_manager.h"
#include "server/saga/saga_rules.h"
#include "social/auth/social_auth_flow_controller.h"
#include "social/gifts/gifting_api_controller.h"
#include "social/inbox/inbox_meta_model.h"
#include "social/requests/social_request_controller.h"
#include "tests/devtools/cheat_fixture.h"
#include "tests/support/test_context.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::devtools {
namespace {

using player::PlayerProgressManager;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The clicks are made while the server is slow, so the panel has to add them up rather than drop
// those that come before an answer.
TEST_F(CheatTest, CurrenciesChangeByStepsAndQuickClicksAllCount) {
  const auto& player = Get<PlayerProgressManager>();
  const Decimal chips = ClientChips();
  // The answer for balances is held back for two seconds, so the next clicks are made before it
  // arrives; RunFor(2) below then lets that time pass.
  server.Misbehave({.path = "balances", .trouble = server::Trouble::Delay, .seconds = 2});
  Use("Currencies", "Chip/Up");
  Use("Currencies", "Value/Controls/Down");
  Use("Currencies", "Chip/Up");
  RunFor(2);
  // This is the sum of both Up clicks, the second made after Value/Controls/Down. Losing either
  // click would leave a smaller difference.
  EXPECT_EQ(ClientChips(), chips + 150'000'000);
  Use("Currencies", "Premium/Down");
  EXPECT_EQ(player.PremiumBalance(), 0);
  Use("Currencies", "Loyalty/Set", {{"Loyalty/InputValue", "77"}});
  EXPECT_EQ(player.LoyaltyBalance(), 77);
  // A negative number, a text and 10^15 + 1 are each refused by the client itself: no balances
  // request may leave it.
  for (const char* wrong : {"-1", "x", "1000000000000001"}) {
    Use("Currencies", "Loyalty/Set", {{"Loyalty/InputValue", wrong}});
    EXPECT_THAT(Sent("balances"), IsEmpty()) << wrong;
  }
  // After the refused inputs the meters must still end at what the server holds, so a wrong value
  // may not linger on the screen either.
  EXPECT_TRUE(MetersReachTheServersBalances());
}

// Covers a jump up, a jump down and a request for the level the player already has.
TEST_F(CheatTest, LevelsGoUpAndDown) {
  const auto& player = Get<PlayerProgressManager>();
  // The order matters: 7 is a rise, 3 and 1 are falls, and ending at 1 sets up the check after the
  // loop that asks for level 1 again.
  for (int level : {7, 3, 1}) {
    Use("General", "LevelTo/Button", {{"LevelTo/InputField", std::to_string(level)}});
    // The panel is closed and what the level change puts on the screen is given five seconds and
    // then dismissed, so that ArriveHome finds the way clear for the next round.
    ASSERT_TRUE(Tap("CheatPanel/Close"));
    RunFor(5);
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    ASSERT_TRUE(ArriveHome());
    EXPECT_EQ(player.CurrentLevel(), level);
    // The level is read in two ways, because the plain number and the level info could drift
    // apart.
    EXPECT_EQ(player.GetLevelInfo().level, level);
  }
  // The loop left the player at level 1, so this asks for no change and must cost no request.
  Use("General", "LevelTo/Button", {{"LevelTo/InputField", "1"}});
  EXPECT_THAT(Sent("balances"), IsEmpty());
  Use("General", "LevelEnd-1");
  // The cheat stops one point short of the level's total, so the player is still in the same level
  // and a single point more completes it.
  EXPECT_EQ(player.LevelIndexPointBalance(), player.GetLevelInfo().levelIndexPointTotal - 1);
}

TEST_F(CheatTest, TimeScaleAndFrameRateStep) {
  // Each pair is a click and the scale after it, starting from 1. Up gives 2, then 3; Stop gives
  // 0; Up during the stop leaves it at 0; the second Stop returns to 1, not to the 3 from before;
  // Down halves that to 0.5. The pairs depend on each other, so their order can't be changed.
  for (const auto& [button, scale] :
       {std::pair{"Up", 2.f}, {"Up", 3.f}, {"Stop", 0.f}, {"Up", 0.f}, {"Stop", 1.f}, {"Down", 0.5f}}) {
    Use("General", fmt::format("Time/{}", button));
    EXPECT_EQ(engine->frames.Clock().TimeScale(), scale);
  }
  // The rates are uneven steps, not a fixed difference: from 60 one click down takes off 30, the
  // next one 5.
  for (const auto& [button, rate] : {std::pair{"Up", 60}, {"Down", 30}, {"Down", 25}}) {
    Use("General", fmt::format("FPS/{}", button));
    EXPECT_EQ(engine->frames.FramesPerSecond(), rate);
  }
}

// The cheat has to be kept in the preferences and read back by a program started anew, not just
// held in memory.
TEST_F(CheatTest, UnlockedContentSurvivesARestart) {
  Use("General", "LockContent");
  EXPECT_TRUE(Get<player::ContentUnlockCheat>().IsOn());
  // The preferences must be written before StartProgram, or the new start could read them without
  // the cheat.
  Get<PlayerPrefs>().SaveAndWait();
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The cheat is fetched again instead of being kept in a reference from before the restart.
  EXPECT_TRUE(Get<player::ContentUnlockCheat>().IsOn());
  OpenTab("General");
  // The label names what the next click does, so it reads "Lock Content" while the content is
  // unlocked.
  EXPECT_EQ(TextOf("LockContent/Text"), "Lock Content");
}

TEST_F(CheatTest, ANewPlayerStartsAfresh) {
  const Decimal chips = ClientChips();
  // The chips are set to zero first. Without that, the old player's balance would already equal
  // the one awaited below and the test would pass with no new player.
  Use("Currencies", "Chip/Zero");
  Use("General", "NewPlayer/Button");
  // All three conditions must hold at the same moment: a message was shown, the program is back
  // home, and the chips are again what they were at the start.
  ASSERT_TRUE(RunUntil([&] { return !messages.empty() && IsHome() && ClientChips() == chips; }));
}

TEST_F(CheatTest, TheHourlyBonusBecomesReadyAtOnceOrWhenTheServersClockIsShifted) {
  auto& bonus = Get<meta::HourlyBonusModel>();
  // Tells whether collecting paid: the chips are compared before and one second after, so a
  // refused bonus gives false.
  const auto collect = [&] {
    const Decimal chips = ClientChips();
    bonus.Collect();
    RunFor(1);
    return ClientChips() > chips;
  };
  ASSERT_TRUE(collect());
  // The second attempt must fail, since it proves that the bonus is waiting again and that the
  // button below is what ends the wait.
  ASSERT_FALSE(collect());
  Use("General", "HourlyBonus/Button");
  EXPECT_TRUE(collect());

  // Input that is no time span gives one error in the log. TakeErrors is called here to check for
  // exactly that one.
  Use("Quest", "ServerTimeCheat/Button", {{"ServerTimeCheat/InputField", "abc"}});
  EXPECT_THAT(TakeErrors(), ElementsAre("Unable to parse 'abc'"));
  // The format is days.hours:minutes:seconds, so 1.02:00:00 is one day and two hours, that is 26 *
  // 3600 = 93600 seconds.
  Use("Quest", "ServerTimeCheat/Button", {{"ServerTimeCheat/InputField", "1.02:00:00"}});
  // The shift is measured as the distance between the server's time and the test's clock, with one
  // second of tolerance.
  EXPECT_NEAR(TotalSeconds(Get<ServerTime>().GetServerTime() - clock.UtcNow()), 26 * 3600, 1);
  // The bonus was collected a few lines above, so this time it is the shifted clock that makes it
  // ready.
  EXPECT_TRUE(collect());
}

// The texts must change without a new session, which would show as another request for the initial
// data.
TEST_F(CheatTest, TheLanguageChangesInPlace) {
  Use("Language", "Layout/de");
  RunFor(1);
  EXPECT_EQ(Get<config::Localizer>().GetTranslation("META/HOME_CARD_GAMES"), "Spiele");
  EXPECT_THAT(Sent("GET initial"), IsEmpty());
}

TEST_F(CheatTest, CollectiblesAreChosenByEachFormOfInput) {
  const auto& model = Get<meta::CollectionDataModel>();
  // The id is taken from the model, so the test doesn't depend on how the first collection is
  // called.
  const std::string collection = model.GetAllCollections().front().collectionId;
  Use("Booster", "UnlockCollectible/Button", {{"UnlockCollectible/InputField", collection + "-2"}});
  RunFor(1);
  EXPECT_EQ(model.GetCollectionState(collection).collectibles.size(), 4);
  // An unknown id sends nothing, a collection's id alone sends 6 requests, and the word ALL sends
  // 30, one request for each collectible that is asked for.
  for (const auto& [input, count] : {std::pair<std::string, size_t>{"xyz", 0}, {collection, 6}, {"ALL", 30}}) {
    Use("Booster", "UnlockCollectible/Button", {{"UnlockCollectible/InputField", input}});
    // The requests of a whole collection or of ALL need more time than the single one above.
    RunFor(3);
    EXPECT_EQ(Sent("/cheat").size(), count) << input;
  }
  Use("Booster", "UnlockCollectible/Button", {{"UnlockCollectible/InputField", collection + "-x"}});
  EXPECT_TRUE(IsOpen());
}

// Each click adds one award to the cheat that is kept for the next draw; nothing is drawn here.
TEST_F(CheatTest, TheGachaTabFillsTheNextDraw) {
  Use("Gacha", "P2");
  Use("Gacha", "GachaCheat/Chips");
  // The inputs are given by the names of the controls, so the spelling must stay as it is in the
  // panel.
  Use("Gacha", "GachaCheat/Cheat", {{"CollectiblId", "Fox"}});
  using Item = meta::GachaCheat::CheatItem;
  // The awards must be listed in the order of the clicks. If no cheat was stored, value() throws
  // and the test fails.
  EXPECT_THAT(Get<meta::GachaCheatData>().cheat.value().cheatedAwards,
              ElementsAre(testing::Field(&Item::type, "PremiumSilver"), testing::Field(&Item::type, "Chips"),
                          testing::Field(&Item::collectibleId, "Fox")));
}

// The counter is read from the widget's text, so this covers both the change and the display that
// follows it.
TEST_F(CheatTest, ASlotsCounterIsChangedAndListed) {
  // The game is chosen before OpenSlot.
  game = "OwlHours";
  ASSERT_TRUE(OpenSlot());
  // Both inputs are filled each time, with an empty text for the one not meant, so nothing typed
  // for an earlier change is left over.
  const auto change = [&](std::string_view delta, std::string_view value) {
    Use("Counter", "VelkorCounterDelta/Button",
        {{"VCounterIdInputText", "Hour"}, {"DeltaVCOunterInputText", delta}, {"SetVCOunterInputText", value}});
  };
  change("", "7");
  // The value was set to 7, and the delta of 3 makes it 10, which the list shows below.
  change("3", "");
  EXPECT_EQ(TextOf("VelkorCounterCheatWidget/CheatMenuBtn/Text"), "Refresh");
  // The widget is looked up at each call because it is hidden and shown again below. Call this
  // only while it is visible: FindActive finds nothing otherwise, and its result is used at once.
  const auto listed = [&] { return FindActive("VelkorCounterCheatWidget")->Require<Text>("Text").GetText(); };
  EXPECT_EQ(listed(), "Hour:\t10\n");
  // A delta together with a value is contradictory and is refused with its own message; "abc" is
  // refused as no number. Both errors are expected below in this order.
  change("1", "1");
  change("abc", "");
  EXPECT_THAT(TakeErrors(), ElementsAre("Wrong Input for Velkor Counter cheat.",
                                        HasSubstr("Problem executing Velkor Counter cheat:")));
  // The same button hides the widget and shows it again.
  Use("Counter", "ShowVCounter");
  EXPECT_FALSE(FindActive("VelkorCounterCheatWidget"));
  Use("Counter", "ShowVCounter");
  // Still 10: neither refused change had an effect, and hiding the widget didn't lose the counter.
  EXPECT_EQ(listed(), "Hour:\t10\n");
}

TEST_F(CheatTest, ThePreferencesProbeLeavesNothingBehind) {
  Use("TEST", "PlayPrefs Set & Get/Button", {{"PlayPrefs Set & Get/InputField1", "3"}});
  EXPECT_THAT(TakeLog(), HasSubstr("PlayPrefs Time of reading 3 records"));
  // The probe writes records of its own to measure the time, so its first key must be gone when it
  // has finished.
  EXPECT_FALSE(Get<PlayerPrefs>().HasKey("key0"));
}

// Numbers typed with spaces between them stand for positions that are turned into ids such as z1,
// z1_n3 and d2.
TEST_F(CheatTest, TheSagaTabReadsNumbersAsIds) {
  const auto& journey = Get<meta::SagaMapMetaModel>();
  // Returns the saga requests of one input. If the way home fails, it returns "not home" instead
  // of an empty list, so that the checks for no request can't pass by mistake.
  const auto complete = [this](const char* text) {
    Use("Saga", "CompleteNode/Button", {{"CompleteNode/InputField", text}});
    return ArriveHome() ? Sent("POST saga") : std::vector<std::string>{"not home"};
  };
  // Three numbers are zone, node and difficulty: "1 3 2" becomes z1, z1_n3 and d2.
  EXPECT_THAT(complete("1 3 2"), ElementsAre(HasSubstr("saga/z1/z1_n3/d2/complete/cheat")));
  // Completing d2 marks the easier d1 as completed, too.
  EXPECT_THAT(journey.GetNodeCompletedDifficultyIds({"z1", "z1_n3"}), ElementsAre("d1", "d2"));
  // Two numbers leave out the node, so "1 1" completes difficulty d1 for the whole zone z1, and
  // the target moves on to the first node of z2.
  EXPECT_THAT(complete("1 1"), ElementsAre(HasSubstr("saga/z1/d1/complete/cheat")));
  EXPECT_EQ(journey.TargetLocation().nodeId, "z2_n1");
  // A single number, a zone 9 and a node 9 each lead to no request at all.
  for (const char* wrong : {"2", "9 1", "1 9 1"}) EXPECT_THAT(complete(wrong), IsEmpty()) << wrong;

  // Numbers and a written id are both accepted. The last input, "7", must change nothing, so it
  // expects the z2_n4 that the input before it has set; the order therefore matters.
  for (const auto& [text, target] : {std::pair("2 2", "z2_n2"), {"z2_n4", "z2_n4"}, {"7", "z2_n4"}}) {
    Use("Saga", "UnlockNode/Button", {{"UnlockNode/InputField", text}});
    ASSERT_TRUE(ArriveHome());
    EXPECT_EQ(journey.TargetLocation().nodeId, target);
  }
}

// Starts without a campaign quest, then offers one and follows its points through each cheat.
TEST_F(CheatTest, QuestCheatsChangeTheActiveQuest) {
  Use("Quest", "QuestPoint/Button", {{"QuestPoint/InputField", "5"}});
  EXPECT_THAT(Sent("quest/v2"), IsEmpty()) << "no campaign quest is active";

  // The campaign and the player's level are set on the server first, so that the restarted program
  // gets them with its start.
  OfferQuestCampaign();
  ServerAccount().level = 2;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Gives the points of the active campaign quest, or -1 if there is none, so a missing quest
  // can't be taken for one with no points.
  const auto points = [this] {
    RunFor(1);
    const auto quest = Get<meta::QuestMetaModel>().GetActiveQuest(meta::QuestType::Campaign);
    return quest ? quest->State().Points() : Decimal(-1);
  };
  ASSERT_EQ(points(), 0);
  Use("Quest", "QuestPoint/Button", {{"QuestPoint/InputField", "5"}});
  EXPECT_EQ(points(), 5);
  // QuestPoint above sets the points to 5, while this one adds to them: 5 + 2 = 7.
  Use("Quest", "QuestPointDelta/Button", {{"QuestPointDelta/InputField", "2"}});
  EXPECT_EQ(points(), 7);
  Use("Quest", "QuestMilestone/Button", {{"QuestMilestone/InputField", "2"}});
  // The input counts from zero, as the index into the milestones does. The cheat stops one point
  // before the milestone, so that the next point reaches it.
  EXPECT_EQ(points(), server.GetWorld().questRules.milestones[2].points - 1);
  Use("Quest", "QuestDelete/Button");
  EXPECT_EQ(points(), 0) << "it is offered and joined anew";
}

TEST_F(CheatTest, ButtonsStartTimersCloseDialogsAndClearPreferences) {
  // The test has to see its dialog and close it with the panel's button, so the fixture may not
  // dismiss it.
  dismissesMessages = false;
  Use("DEVELOPER", "Start Timer/Button", {{"Start Timer/InputField1", "NightMarket"}});
  EXPECT_TRUE(Get<meta::ActiveTimersModel>().IsAnyTimerActiveWithTag("Offer"));
  Use("DEVELOPER", "Start Hourly Bonus Timer");
  EXPECT_TRUE(Get<meta::ActiveTimersModel>().IsAnyTimerActiveWithTag("HourlyBonusEvent"));

  Use("Dialog", "Test dialog");
  // The dialog must be seen open first, or its absence after CloseDialog would prove nothing.
  ASSERT_TRUE(RunUntil([this] { return FindActive("TestDialog/Ok"); }));
  Use("General", "CloseDialog/Button");
  EXPECT_TRUE(RunUntil([this] { return !FindActive("TestDialog/Ok"); }, 3));

  Use("General", "ClearPrefs");
  // The tab is opened again so that its text is built anew from the cleared preferences; after the
  // label's line no id follows.
  OpenTab("General");
  EXPECT_EQ(TextOf("Info/PlayerId"), "PlayerId\n");
}

TEST_F(CheatTest, TheDemoDialogsShowATrayAndATimelineThatFollowsItsList) {
  dismissesMessages = false;
  Use("PURCHASEBONUS", "MianPurchaseDialog");
  EXPECT_TRUE(RunUntil([this] { return FindActive("VXM-Main-02-5pkg/PurchaseBonusTray/Text"); }, 5));
  // The purchase dialog is removed before the timeline demo is started.
  Get<ui::IDialogQueueManager>().DismissAllDialogs();

  Use("TIMELINE", "TimelineDemo");
  RunFor(2);
  const GameObject* coin = FindActive("TimelineDemo2/Stage/Coin");
  ASSERT_TRUE(coin);
  // The height is noted after the demo has had two seconds to settle, since the check below
  // measures a difference and not an absolute place.
  const float before = coin->LocalPosition().y;
  ASSERT_TRUE(Tap("TimelineDemo2/Next"));
  RunFor(1);
  // One step of the list moves the coin up by 130; the tolerance of 5 allows for the end of the
  // movement.
  EXPECT_NEAR(coin->LocalPosition().y, before + 130, 5);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(CheatTest, TheSocialTabSendsCollectsAndClearsGifts) {
  Get<social::ISocialAuthFlowController>().Login("test");
  RunFor(6);
  ASSERT_TRUE(ArriveHome());
  const std::string giftId = Get<social::InboxMetaModel>().Config().inboxGiftId;
  // Asks the server for the restrictions again, waits half a second for the answer and then reads
  // the model, so the result is what the server says and not what the client remembered.
  const auto isRestricted = [&] {
    Get<social::GiftingApiController>().GetGiftRestrictions().Detach();
    RunFor(0.5);
    return Get<social::GiftingMetaModel>().IsSendGiftRestricted("1002", giftId);
  };
  Use("Social", "SendGift/ButtonSend", {{"SendGift/InputGiftId", giftId}, {"InputRecipients", "1002"}});
  EXPECT_TRUE(isRestricted());
  // The log is emptied so that the line expected below can only come from collecting.
  log.Take();
  Use("Social", "CollectGift/ButtonCollect", {{"CollectGift/InputGiftId", giftId}});
  EXPECT_THAT(TakeLog(), HasSubstr("Collect gift succeed!"));

  // There must be requests to clear, otherwise the empty list at the end of this step would show
  // nothing.
  ASSERT_FALSE(Get<social::ISocialRequestController>().GetCachedAppRequests().empty());
  // Both switches are set before ButtonClear, and the two checks after it cover one each: the
  // server's gift history and the cached requests.
  Use("Social", "ToggleServerHistory");
  Use("Social", "ToggleFacebookRequst");
  Use("Social", "ButtonClear");
  EXPECT_FALSE(isRestricted());
  EXPECT_THAT(Get<social::ISocialRequestController>().GetCachedAppRequests(), IsEmpty());

  Use("Social", "SendAppRequest/ButtonSend", {{"InputData", "Hello"}});
  ASSERT_TRUE(Tap("CheatPanel/Close"));
  RunFor(3);
  EXPECT_THAT(Sent("messages/send"), ElementsAre(HasSubstr("Hello")));
}

TEST_F(CheatTest, TheVideoAdPlaysInTheRegionalEdition) {
  // The edition is chosen before StartProgram, so the program is started anew with it.
  edition = "regional";
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  Use("General", "VideoAdTest/Button");
  EXPECT_TRUE(RunUntil([this] { return FindActive("RewardedVideo"); }, 5));
}

TEST_F(CheatTest, AConsumedBoostPays) {
  const auto& player = Get<PlayerProgressManager>();
  const Decimal chips = player.CreditsBalance();
  Use("Booster", "ConsumeConsumable/Button",
      {{"ConsumeDefinitionIdInputText", "FoxFireWins"},
       {"OriginalValueInputText", "1000"},
       {"CurrencyTypeInputText", "Chips"}});
  // Just a rise is checked, not an amount, so the test holds when the boost's factor is changed.
  EXPECT_GT(player.CreditsBalance(), chips);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(CheatTest, ClearingTheAssetCacheDeletesTheBundles) {
  // Adds up the sizes of the files below the profile folder. Entries whose size can't be read are
  // left out of the sum.
  const auto countBytes = [this] {
    uintmax_t bytes = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(profile.Path())) {
      std::error_code error;  // for a folder, and for a temporary file that has been renamed meanwhile
      const uintmax_t size = file.file_size(error);
      if (!error) bytes += size;
    }
    return bytes;
  };
  const uintmax_t before = countBytes();
  Use("General", "ClearAssetCache/Button");
  EXPECT_THAT(TakeLog(), HasSubstr("cache cleaning succeeded."));
  // The bundles make up more than half of the profile, so deleting them must more than halve it;
  // the rest may stay.
  EXPECT_LT(countBytes(), before / 2);
}

TEST_F(CheatTest, TheMiniMapWalkShowsEachStepToTheLastNode) {
  dismissesMessages = false;
  const auto& zones = server.GetWorld().Rules<server::SagaRules>("Saga").zones;
  const auto path = std::ranges::count(zones.back().nodes, "", &server::SagaRules::Node::parent);
  // The walk begins two before the end of the path in the last zone, so two steps remain. With a
  // path of 8 the second input would be 6.
  Use("CUSTOM", "SagaMiniMapAutoCheat/Button",
      {{"SagaMiniMapAutoCheat/InputField1", std::to_string(zones.size())},
       {"SagaMiniMapAutoCheat/InputField2", std::to_string(path - 2)}});
  // Two rounds match the two remaining steps. Each waits for the dialog, then lets four seconds
  // pass for it to play.
  for (int step = 0; step < 2; ++step) {
    EXPECT_TRUE(RunUntil([this] { return FindActive("SagaMiniMapDialog"); }, 3));
    RunFor(4);
  }
  RunFor(2);
  // After the last node the walk must end by itself, with no further dialog in the queue.
  EXPECT_TRUE(Get<ui::IDialogQueueManager>().AreDialogsFinished());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

/// The controls whose effect is a request, a line in the log or a dialog.
TEST_F(CheatTest, EveryOtherControlHasItsEffect) {
  // One click and what it must cause. A case with logsErrors may log errors but doesn't have to;
  // what must appear is given by effect alone.
  struct Case {
    const char *tab, *button;
    Inputs inputs;
    const char* effect;  // part of a request or a log line; "dialog" for one that opens
    bool logsErrors = false;
  };
  // The effects are parts of a text, as short as they can be: "otification" fits both spellings of
  // its first letter. The same button may appear twice, once with a known booster and once with a
  // misspelled one.
  const Case cases[] = {
      {"General", "LP-1/Button", {}, "POST balances/CheatToLPMinusOne"},
      {"General", "PellaqPrepare/Button", {}, "POST punchcard/prepare"},
      {"General", "NotifTest/Button", {}, "Testing Local Notification with 10"},
      {"General", "ShowPermission/Button", {}, "dialog"},
      {"General", "RateUs/Button", {}, "No app review dialog for this platform."},
      {"General", "Invite/Button", {}, "dialog"},
      {"General", "ReloadConfig/Button", {}, "config"},
      {"General", "RestartSession/Button", {}, "GET initial"},
      {"Social", "SendGift/ButtonSend", {}, "You must input at least one recipient!", true},
      {"Booster",
       "SetConsumableDelta/Button",
       {{"InputFieldId", "FoxFire"}, {"InputFieldAmount", "2"}},
       "POST consumables/cheat"},
      {"Booster",
       "SetConsumableDelta/Button",
       {{"InputFieldId", "FoxFir"}, {"InputFieldAmount", "2"}},
       "There is no booster called",
       true},
      {"Booster", "ConsumeConsumable/Button", {}, "Problem executing Consume Consumable cheat:", true},
      {"Counter",
       "SetCounterDelta/Button",
       {{"InputFieldId", "Spins"}, {"InputFieldDelta", "2"}},
       "POST counters/cheat"},
      {"DEVELOPER", "ThrowException", {}, "FORCED ANDROID CRASH", true},
      {"CUSTOM", "questquery", {}, "GET quest/v2/state"},
      {"CUSTOM", "LunetSagaMapTest", {}, "dialog"},
      {"CUSTOM", "SagaStaticMiniMap", {}, "dialog"},
      {"CUSTOM",
       "SagaMiniMapDetailedTest/Button",
       {{"SagaMiniMapDetailedTest/InputField1", "0"},
        {"SagaMiniMapDetailedTest/InputField2", "-1"},
        {"SagaMiniMapDetailedTest/InputField3", "1"},
        {"SagaMiniMapDetailedTest/InputField4", "0"}},
       "dialog"},
      {"CUSTOM", "zoneunlock/Button", {{"zoneunlock/InputField1", "z2"}}, "dialog"},
      {"CUSTOM", "zonecomplete/Button", {{"zonecomplete/InputField1", "z1"}}, "dialog"},
      {"DEVELOPER", "TestDialog", {}, "TestDialog"},
      {"PURCHASEBONUS",
       "Purchase Bonus->CampaignB/Button",
       {{"Purchase Bonus->CampaignB/InputField1", "1"}, {"Purchase Bonus->CampaignB/InputField2", "60"}},
       "dialog"},
      {"GOBROKE", "GoBrokeLowFund", {}, "POST triggeredaward"},
      {"GOBROKE", "GoBrokeHighRoller", {}, "POST triggeredaward"},
      {"NOTIFICATION", "ScheduleLocalNotification", {}, "otification"},
      {"PURCHASEBONUS",
       "Purchase Bonus->CampaignA/Button",
       {{"InputField1", "2"}, {"InputField2", "60"}},
       "PurchaseBonusProgressDialog"},
      {"PURCHASEBONUS",
       "Purchase Bonus Spin Dialog/Button",
       {{"Purchase Bonus Spin Dialog/InputField1", "3"}},
       "dialog"},
      {"TEST", "PlayPrefs Save/Button", {{"PlayPrefs Save/InputField1", "2"}}, "Time of saving 2 times"},
      {"TEST",
       "Toggle RequiredEvents/Button",
       {{"Toggle RequiredEvents/InputField1", "TRUE"}},
       "RequiredParamOptimizationEnabled True"},
      {"BOOSTER STORE", "Set Booster Store cycle Index/Button", {}, "dialog"},
      {"BOOSTER STORE", "Test Awarder/Button", {{"InputField1", "500"}}, "dialog", true},
      {"DEVELOPER", "ThrowCoException", {}, "Coroutine Exception ---", true},
  };
  dismissesMessages = false;
  auto& dialogs = Get<ui::IDialogQueueManager>();
  for (const Case& c : cases) {
    SCOPED_TRACE(c.button);
    // Drops what the previous case logged while it was cleaned up, so that it isn't counted for
    // this one.
    log.Take();
    Use(c.tab, c.button, c.inputs);
    RunFor(1.5);
    // Requests and log lines are joined into one text, so a case needn't say in which of them its
    // effect appears.
    std::string effects = fmt::format("{}\n", fmt::join(requests, "\n"));
    for (const LogCapture::Line& line : log.Take()) {
      EXPECT_TRUE(c.logsErrors || line.level < LogLevel::Error) << line.text;
      effects += line.text + "\n";
    }
    // The comparison goes through string_view because comparing two char pointers would compare
    // addresses, not texts.
    if (std::string_view(c.effect) == "dialog") {
      EXPECT_TRUE(dialogs.IsDialogVisible());
    } else {
      EXPECT_THAT(effects, HasSubstr(c.effect));
    }
    // Dialogs and panel are removed and the program is brought home, so each case starts from the
    // same place. If that fails, the remaining cases are not run.
    dialogs.DismissAllDialogs();
    Get<ICheatManager>().ClearCheatPanel();
    ASSERT_TRUE(ArriveHome());
  }
}

}  // namespace
}  // namespace velkor::devtools
