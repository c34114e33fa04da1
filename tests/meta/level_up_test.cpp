/*
 * Exercises the level-up flow in two ways. LevelUpTest builds its own unlocks, reply processor,
 * analytics and controller inside a running client, feeds them composed server replies through
 * Reach, and records what is presented, reported and signalled. LevelUpScreenTest uses the
 * client's own parts and gains a level with a spin against the test server, then reads the banner
 * or the dialogs on the screen.
 */
#include "analytics/i_event_tracker.h"
#include "base/reflect/fields.h"
#include "base/text/number_format.h"
#include "framework/event_manager.h"
#include "meta/level_up/level_up_analytics.h"
#include "meta/level_up/level_up_controller.h"
#include "network/controllers/common_response_processor.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "social/auth/social_analytics_tracker.h"
#include "tests/support/given_unlocks.h"
#include "tests/support/hud_fixture.h"
#include "tests/support/recorded_events.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/i_felgan_dialog_displayer.h"
#include "ui/dialogs/interruptions.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_root_elements.h"
#include "ui/view_locker_manager.h"

namespace velkor::meta {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// A controller of its own, with given unlocks, inside the whole client.
struct LevelUpTest : HudTest, ui::IRootElements, ui::ISlotsTutorialManager {
  // The base fixture goes first, because the program's root and the Get calls need a running
  // client. The parts then follow in order of need: the reply processor and the analytics come
  // before the controller, which takes both.
  void SetUp() override {
    HudTest::SetUp();
    dismissesMessages = false;
    unlocks.emplace(program->Root(), R"({
      "SlotGames": [{"Key": "Belfry", "LevelMin": 7}],
      "BetTiers": [{"Key": "4", "LevelMin": 7}, {"Key": "5", "LevelMin": 9}, {"Key": "6", "LevelMin": 9, "HideTutorial": true}],
      "CustomLevelUnlocks": [{"Key": "Gift", "LevelMin": 8, "UnlockActions": [{"System": "Coupon"}]}]})");
    auto& runner = Get<CoroutineRunner>();
    auto& events = Get<EventManager>();
    auto& player = Get<player::PlayerProgressManager>();
    replies.emplace(events);
    reports.emplace(tracker, Get<social::SocialAnalyticsTracker>(), unlocks->manager,
                    Get<sequencer::GameManifestModel>(), Get<ui::IMainController>());
    // The fixture passes itself twice, as the root elements and as the tutorial manager, so what
    // the controller presents lands in `presented` and the hint it asks for in `showsBetTutorial`.
    controller.emplace(runner, events, *replies, player, unlocks->manager, *reports, Get<sequencer::IActionRouter>(),
                       Get<sequencer::PresetEventActionLoader>(), Get<ui::IDialogQueueManager>(),
                       Get<ui::Interruptions>(), *this, *this, Get<ui::IFelganDialogDisplayer>());
    // The trailing `auto&...` takes whatever further arguments a signal carries, so the same
    // listener fits both signals. Level 7 on levelUpSignal is noted as "up 7".
    const auto note = [this](const char* name) {
      return [this, name](int level, auto&...) { heard.push_back(fmt::format("{} {}", name, level)); };
    };
    subscriptions += events.levelUpSignal.AddListener(note("up"));
    subscriptions += events.pendingLevelUnlock.AddListener(note("pending"));
    RunFrame();
  }
  // Plays nothing: it applies the overlay to `presented` and returns an empty handle. `presented`
  // is not cleared between calls, so a value that a later overlay leaves alone still stems from an
  // earlier level.
  TaskHandle PlayEvent(std::string_view, sequencer::EventParamsOverlay overlay) override {
    overlay(presented);
    return {};
  }
  bool IsPlayerNew() const override { return false; }
  void SetShouldShowBetlineTutorial(bool shouldShow) override { showsBetTutorial = shouldShow; }
  // Processes a reply that announces `level`. Its two credit deltas differ in their reason, so a
  // test can tell the level's own 50000 from the 777 of the game; added up regardless they would
  // give 50777.
  void Reach(int level) {
    replies->Process(Read<network::CommonResponseBlock>(Json::Parse(R"({"Balances": {"Deltas": [
      {"Amount": 50000, "CurrencyType": "Credits", "Reason": "LevelUp"},
      {"Amount": 777, "CurrencyType": "Credits", "Reason": "SlotsGamePlay"}]},
      "LevelUpEvent": {"Level": )" + std::to_string(level) + "}}")),
                     {});
    RunFrame();
  }

  analytics::RecordedEvents tracker;
  // Members are destroyed in reverse order, so the controller, declared further down, goes before
  // the analytics, the reply processor and the unlocks that it was built from.
  std::optional<player::GivenUnlocks> unlocks;
  std::optional<network::CommonResponseProcessor> replies;
  std::optional<LevelUpAnalytics> reports;
  std::optional<LevelUpController> controller;
  sequencer::EventParams presented;
  bool showsBetTutorial = false;
  std::vector<std::string> heard;
  // Declared last and so destroyed first, while `heard`, which the listeners write to, still
  // exists.
  Subscriptions subscriptions;
};

