/*
 * Draws capsules from machines that lie side by side on pages, and checks what is paid, shown and
 * unlocked. A draw locks the game, sends one request, opens capsules and dialogs, and unlocks when
 * the last dialog is confirmed, so most tests tap Ok until the lock is gone. Replies are rewritten
 * on their way to the client to bring about rare or broken results. A second fixture leaves the
 * game closed at first, because its documents must be edited before they are loaded.
 */
#include "analytics/events/bi_events_list.h"
#include "devtools/automation/touch_point.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "meta/draws/basic_gacha_api_controller.h"
#include "tests/games/casual/premium_game_fixture.h"
#include "tests/support/edited_documents.h"
#include "tests/support/recorded_events.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/widgets/buttons/base_button.h"

#include <set>

namespace velkor::casual {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

struct GachaTest : PremiumGameTest {
  GachaTest() {
    // Set in the constructor because SetUp already opens the game. From then on the tracked events
    // end up in the list that the tests read.
    bind = [this](TestModule& module) { module.Rebind<analytics::IEventTracker>().To(events).CrossContext(); };
  }
  // The recorded events are destroyed before the base fixture, so the program that reports to them
  // has to stop first.
  ~GachaTest() override { StopProgram(); }
  void SetUp() override { ASSERT_TRUE(Open("Gacha", "DrawOne")); }

  // Calls the button directly, without a finger, so it works even while the page is still moving.
  void Click(std::string_view button) { FindActive(button)->Require<ui::BaseButton>().Click(); }
  /// Of one capsule.
  Decimal PriceOf(const std::string& machine) {
    return server.GetWorld().ReadRules("Draws/" + machine)["CostTiers"]["Single"]["Amount"].AsDecimal();
  }
  Vector2 PointOf(std::string_view name) { return devtools::FindTouchPoint(engine->scene, *FindActive(name)); }
  void SwipeLeft(Vector2 from) {
    auto& input = engine->scene.System<Input>();
    input.PressFinger(0, from);
    // Four steps of 100, each in a frame of its own, so that the input sees a finger in motion and
    // not a single jump.
    for (int step = 1; step <= 4; ++step) {
      RunFrame();
      input.MoveFinger(0, from - Vector2(static_cast<float>(step) * 100, 0));
    }
    RunFrame();
    input.LiftFinger(0);
    RunFrame();
  }
  /// Confirms every dialog on the way.
  bool FinishDraw() {
    // There is often no dialog to confirm, so the result of the tap is dropped and only the lock
    // decides.
    return RunUntil([&] { return static_cast<void>(Tap("Ok", 0.1)), !IsLocked(); });
  }

