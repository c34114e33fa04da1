/*
 * Spins reels frame by frame and checks what the window shows, when events are raised and what is
 * logged. A test changes `config`, calls `Build`, names the events it cares about and then drives
 * a spin; many expectations compare with `kWindow`, the visible part of the columns that `Padded`
 * makes. Tests written with `TEST_P` run twice, on classic and on dynamic reels, depending on the
 * module added in `AddModules`. Further tests cover nudges, tumbles, free spin swaps and
 * one-by-one slam stops.
 */
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/playfield/tall_symbols_model.h"
#include "games/slots/reels/dynamic/dynamic_reels_binding_module.h"
#include "games/slots/reels/dynamic/new_reel_view_symbol_model.h"
#include "games/slots/reels/reel_events_controller.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "games/slots/reels/stopping/spin_timer.h"
#include "games/slots/reels/strips/pre_transform_symbol_model.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "games/slots/reels/symbol_map_swap_controller.h"
#include "tests/games/slots/reels/reels_fixture.h"

namespace velkor::slots {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using Columns = std::vector<std::string>;

const Columns kWindow = {"Fox Owl Bell", "Wild Fox Fox", "Bell Lantern Owl"};
// Lantern is in the window of reels 0 and 1 but not of reel 2, which meets a rule asking for two
// earlier Scatter reels.
const Columns kScatters = {"J Lantern A K J", "J A Lantern K J", "J A K Q J"};

Columns Padded(int above = 1, int below = 1) {
  Columns columns = kWindow;
  for (std::string& column : columns) {
    for (int i = 0; i < above; ++i) column = "Q " + column;
    for (int i = 0; i < below; ++i) column += " K";
  }
  return columns;
}

games::SpinEvent Nudge(int reel, int steps) {
  games::NudgingReelsSpinEventData nudge;
  nudge.eventType = games::SpinEventType::NudgingReel;
  nudge.nudgingReels = {{reel, steps}};
  return nudge;
}

struct DynamicReelsTest : ReelsTest {
  void AddModules(Context& slot) override { slot.AddModule<DynamicReelsBindingModule>(); }
};

/// What holds for classic and dynamic reels alike.
struct ScrollingReelsTest : DynamicReelsTest, testing::WithParamInterface<bool> {
  void AddModules(Context& slot) override {
    if (GetParam()) DynamicReelsTest::AddModules(slot);
  }
};
INSTANTIATE_TEST_SUITE_P(Kinds, ScrollingReelsTest, testing::Bool(),
                         [](const auto& row) { return row.param ? "Dynamic" : "Classic"; });

TEST_F(DynamicReelsTest, AllLandInOneFrameAfterTheLastStopDelay) {
  for (ReelConfig& reel : config.reels) reel.spinStartDelay = 0;
  Build();
  Events().seconds["ReelLanded"] = 0;
  StartSpin();
  RunFor(1);
  Reply(Padded());
  const double replied = Slot<CoroutineRunner>().Time();
  ASSERT_TRUE(StopSpin());
  ASSERT_THAT(Events().raised, ElementsAre("ReelLanded 0", "ReelLanded 1", "ReelLanded 2"));
  EXPECT_EQ(Events().times.front(), Events().times.back());
  // The stop delays of the three reels add up, 3 x 200 ms, before they land together.
  EXPECT_GE(Events().times.front() - replied, 0.6);
}

TEST_F(DynamicReelsTest, WhatIsLeftOfAResultEntersBeforeTheStrip) {
  Build();
  NewReelViewSymbolModel model(Slot<TallSymbolsModel>(), Slot<PreTransformSymbolModel>());
  const auto next = [&](int count) {
    std::string text;
    for (int i = 0; i < count; ++i) {
      const ResultSymbol symbol = model.GetNext();
      text += symbol.symbolName + (symbol.isLandingSymbol ? fmt::format("{} ", symbol.landingSymbolIndex) : " ");
    }
    return text;
  };
  model.SetLoopingSymbols(Column("x y z"));
  model.SetResult(Column("A B C D E"), 2);
  EXPECT_EQ(next(2), "z y ");
  // A result that has been set waits for this call; until then the strip goes on. It then comes in
  // from the bottom, numbered from the stop index: E is 4 - 2 = 2.
  model.ShowResults();
  EXPECT_EQ(next(4), "E2 D1 C0 B-1 ");
  model.ClearResults();
  // Clearing doesn't drop A, the one symbol still to come. Then the strip starts again at its end,
  // z, rather than at x, where it had stopped.
  EXPECT_EQ(next(3), "A-2 z y ");
}

TEST_P(ScrollingReelsTest, TheWindowShowsTheReplyAtAnyFrameRateDelayAndPadding) {
  struct Padding {
    int pre, post, above, below;  // the reel's, then the reply's
  };
  // The reply may bring fewer symbols than the reel needs, as in {0, 2, 2, 0}: two places below
  // the window and none in the reply to fill them. The window has to be right regardless.
  for (const auto [pre, post, above, below] :
       {Padding{1, 1, 1, 1}, {1, 1, 0, 0}, {1, 1, 4, 3}, {3, 1, 1, 2}, {0, 2, 2, 0}}) {
    SCOPED_TRACE(testing::Message() << "padding " << pre << post << above << below);
    for (ReelConfig& reel : config.reels) {
      reel.symbolPadding = 0;
      reel.symbolPrePadding = pre;
      reel.symbolPostPadding = post;
    }
    config.reels[1].reelStop = ReelStopConfig{.stopStrategy = StopStrategyType::DampenedSine};
    config.reels[2].spinSpeed = 30'000;
    Build(Padded(above, below), above);
    EXPECT_EQ(Shown(), kWindow) << "restored";

    struct Spin {
      int frameMs;
      double replyDelay;
      bool slams;
    };
    for (const auto [frameMs, replyDelay, slams] :
         {Spin{7, 0, true}, {33, 0.15, false}, {250, 2, false}, {90, 1, true}}) {
      SCOPED_TRACE(testing::Message() << frameMs << " ms a frame");
      frameTime = std::chrono::milliseconds(frameMs);
      StartSpin(frameMs == 90);
      if (replyDelay > 0) RunFor(replyDelay);
      // Both slamming spins slam before their reply is in, one right after the start, the other 1
      // s later; the reels must land on the result all the same.
      if (slams) Slot<ISlamStopController>().TriggerSlamStop();
      Reply(Padded(above, below), above);
      ASSERT_TRUE(StopSpin());
      EXPECT_EQ(Shown(), kWindow);
      RunFor(0.3);
      EXPECT_EQ(Shown(), kWindow) << "a reel went on spinning";
    }
  }
  EXPECT_THAT(Logged(), testing::Not(HasSubstr("failed to stop")));
}

TEST_F(ReelsTest, ANeverPlayedSlotShowsItsStrips) {
  Build();
  EXPECT_THAT(Shown(), testing::Each("J A K"));
}

TEST_F(ReelsTest, ReelsLandInOrderAfterTheMinimumTimeAndTheirDelays) {
  config.minimumSpinTime = 1000;
  for (ReelConfig& reel : config.reels) reel.spinStopDelay = 500;
  Build();
  Events().seconds = {{"ReelLanded", 0}, {"ReelBounced", 2}};
  const double start = Slot<CoroutineRunner>().Time();
  ASSERT_TRUE(Spin(Padded()));

  ASSERT_THAT(Events().raised, ElementsAre("ReelLanded 0", "ReelBounced 0", "ReelLanded 1", "ReelBounced 1",
                                           "ReelLanded 2", "ReelBounced 2"));
  // The 1 s minimum and reel 0's own 0.5 s delay make up 1.5 s of this. Even places in `times` are
  // landings, odd ones bounces.
  EXPECT_NEAR(Events().times[0] - start, 1.75, 0.15);
  EXPECT_NEAR(Events().times[2] - Events().times[0], 0.5, 0.1);
  ASSERT_TRUE(Finishes(Slot<ReelEventsController>().WaitForReelEvents()));
  EXPECT_NEAR(Slot<CoroutineRunner>().Time() - Events().times[5], 2, 0.1);
}

TEST_F(ReelsTest, TimeLeftBySlamStopIsNotAddedToTheNextSpin) {
  config.reels[0].spinStopDelay = 5000;
  Build();
  StartSpin();
  Reply(Padded());
  const TaskHandle stop = Reels().StopSpin();
  // Together with the 1 s after the slam this is well short of the 5 s delay, so a finished stop
  // shows that the slam cut it off. The 3.5 s or so left over must not reach the next spin's
  // timer.
  RunFor(1.5);
  Slot<ISlamStopController>().TriggerSlamStop();
  RunFor(1);
  EXPECT_FALSE(stop.IsRunning());

  StartSpin();
  EXPECT_TRUE(Slot<ISlamStopController>().IsSlamStopAvailable());
  EXPECT_EQ(Slot<SpinTimer>().GetReelStopTimeLeft(0), 0);
}

TEST_F(ReelsTest, AStopDuringAccelerationStillLandsOnTheResult) {
  config.reels[0].accelerationTime = 800;
  Build();
  ReelView& reel = Reels().GetReel(0);
  // Reel 0 is started on its own, and the stop is asked for while its 800 ms of acceleration are
  // still running.
  Slot<CoroutineRunner>().Start(reel.CoStartSpin(false));
  Reply(Padded());
  ASSERT_TRUE(Finishes(reel.CoStopSpin()));
  ASSERT_TRUE(Finishes(reel.CoBounceToStop()));
  RunFor(1);
  EXPECT_EQ(Shown()[0], kWindow[0]);
  EXPECT_FALSE(reel.IsSpinning());
}

TEST_F(ReelsTest, AnticipationHoldsAReelUntilItEndsOrThePlayerSlams) {
  config.anticipation = {
      {{.reelIndex = 2, .anticipatedGroup = "Scatter", .reels = {}, .rows = {}, .symbolCounts = {2}}}};
  Build();
  Events().seconds = {{"Anticipate", 5}, {"PostAnticipate", 5}, {"ReelLanded", 0}, {"SymbolAnticipate", 0}};
  ASSERT_TRUE(Spin(kScatters));
  EXPECT_THAT(Events().raised, Contains("SymbolAnticipate 1,1 Lantern"));
  // `Anticipate` and `PostAnticipate` last 5 s each and run one after the other while reel 2
  // waits.
  EXPECT_GT(Events().times.back() - Events().times.front(), 10);

  // No new reply is sent, so the scatters of the last one set off the anticipation again. The slam
  // comes while its 5 s are running, and `PostAnticipate` is raised even so. Clearing `raised`
  // leaves `times` as it was, so the two no longer match by place.
  StartSpin();
  Events().raised.clear();
  const TaskHandle stop = Reels().StopSpin();
  RunFor(3);
  ASSERT_THAT(Events().raised, Contains("Anticipate 2"));
  Slot<ISlamStopController>().TriggerSlamStop();
  RunFor(1);
  EXPECT_FALSE(stop.IsRunning());
  EXPECT_THAT(Events().raised, Contains("PostAnticipate 2"));
}

TEST_P(ScrollingReelsTest, AFailingEventIsLoggedAndTheSpinEndsOnTheResult) {
  config.anticipation = {
      {{.reelIndex = 2, .anticipatedGroup = "Scatter", .reels = {}, .rows = {}, .symbolCounts = {2}}}};
  for (const std::string event : {"Anticipate", "ReelLanded", "SymbolBounced"}) {
    Build();
    // Without this entry the recorder would ignore the event and not reach the throw.
    Events().seconds[event] = 0;
    Events().failing = {event};
    ASSERT_TRUE(Spin(kScatters)) << event;
    RunFor(0.3);
    EXPECT_THAT(Shown(), ElementsAre("Lantern A K", "A Lantern K", "A K Q")) << event;
    EXPECT_THAT(Logged(), HasSubstr(event + " is broken."));
  }
}

TEST_P(ScrollingReelsTest, MissingSymbolsAndAReelWithoutSpeedDoNotHoldUpTheSpin) {
  config.slotsSymbols["Fox"].prefab->asset = "Nowhere";
  config.slotsSymbols["J"].prefab.reset();
  config.slotsSymbols["Lantern"].reels = {{0, 1}};
  config.reels[1].spinSpeed = 0;
  Build();
  Events().seconds["SymbolLanded"] = 0;
  ASSERT_TRUE(Spin(Padded()));

  // Fox counts as shown although its asset is missing, because `Shown` goes by object names.
  // Lantern is limited to reels 0 and 1, which leaves the gap on reel 2; Owl below it still lands.
  EXPECT_THAT(Shown(), ElementsAre(kWindow[0], kWindow[1], "Bell - Owl"));
  EXPECT_THAT(Events().raised, Contains("SymbolLanded 2,2 Owl"));
  EXPECT_THAT(Logged(), HasSubstr("Symbol [Fox] stays empty"));
  EXPECT_THAT(Logged(), HasSubstr("Symbol [J] appeared in ReelStrips is not mapped to any prefab."));
  EXPECT_THAT(Logged(), HasSubstr("Lantern was not found in the list of symbols"));
}

TEST_P(ScrollingReelsTest, AFrozenReelStaysStillAndRaisesNoLanding) {
  Build();
  LatestSlotsSpin spin;
  spin.freeSpinStates.emplace_back();
  Slot<FreeSpinsModel>().SetNewFreeSpinStates(spin);
  Slot<FreeSpinsModel>().UpdateState();
  Slot<FreeSpinsModel>().EditCurrentState().frozenReels = {1};
  Events().seconds["ReelLanded"] = 0;

  StartSpin();
  RunFor(0.8);
  EXPECT_EQ(Shown()[1], "J A K");
  Reply(Padded());
  ASSERT_TRUE(StopSpin());
  EXPECT_EQ(Shown(), kWindow);
  EXPECT_THAT(Events().raised, ElementsAre("ReelLanded 0", "ReelLanded 2"));
}

TEST_P(ScrollingReelsTest, ANudgeMovesOnceAndSurvivesATouch) {
  for (ReelConfig& reel : config.reels) reel.symbolPadding = 3;
  Build();
  for (const int steps : {2, -2, 1}) {
    SCOPED_TRACE(steps);
    StartSpin();
    Reply(Padded(3, 3), 3, {Nudge(0, steps)});
    ASSERT_TRUE(StopSpin());
    // The reel stops away from its result. The first `NudgeReel` brings it home, and the second
    // must find nothing left to do.
    EXPECT_NE(Shown()[0], kWindow[0]);

    for (int i = 0; i < 2; ++i) ASSERT_TRUE(Finishes(Reels().NudgeReel(0, 200)));
    EXPECT_EQ(Shown(), kWindow);
    Reels().ManualScroll({0, 40});
    // 40 units are a fifth of a row, far beyond the tolerance in `Shown`, so no position matches a
    // row any more.
    EXPECT_EQ(Shown()[0], "- - -");
    Reels().ManualScroll({});
    EXPECT_EQ(Shown(), kWindow);

    const SlotSymbolView& bell = Slot<SlotSymbolLookup>().GetSymbol({0, 2});
    EXPECT_EQ(bell.CurrentSymbolId(), "Bell");
    EXPECT_EQ(Reels().GetSymbolCoordinate(bell.Object()), (SymbolCoordinate{0, 2}));
  }
}

TEST_P(ScrollingReelsTest, DirtyPositionsAreReplacedWheneverTheyAreUsedAgain) {
  Build(Padded());
  auto soil = [&] {
    Ref<SlotSymbolView> view = Slot<SlotSymbolLookup>().GetSymbol({0, 0});
    view->isDirty = true;
    return view;
  };
  const Ref<SlotSymbolView> first = soil();
  Reels().GetReel(0).FrozenSpinStop();
  EXPECT_TRUE(first.IsGone());
  EXPECT_EQ(Shown(), kWindow);

  const Ref<SlotSymbolView> second = soil();
  ASSERT_TRUE(Spin(Padded()));
  EXPECT_TRUE(second.IsGone());
  EXPECT_EQ(Shown(), kWindow);
  // Three rows and one padding symbol on either side: replacing the views added no position.
  EXPECT_EQ(Reels().GetReel(0).GetGameObject().Children().size(), 5);
}

TEST_P(ScrollingReelsTest, InsertedSymbolsAreAddedOnceAndLandWithTheResult) {
  config.reelStripSymbolPairInsertions = {{{"Bell"}, {"!Bell"}, {"Wild"}}};
  Build();
  StartSpin();
  // The reply ends with Bell in row 2, so the inserted Wild becomes row 3, just below the window,
  // and joins the landing playfield as well.
  Reply(Padded(1, 0));
  ASSERT_TRUE(StopSpin());
  EXPECT_EQ(Slot<LatestSpinSource>().Get().landingPlayfield.GetPaddedReel(0), Column("Q Fox Owl Bell Wild"));
  EXPECT_EQ(Slot<SlotSymbolLookup>().GetSymbol({0, 3}).CurrentSymbolId(), "Wild");
}

TEST_F(ReelsTest, ATumbleRearrangesTheColumnAndGrowsAnEmptyPool) {
  Build(Padded());
  ReelView& reel = Reels().GetReel(0);
  const Ref<SlotSymbolView> bell = reel.GetVisibleSymbol(2);
  const SymbolCoordinate removal[] = {{0, 2}};
  // The first two moves carry symbols down and need no id. The third starts above the window, in
  // row -2, and is a refill, so its missing id is refused, with Bell still in row 2 afterwards.
  std::vector<SymbolTumbleUpdate> moves = {{{0, 1}, {0, 2}, {}}, {{0, 0}, {0, 1}, {}}, {{0, -2}, {0, 0}, {}}};
  EXPECT_THAT([&] { reel.Tumble(removal, moves, {}); },
              testing::ThrowsMessage<std::invalid_argument>("Missing symbol refill for 'SymbolCoordinate(0, 0)'."));
  EXPECT_EQ(reel.GetVisibleSymbol(2).CurrentSymbolId(), "Bell");

  moves.back().symbolId = "Wild";
  reel.Tumble(removal, moves, {});
  // Row -2 at 200 units a row is 400 above row 0. `Tumble` sets the start places; the scroll to
  // zero below puts the symbols in their rows.
  EXPECT_EQ(reel.GetVisibleSymbol(0).Object().LocalPosition(), Vector3(0, 400));
  Reels().RecycleRemovedSymbols();
  reel.ManualScroll({});
  EXPECT_EQ(Shown()[0], "Wild Fox Owl");
  EXPECT_THAT(Logged(), HasSubstr("SymbolPoolSize"));

  reel.Tumble(removal, moves, {});
  // The view of the removed Bell was recycled and comes back as the new top symbol.
  EXPECT_EQ(&reel.GetVisibleSymbol(0), bell.Get());
}

TEST_F(ReelsTest, ReelsRiseOutAndDropBackIn) {
  for (ReelConfig& reel : config.reels) reel.introDropInTime = reel.outroRiseOutTime = reel.introDropInDelay = 100;
  Build();
  Events().seconds = {{"ReelIntro", 0}, {"SymbolIntro", 0}};
  ASSERT_TRUE(Finishes(Reels().CoOutroReelsRiseOut()));
  // This is 1000 above the zero position (500, 200), or five rows of 200.
  EXPECT_EQ(Reels().GetReel(2).GetGameObject().LocalPosition(), Vector3(500, 1200));
  Reels().HideReels();
  EXPECT_EQ(Shown()[2], "- - -");

  ASSERT_TRUE(Finishes(Reels().CoIntroReelsDropIn()));
  EXPECT_EQ(Reels().GetReel(2).GetGameObject().LocalPosition(), Vector3(500, 200));
  EXPECT_EQ(Shown()[2], "J A K");
  EXPECT_THAT(Events().raised, Contains("ReelIntro 2"));
}

// Puts the model into free spin mode with 5 spins left. `UpdateState` has to take over the new
// state first, since the edit is made to the current one.
void BeginFreeSpins(FreeSpinsModel& freeSpins) {
  LatestSlotsSpin spin;
  spin.freeSpinStates.emplace_back();
  freeSpins.SetNewFreeSpinStates(spin);
  freeSpins.UpdateState();
  FreeSpinState& state = freeSpins.EditCurrentState();
  state.isFreeSpinMode = true;
  state.freeSpinsRemaining = state.freeSpinRound = 5;
}

TEST_F(ReelsTest, FreeSpinsSwapStripsAndMappedSymbols) {
  for (const char* id : {"First", "Later"}) config.reelStrips[id].symbols = {"Owl"};
  // Reel 0 ends up on Later in this state. Reel 1 names a strip that doesn't exist and keeps Base.
  // Reel 2 stays on Base too, as the empty list for the FreeSpin mode goes before its First.
  config.reels[0].freeSpinReelStrips = {"First", "Later"};
  config.reels[1].freeSpinReelStrips = {"Unknown"};
  config.reels[2].freeSpinReelStrips = {"First"};
  config.reels[2].freeSpinModeReelStrips = {{"FreeSpin", {}}};
  // Of the two entries for Bell, the one without a number applies here, so Bell turns into Wild,
  // not Fox.
  config.symbolMap = {{{"Bell"}, {{std::vector{3}, "FreeSpin", "Fox", {}}}},
                      {{"Bell"}, {{{}, "FreeSpin", "Wild", {}}}}};
  Build(Padded());
  Events().seconds = {
      {"SymbolTransitionToFreeSpinStarted", 1}, {"SymbolTransitionToFreeSpin", 0}, {"SymbolReelSwap", 0}};
  BeginFreeSpins(Slot<FreeSpinsModel>());

  auto& swaps = Slot<SymbolMapSwapController>();
  ASSERT_TRUE(Finishes(swaps.CoFreeSpinReelStripSwap(FreeSpinsTransitionType::ToFreeSpin)));
  // The visible Bells are in (0, 2) and (2, 0). The swap events name Bell as both old and new,
  // because the symbols themselves change later, in `SwapSymbols`.
  EXPECT_THAT(Events().raised, ElementsAre("SymbolTransitionToFreeSpinStarted", "SymbolTransitionToFreeSpin 0,2 Bell",
                                           "SymbolTransitionToFreeSpin 2,0 Bell", "SymbolReelSwap 0,2 Bell was Bell",
                                           "SymbolReelSwap 2,0 Bell was Bell"));
  const auto& strips = Slot<ReelStripsModel>();
  EXPECT_EQ(strips.GetCurrentReelStripId(0), "Later");
  EXPECT_EQ(strips.GetCurrentReelStripId(1), "Base");
  EXPECT_EQ(strips.GetCurrentReelStripId(2), "Base");
  EXPECT_EQ(Shown(), kWindow);
  swaps.SwapSymbols();
  EXPECT_EQ(Shown()[0], "Fox Owl Wild");

  ASSERT_TRUE(Finishes(swaps.CoSetRandomDefaultReelStrip()));
  EXPECT_EQ(strips.GetCurrentReelStripId(0), "Base");
  ASSERT_TRUE(Spin(Padded()));
  EXPECT_EQ(Shown(), kWindow);
}

TEST_F(ReelsTest, HiddenRowsThatTheResultLacksAreSwappedWithoutAnEvent) {
  for (ReelConfig& reel : config.reels) reel.symbolPadding = 3;
  config.symbolMap = {{Column("A K Q J Fox Owl Bell Wild Lantern"), {{{}, "FreeSpin", "Fox", {}}}}};
  // The reply reaches one row past the window, to rows -1 and 3, while the reels have three rows
  // of padding on either side. Rows further out have symbols but no place in the result.
  Build(Padded());
  BeginFreeSpins(Slot<FreeSpinsModel>());
  Events().seconds = {{"SymbolTransitionToFreeSpin", 0}};
  auto& swaps = Slot<SymbolMapSwapController>();
  ASSERT_TRUE(Finishes(swaps.CoFreeSpinReelStripSwap(FreeSpinsTransitionType::ToFreeSpin)));
  // `params` is read without a check, which works because the one event in `seconds` is raised for
  // a symbol; the started event comes without params.
  for (const auto& params : Events().raisedParams)
    EXPECT_TRUE(params->rowIndex >= -1 && params->rowIndex <= 3) << params->rowIndex;
  EXPECT_GT(Events().raised.size(), 6U);
}

TEST_F(ReelsTest, OneByOneSlamStopStopsOnlyTheWaitingReel) {
  config.minimumSpinTime = 9000;
  for (ReelConfig& reel : config.reels) reel.slamStopDelay = 1500;
  Build();
  const auto slam = Make<OneByOneSlamStopController>(*context);
  slam->Init();
  StartSpin();
  EXPECT_EQ(slam->GetSlamStopButtonText(), "Activate\nSUPER\nSTOP");
  slam->TriggerSlamStop();
  EXPECT_EQ(slam->GetSlamStopButtonText(), "READY?");
  // With no reel waiting, the press ends the minimum time, otherwise 9 s, at once.
  EXPECT_FALSE(Slot<CoroutineRunner>().Start(Slot<SpinTimer>().CoWaitForMinimumSpinTime()).IsRunning());

  slam->SetReelReadyToStop(0);
  slam->TriggerSlamStop();
  EXPECT_FALSE(slam->IsSlamStopAvailable());
  slam->SetReelReadyToStop(1);
  EXPECT_TRUE(slam->IsSlamStopTriggered(0));
  EXPECT_FALSE(slam->IsSlamStopTriggered(1));
  // Reel index 1 reads as #2, and its delay of 1500 ms as 1.50.
  EXPECT_EQ(slam->GetSlamStopButtonText(), "Reel #2\n1.50");
}

}  // namespace
}  // namespace velkor::slots