// Level 7 unlocks the game Belfry and bet tier 4. The entries for levels 8 and 9 in the same
// document must stay out of the report.
TEST_F(LevelUpTest, PresentsAndReportsOnlyTheLevelsOwnAwardsAndUnlocks) {
  Reach(7);
  EXPECT_EQ(TextOf("VipMeter/LevelText"), "7");
  EXPECT_EQ(presented.unlockLevel, 7);
  EXPECT_EQ(presented.cumulativeCreditsAwarded, 50'000);
  EXPECT_EQ(presented.unlockedItem, "Belfry");
  EXPECT_EQ(presented.betCredit, 250);
  EXPECT_TRUE(showsBetTutorial);
  EXPECT_THAT(tracker.lines, ElementsAre(AllOf(HasSubstr("gp/lvup"), HasSubstr("50000"),
                                               HasSubstr(R"([{"t":"game","v":"Belfry"},{"t":"b","v":4}])"))));
  // Level 9 unlocks the tiers 5 and 6. Tier 6 has HideTutorial, and the hint ends up off although
  // tier 5 has no such flag.
  Reach(9);
  EXPECT_FALSE(showsBetTutorial);
  Reach(8);
  EXPECT_THAT(heard, ElementsAre("up 7", "up 9")) << "a reply that was overtaken lowers no level";
}

// Level 8 carries an unlock action, a coupon dialog. While it waits, level 9 is held back too:
// both are heard as pending, and no "up" is heard until DoPendingLevelUp has run and the dialog is
// closed.
TEST_F(LevelUpTest, UnlockActionsWaitForTheGameAndTheLevelUpForTheirDialogs) {
  Reach(8);
  Reach(9);
  RunFor(1);
  EXPECT_FALSE(FindActive("CouponInputDialog"));

  const TaskHandle pending = controller->DoPendingLevelUp();
  RunFor(2);
  EXPECT_THAT(heard, ElementsAre("pending 8", "pending 9"));
  ASSERT_TRUE(Tap("CouponInputDialog/NP-closeButton"));
  ASSERT_TRUE(RunUntil([&] { return !pending.IsRunning(); }, 3));
  EXPECT_EQ(heard.back(), "up 8");
  // Nothing is pending any more, so a second call has nothing to wait for and its handle is not
  // running.
  EXPECT_FALSE(controller->DoPendingLevelUp().IsRunning());
}

TEST_F(LevelUpTest, LeavingTheGameDropsTheUnlockActions) {
  Reach(8);
  controller->ClearPendingLevelUp();
  // Asked for on purpose after the clearing: without this call the dialog would be missing even if
  // the action were still pending.
  controller->DoPendingLevelUp();
  RunFor(1);
  EXPECT_FALSE(FindActive("CouponInputDialog"));
}

TEST_F(LevelUpTest, ThePlayerAfterASignOutGetsNoHintAtTheLastOnesBets) {
  Reach(7);
  // The hint must be off as soon as the signal returns, since no frame runs before the check.
  Get<EventManager>().resetPlayerStateSignal.Dispatch();
  EXPECT_FALSE(showsBetTutorial);
}

struct LevelUpScreenTest : HudTest {
  /// With a spin that wins nothing.
  void ReachLevel(int level) {
    // The account is set one level below the target before the program starts, so the client
    // begins at that level. The points follow later, because their total is read from the client's
    // level info; at one short of it, the next spin completes the level.
    ServerAccount().level = level - 1;
    StartProgram();
    dismissesMessages = false;
    ASSERT_TRUE(OpenSlot());
    ServerAccount().balances["LevelIndexPoint"] =
        Get<player::PlayerProgressManager>().GetLevelInfo().levelIndexPointTotal - 1;
    Force({"NoWin"});
    ASSERT_TRUE(Tap("SpinButton"));
  }
};

TEST_F(LevelUpScreenTest, ALevelThatUnlocksNothingShowsItsAwardsOnABanner) {
  const server::LevelRules& levels = server.GetWorld().levels;
  // One level past the last bet tier, so no tier is unlocked there. Had the last tier come at
  // level 30, this would be 31 and the credits would be read from At(30): awards are filed under
  // the level completed, not the one reached.
  const int level = levels.betTiers.back().level + 1;
  ReachLevel(level);
  ASSERT_TRUE(RunUntil([this] { return FindActive("LevelUpBanner/Banner"); }, 5));
  // The lock is held until the test ends, so the banner has to disappear while the view is still
  // locked.
  const Subscription lock = Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::SlotGame);  // as in automatic play
  RunFor(1);
  EXPECT_EQ(TextOf("Banner/LevelText"), std::to_string(level));
  EXPECT_EQ(TextOf("Banner/ChipAmountText"), FormatNumber(levels.At(level - 1).credits));
  EXPECT_TRUE(RunUntil([this] { return !FindActive("LevelUpBanner/Banner"); }, 5));
  EXPECT_FALSE(FindActive("LevelUpDialog"));
  EXPECT_TRUE(MetersReachTheServersBalances(8));
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(LevelUpScreenTest, ALevelWithAGameAndBoostersAnnouncesBoth) {
  ReachLevel(3);
  // Rules out the banner for the first second, then leaves the dialog up to 15 more to appear.
  EXPECT_FALSE(RunUntil([this] { return FindActive("LevelUpBanner/Banner"); }, 1));
  ASSERT_TRUE(RunUntil([this] { return FindActive("LevelUpDialog/GameUnlockAward"); }, 15));
  // Held as a Ref, so the check after the tap can also tell whether the object still exists before
  // it reads the position.
  const Ref<GameObject> chips = FindActive("LevelUpDialog/ChipAmountText");
  const Vector3 place = chips->Position();
  ASSERT_TRUE(Tap("LevelUpDialog/Ok"));
  RunFor(0.2);
  EXPECT_TRUE(chips && chips->Position() == place) << "The sums jump as the coins fly away.";
  ASSERT_TRUE(RunUntil([this] { return FindActive("AwardDialog/Box"); }, 5));
  RunFor(1);
  ASSERT_TRUE(Tap("AwardDialog/Ok"));
  // Item1 is the second entry. Waiting for it shows that there is more than one gift before Item0
  // is compared with the first gift of the rules.
  ASSERT_TRUE(RunUntil([this] { return FindActive("AwardDialog/Item1"); }, 5));
  EXPECT_EQ(TextOf("AwardDialog/Item0/Name"), "Fox Fire");
  // Gifts are filed under the level reached, "3", while the credits on the banner are filed under
  // the level completed.
  const server::AwardItem& gift = server.GetWorld().levels.gifts.At("3").front();
  EXPECT_EQ(TextOf("AwardDialog/Item0/Amount"), "+" + gift.amount.ToText());
}

}  // namespace
}  // namespace velkor::meta