  analytics::RecordedEvents events;
};

TEST_F(GachaTest, ADrawIsPaidOnceAtTheMachineOfItsButton) {
  ASSERT_TRUE(Tap("NPRightButton"));
  // Both clicks come in the same frame. The first starts a draw and the second must be ignored, as
  // the single request and the price of one capsule show.
  Click("MoorMachine/DrawOne");
  Click("WaresMachine/DrawMany");
  ASSERT_TRUE(FinishDraw());
  EXPECT_THAT(plays, ElementsAre(EndsWith("gacha/MoorMachine/draw")));
  EXPECT_EQ(ClientGems(), kGems - PriceOf("MoorMachine"));

  ASSERT_TRUE(Tap("NPRightButton"));
  RunFor(1);
  ASSERT_TRUE(Tap("WaresMachine/DrawOne"));
  ASSERT_TRUE(FinishDraw());
  EXPECT_THAT(plays.back(), EndsWith("gacha/WaresMachine/draw"));
  EXPECT_EQ(ClientGems(), kGems - PriceOf("MoorMachine") - PriceOf("WaresMachine"));
  EXPECT_EQ(ServerGems(), ClientGems());
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(GachaTest, NothingOpensByItselfBeforeThePrizeOfADraw) {
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  const auto& dialogs = Get<ui::IDialogQueueManager>();
  // Stops at whichever comes first, the prize or a pause in which other dialogs may open. The next
  // check demands that it was the prize.
  ASSERT_TRUE(RunUntil([&] { return dialogs.IsDialogVisible() || Get<ui::Interruptions>().IsPause(); }));
  EXPECT_TRUE(dialogs.IsDialogVisible());
  EXPECT_TRUE(FinishDraw());
}

TEST_F(GachaTest, ASwipeFromADrawButtonTurnsThePageAndPaysNothing) {
  const Vector3 place = FindActive("MoorMachine")->Position();
  SwipeLeft(PointOf("MoorMachine/DrawOne"));
  RunFor(1);
  // The next machine now stands where the first one was, so the page has turned by exactly one.
  EXPECT_NEAR(FindActive("WaresMachine")->Position().x, place.x, 1);
  EXPECT_THAT(plays, testing::IsEmpty());
  EXPECT_EQ(ClientGems(), kGems);
}

TEST_F(GachaTest, TheMachineStaysDuringItsDraw) {
  const Vector3 place = FindActive("MoorMachine")->Position();
  const Vector2 button = PointOf("MoorMachine/DrawOne");
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  // The swipe starts while the draw is running and must not move the page. The same swipe after
  // the draw does, which shows that the gesture itself was good enough.
  SwipeLeft(button);
  EXPECT_NEAR(FindActive("MoorMachine")->Position().x, place.x, 1);
  ASSERT_TRUE(FinishDraw());

  RunFor(1);
  SwipeLeft(button);
  RunFor(1);
  EXPECT_NEAR(FindActive("WaresMachine")->Position().x, place.x, 1);
}

TEST_F(GachaTest, EachCompletedCollectionIsCelebratedOnceWhicheverCapsuleHasIt) {
  // Twelve collectibles and one consumable are forced, so that a single draw completes two
  // collections.
  auto& cheat = Get<meta::GachaCheatData>().cheat.emplace();
  for (const char* id :
       {"Fox", "Owl", "Bell", "Lantern", "Toadstool", "Dice", "Hedgehog", "Teapot", "Boot", "Key", "Spool", "Button"})
    cheat.cheatedAwards.push_back({"Collectible", id});
  cheat.cheatedAwards.push_back({.type = "Consumable", .awarderProfileInAppId = "OwlInk"});
  onPlayed = [](server::HttpReply& reply) {  // in the last of three capsules
    Json draw = Json::Parse(reply.body);
    const Json capsules = draw["AwardEvent"]["Items"];
    // Moves the first capsule to the end, so that its contents are opened last.
    draw.Set("AwardEvent", Json::Object({{"Items", Json::Array({capsules[1], capsules[2], capsules[0]})}}));
    reply.body = draw.ToText();
  };
  ASSERT_TRUE(Tap("MoorMachine/DrawMany"));
  // A dialog is seen in many checks in a row, so a set gathers the titles. That each collection is
  // celebrated once follows from the list of events below, which would show a repetition.
  std::set<std::string> books;
  EXPECT_TRUE(RunUntil([&] {
    if (FindActive("BoosterAward/Stamp")) books.insert(TextOf("Body/Title/NP-titleText"));
    return static_cast<void>(Tap("Ok", 0.1)), !IsLocked();
  }));
  EXPECT_THAT(books, ElementsAre("Moor by Night", "Pedlar's Wares"));
  std::vector<std::string> crafted;
  for (const Json& details : events.DetailsOf(analytics::BIEventsList::BoosterCrafted))
    crafted.push_back(fmt::format("{}: {}", details["cid"].AsText(), details["bid"].AsText()));
  EXPECT_THAT(crafted, ElementsAre("Moor: FoxFire", "Wares: MoonDew")) << "without the booster that was drawn";
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(GachaTest, AGoldenCapsuleIsNotSeenAgainInADrawOfSeveral) {
  onPlayed = [](server::HttpReply& reply) {
    const Json draw = Json::Parse(reply.body);
    // Copies the item before changing its rarity. The reply keeps its Common part and loses all
    // items but this one.
    const Json golden = Json(draw["AwardEvent"]["Items"][0]).Set("Rarity", "Rare");
    const Json award = Json::Object({{"Items", Json::Array({golden})}});
    reply.body = Json::Object({{"AwardEvent", award}, {"Common", draw["Common"]}}).ToText();
  };
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  const auto& capsule = FindActive("MoorMachine/Capsule")->Require<Animator>();
  EXPECT_TRUE(RunUntil([&] { return capsule.IsInState("Rare"); }));
  ASSERT_TRUE(FinishDraw());

  // Without the hook the next reply arrives as the server wrote it. The same capsule must then
  // leave its golden state and show a common one.
  onPlayed = {};
  ASSERT_TRUE(Tap("MoorMachine/DrawMany"));
  EXPECT_TRUE(RunUntil([&] { return capsule.IsInState("Common"); }));
}

TEST_F(GachaTest, AReplyWithoutAnAwardLeavesNothingLocked) {
  onPlayed = [](server::HttpReply& reply) {
    reply.body = Json::Object({{"Common", Json::Parse(reply.body)["Common"]}}).ToText();
  };
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  // The lock must be seen first, or the wait for its release would prove nothing.
  EXPECT_TRUE(IsLocked());
  EXPECT_TRUE(FinishDraw());
  // The draw was still paid for, so the client has to take over the server's balance even without
  // a prize.
  EXPECT_EQ(ClientGems(), ServerGems());
}

TEST_F(GachaTest, ARefusedDrawCostsNothing) {
  refusesPlays = true;
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  // Waits for the refund: the play was made, the player is home and all gems are back.
  EXPECT_TRUE(RunUntil([&] { return !plays.empty() && IsHome() && ClientGems() == kGems; }));
  TakeErrors();
}

struct EditedGachaTest : PremiumGameTest {
  EditedGachaTest() {
    bind = [this](TestModule& module) { documents.Bind(module); };
  }
  // The documents are a member here and go before the base fixture, so the program must stop while
  // they still exist.
  ~EditedGachaTest() override { StopProgram(); }

  EditedDocuments documents{*this};
};

TEST_F(EditedGachaTest, ADrawClosesAnOpenDrawerForWhichItsPrizeWouldWait) {
  documents.AddDrawer("Gacha");
  ASSERT_TRUE(Open("Gacha", "DrawOne"));
  ASSERT_TRUE(Tap("Drawer"));
  RunFor(1);
  ASSERT_TRUE(Tap("MoorMachine/DrawOne"));
  // A drawer left open would hold the prize back, and this wait would run out.
  EXPECT_TRUE(RunUntil([&] { return Get<ui::IDialogQueueManager>().IsDialogVisible(); }, 30));
}

TEST_F(EditedGachaTest, AWrongEntryCostsThatEntryOnly) {
  // The single price becomes unreadable, so the first machine loses that button and keeps the
  // other. The second edit breaks the path of the middle machine, which then drops out as a whole.
  documents.EditText("GachaCostTiers", R"("Currencies":[{"CurrencyType":"Premium","Amount":3}])", R"("Unknown":0)");
  documents.EditText("Gacha", "CurioCabinet/Wares", "CurioCabinet/Misspelt");
  ASSERT_TRUE(Open("Gacha", "DrawMany"));
  EXPECT_FALSE(FindActive("MoorMachine/DrawOne"));
  ASSERT_TRUE(Tap("NPRightButton"));
  RunFor(1);
  // One step to the right now leads from the first machine straight to the third.
  ASSERT_TRUE(Tap("LakeMachine/DrawMany")) << "without a gap";
  EXPECT_TRUE(RunUntil([&] { return static_cast<void>(Tap("Ok", 0.1)), !IsLocked(); }));
  EXPECT_THAT(plays, ElementsAre(EndsWith("gacha/LakeMachine/draw")));
  TakeErrors();
}

}  // namespace
}  // namespace velkor::casual
