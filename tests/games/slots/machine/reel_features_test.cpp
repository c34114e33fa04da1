/*
 * Plays forced outcomes on several machines and checks what the reels, overlays, clock and strips
 * show afterwards. A test picks its machine through the game field before it opens the slot,
 * forces an outcome, and then compares the slot's models with the objects on screen. Leaving the
 * slot keeps the program running, while a restart replaces it, so what still shows after a restart
 * must have come back from the server. Models and views belong to the open slot and have to be
 * fetched again after either. Some tests rewrite replies or edit the configuration to reach states
 * that a plain spin doesn't give.
 */
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/input/input.h"
#include "games/core/i_bet_model.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/features/sticky/sticky_sub_symbols_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/slots_locking_model.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/reels/strips/reel_strips_model.h"
#include "games/slots/wins/winning_combination_cycle.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "tests/support/slot_fixture.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::slots {
namespace {

using enum SpinState;
using testing::AssertionResult;
using testing::IsEmpty;

struct ReelFeaturesTest : SlotTest {
  ReelFeaturesTest() { frameTime = std::chrono::milliseconds(100); }

  // Goes through the lobby within the same program. If leaving fails, its reason is returned and
  // the slot isn't opened.
  AssertionResult Reopen() {
    const AssertionResult left = LeaveSlot();
    return left ? OpenSlot() : left;
  }
  AssertionResult Restart() {
    StartProgram();
    return OpenSlot();
  }
  AssertionResult SpinTo(std::string_view outcome) {
    Force({outcome});
    return Spin(600);
  }
  Vector3 PlaceOf(SymbolCoordinate cell) {
    return InSlot<ReelsView>().GetGlobalVisibleSymbolPosition(cell.reelIndex, cell.symbolIndex);
  }
  // Half a second lets the views that follow the bet catch up before the caller looks at them.
  void ChooseBet(int index) {
    InSlot<games::IBetModel>().SetBetlineIndex(index);
    RunFor(0.5);
  }
  // The overlay is found by an id made from its cell, so an overlay of another cell can't match.
  // It must also contain "Held" and lie less than one unit from the cell's place.
  bool IsHeldAt(SymbolCoordinate cell) {
    const GameObject* overlay = FindActive(StickySubSymbol::SubSymbolId(cell));
    return overlay && overlay->FindDeep("Held") && Length(overlay->Position() - PlaceOf(cell)) < 1;
  }
};

TEST_F(ReelFeaturesTest, StickySymbolsSurviveLeavingAndRestartingAndLeaveWhenTheirSpinsAreUsed) {
  for (const auto& [machine, outcome] : {std::pair("LanternMoor", "StickyWild"), {"MoonWheel", "Bud"}}) {
    SCOPED_TRACE(machine);
    game = machine;
    // Each machine starts in a new program, since the game was changed while the previous slot was
    // still open.
    ASSERT_TRUE(Restart());
    ASSERT_TRUE(SpinTo(outcome));
    const SymbolCoordinate cell = InSlot<StickySubSymbolsModel>().GetUpdated().at(0).coordinate;
    EXPECT_TRUE(IsHeldAt(cell));
    ASSERT_TRUE(Reopen());
    EXPECT_TRUE(IsHeldAt(cell));
    ASSERT_TRUE(Restart());
    EXPECT_TRUE(IsHeldAt(cell));

    // The reference follows this very object, so it shows below whether the overlay was kept or
    // replaced by another with the same id.
    const Ref<GameObject> before = FindActive(StickySubSymbol::SubSymbolId(cell));
    Force({"NoWin"});
    ASSERT_TRUE(Tap("SpinButton"));
    RunFor(1);
    EXPECT_TRUE(IsHeldAt(cell)) << "while its reel spins";
    EXPECT_EQ(before.IsGone(), game == "MoonWheel") << "only the bud turns into another symbol";
    ASSERT_TRUE(WaitFor(WaitingForInput));
    // On both machines the symbol under the overlay has become a wild by the time the reels stand.
    EXPECT_EQ(InSlot<SlotSymbolLookup>().GetSymbol(cell).CurrentSymbolId(), "Wild");

    // Spins until the model lets the cell go, five times at most. If it is still held then, the
    // next check fails instead of the loop running on.
    for (int spin = 0; spin < 5 && InSlot<StickySubSymbolsModel>().HasStickySubSymbol(cell); ++spin)
      ASSERT_TRUE(SpinTo("NoWin"));
    EXPECT_FALSE(FindActive(StickySubSymbol::SubSymbolId(cell)));
    EXPECT_THAT(TakeErrors(), IsEmpty());
  }
}

TEST_F(ReelFeaturesTest, AStickySymbolAlsoLeavesAfterARestartThatRepeatsItsLastSpin) {
  bool losesReplies = false;
  interceptor = [&](const server::HttpRequest& request) {
    // The server answers before the reply is dropped, so the round is played and saved although
    // the client never hears of it.
    server::HttpReply reply = server.Answer(request);
    if (losesReplies) reply.delivery = server::Delivery::Nothing;
    return reply;
  };
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(SpinTo("StickyWild"));
  const SymbolCoordinate cell = InSlot<StickySubSymbolsModel>().GetUpdated().at(0).coordinate;
  while (InSlot<StickySubSymbolsModel>().GetStickySymbols().at(0).remainingSpins > 1) ASSERT_TRUE(SpinTo("NoWin"));
  // The symbol has one spin left here, and the reply to just that spin gets lost.
  Force({"NoWin"});
  losesReplies = true;
  ASSERT_TRUE(Tap("SpinButton"));
  // Half a second is enough for the request to go out. After that replies arrive again, so that
  // the restarted program can open the slot.
  RunFor(0.5);
  losesReplies = false;

  ASSERT_TRUE(Restart());
  // No outcome is forced, because this tap gets the lost round again. The symbol must still count
  // as held in it and be gone after the next spin.
  ASSERT_TRUE(Spin());
  EXPECT_EQ(InSlot<SlotSymbolLookup>().GetSymbol(cell).CurrentSymbolId(), "Wild");
  ASSERT_TRUE(SpinTo("NoWin"));
  EXPECT_FALSE(FindActive(StickySubSymbol::SubSymbolId(cell)));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ReelFeaturesTest, AWinningSymbolThatAStickyOneCoversAgainIsBehindTheFrameWhenItsReelTurns) {
  game = "MoonWheel";
  ASSERT_TRUE(OpenSlot());
  ChooseBet(1);
  std::optional<SymbolCoordinate> cell;
  // Repeats a bud and a small win until a winning symbol has its first position under a sticky
  // one, because where they land is left to chance.
  while (!cell) {
    ASSERT_TRUE(SpinTo("Bud"));
    ASSERT_TRUE(SpinTo("SmallWin"));
    for (const Symbol& symbol : DistinctWinningSymbols(InSlot<LatestSpinSource>().Get().winningCombinations)) {
      if (InSlot<StickySubSymbolsModel>().HasStickySubSymbol(symbol.positions.front())) cell = symbol.positions.front();
    }
  }
  // The sticky symbol belongs to bet 1, so another bet uncovers the winning symbol and its
  // highlight can be seen.
  ChooseBet(2);
  const GameObject& covered = InSlot<SlotSymbolLookup>().GetCurrentSymbol(*cell);
  // A highlighted symbol has at least one renderer in a layer above the blocker that dims the
  // others.
  const auto isHighlighted = [&covered] {
    return std::ranges::any_of(covered.GetComponentsInChildren<Renderer>(true), [](const Renderer* renderer) {
      return renderer->GetSortingLayer() > SortingLayer::SymbolBlocker;
    });
  };
  ASSERT_TRUE(RunUntil(isHighlighted));
  // Going back covers the symbol again while it is highlighted. The spin must put it back below
  // the blocker although it is hidden.
  ChooseBet(1);
  Force({"NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  RunFor(0.5);
  EXPECT_FALSE(isHighlighted());
}

TEST_F(ReelFeaturesTest, EachBetShowsWhatWasCollectedAtIt) {
  game = "MoonWheel";
  ASSERT_TRUE(OpenSlot());
  ChooseBet(1);
  ASSERT_TRUE(SpinTo("Bud"));
  const SymbolCoordinate cell = InSlot<StickySubSymbolsModel>().GetUpdated().at(0).coordinate;
  ChooseBet(2);
  EXPECT_FALSE(IsHeldAt(cell));
  ChooseBet(1);
  EXPECT_TRUE(IsHeldAt(cell));
  ChooseBet(2);
  // This spin at bet 2 is what releases the symbol of bet 1. Changing the bet alone kept it, as
  // the check before shows.
  ASSERT_TRUE(SpinTo("NoWin"));
  ChooseBet(1);
  EXPECT_FALSE(IsHeldAt(cell)) << "a spin at another bet lets it go";

  ASSERT_TRUE(LeaveSlot());
  game = "OwlHours";
  ASSERT_TRUE(OpenSlot());
  ChooseBet(1);
  ASSERT_TRUE(SpinTo("Strike"));
  // The hour was collected at bet 1, so bet 2 shows 0/12 without the sign. Bet 1 comes second to
  // show that the full hour returns after the change.
  for (const auto& [bet, hour] : {std::pair(2, "0/12"), {1, "12/12"}}) {
    ChooseBet(bet);
    EXPECT_EQ(TextOf("Clock/Body/Hour"), hour);
    EXPECT_EQ(FindActive("MidnightSign") != nullptr, bet == 1);
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ReelFeaturesTest, AStickyEventWithoutItsStateIsLoggedAndSkipped) {
  ASSERT_TRUE(OpenSlot());
  games::StickySymbolSpinEventData event;
  event.eventType = games::SpinEventType::StickySymbol;
  // The event names cell (1, 2), for which the model holds no sticky symbol since nothing has been
  // spun.
  event.symbolOverlays = {{{1, 2}, {}}};
  InSlot<LatestSpinSource>().Edit().reelSpinEvents = games::ReelSpinEvents({event});
  // Announces the edited spin as if its result had just arrived, so the event runs through the
  // usual listeners.
  InSlot<BasicSlotsSignals>().latestResultReadySignal.Dispatch();
  EXPECT_THAT(TakeErrors(),
              testing::ElementsAre(testing::HasSubstr("Could not find sticky symbol at position (1, 2).")));
}

TEST_F(ReelFeaturesTest, AnEventThatNoStepPresentsIsLogged) {
  game = "Belfry";
  ASSERT_TRUE(OpenSlot());
  auto& config = InSlot<Source<BasicSlotsConfig>>();
  const auto original = config.Share();
  // The shared configuration is constant and may be held elsewhere, so a changed copy takes its
  // place.
  auto edited = std::make_shared<BasicSlotsConfig>(*original);
  // The step now presents "RandomSymbol" alone, which leaves the "ConnectSymbol" event of this
  // outcome without a step. The spin still has to finish.
  edited->featuresChoreography.featureDefinitionIds["PreWinCelebration"] = {"RandomSymbol"};
  config.Set(std::move(edited));
  ASSERT_TRUE(SpinTo("Ropes"));
  EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("'ConnectSymbol' isn't presented: it lacks a step")));
}

TEST_F(ReelFeaturesTest, AnInteractionTargetsWhatItsStartEventHasPutOnTheReels) {
  for (const auto& [machine, outcome, start, symbol] :
       {std::array{"MoonWheel", "Moonbeam", "OverlayingReelStart", "SymbolOverlayingReel"},
        {"Belfry", "Bats", "RandomSymbolStart", "SymbolInteraction"}}) {
    SCOPED_TRACE(machine);
    game = machine;
    ASSERT_TRUE(Restart());
    auto& symbols = InSlot<SlotSymbolLookup>();
    std::vector<std::string> targets, shown;
    const Subscription listening = InSlot<sequencer::EventSequenceSignals>().startedEventSequence.AddListener(
        [&](const auto& info, const sequencer::EventParams& params) {
          // Removing the overlays when the interaction starts changes which symbol is active in a
          // cell. A target chosen before this moment would carry the old name and differ from the
          // one read below.
          if (info.eventName == start) symbols.RemoveSymbolOverlays();
          if (info.eventName != symbol) return;
          targets.push_back(params.target.value());
          shown.push_back(symbols.GetActiveSymbolFullName({params.reelIndex, params.rowIndex}));
        });
    ASSERT_TRUE(SpinTo(outcome));
    // Two empty lists would be equal too, so this makes sure that the event was raised at all.
    EXPECT_THAT(shown, testing::Not(IsEmpty()));
    EXPECT_EQ(targets, shown);
  }
}

TEST_F(ReelFeaturesTest, TheClockSurvivesLeavingAndRestartingAndSwapsTheStripsForOneSpin) {
  game = "OwlHours";
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(TextOf("Cabinet/Hour"), "0/12");
  ASSERT_TRUE(SpinTo("Strike"));
  EXPECT_EQ(TextOf("Cabinet/Hour"), "12/12");
  ASSERT_TRUE(Reopen());
  EXPECT_EQ(TextOf("Cabinet/Hour"), "12/12");
  ASSERT_TRUE(Restart());
  EXPECT_EQ(TextOf("Cabinet/Hour"), "12/12");

  // The full clock is used up by the next spin: the hour falls back to 0/12, and reel 3 turns with
  // the midnight strip and below its configured speed. One spin later the base strip is back.
  ASSERT_TRUE(SpinTo("SmallWin"));
  EXPECT_EQ(TextOf("Cabinet/Hour"), "0/12");
  EXPECT_EQ(InSlot<ReelStripsModel>().GetCurrentReelStripId(3), "Midnight3");
  EXPECT_LT(InSlot<ReelsView>().GetReel(3).TargetSpinSpeed(), InSlot<ReelsView>().GetReel(3).Model().spinSpeed);
  ASSERT_TRUE(SpinTo("NoWin"));
  EXPECT_EQ(InSlot<ReelStripsModel>().GetCurrentReelStripId(3), "Base3");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ReelFeaturesTest, AHigherBetMapsASymbolToAnotherAndBack) {
  game = "MoonWheel";
  ASSERT_TRUE(OpenSlot());
  for (const auto& [bet, hare] : {std::pair(3, "GoldHare"), {0, "Hare"}}) {
    // The bet is set without running a frame, so the symbols have to change at once.
    InSlot<games::IBetModel>().SetBetlineIndex(bet);
    EXPECT_THAT(ShownSymbols(), testing::Contains(hare));
  }
  ASSERT_TRUE(Tap("BetMaxButton"));
  ASSERT_TRUE(Reopen());
  EXPECT_THAT(ShownSymbols(), testing::Contains("GoldHare"));
}

TEST_F(ReelFeaturesTest, TheFirstFreeSpinAfterARestartNamesWhatLandsAndNotTheInitialReels) {
  interceptor = [this](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    if (!request.path.ends_with("LanternMoor/state")) return reply;
    Json state = Json::Parse(reply.body), set = state["FreeSpinStates"][0];
    if (!set) return reply;
    // Puts the symbols of the last spin into the set as its initial reels, so naming the symbols
    // from there would give the wrong ones. A state without a free spin set passes unchanged, as
    // on the first opening.
    set.Set("InitialReels", state["LastSpinPaddedSymbols"]);
    reply.body = state.Set("FreeSpinStates", Json::Array({set})).ToText();
    return reply;
  };
  ASSERT_TRUE(OpenSlot());
  Force({"FreeSpins", "NoWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(WaitFor(WaitingForFreeSpin));
  StartProgram();
  ASSERT_TRUE(EnterSlot());
  std::vector<std::string> named, landed;
  const Subscription listening = InSlot<sequencer::EventSequenceSignals>().startedEventSequence.AddListener(
      [&](const auto& info, const sequencer::EventParams& params) {
        if (info.eventName != "SymbolLanded") return;
        const SymbolCoordinate cell{params.reelIndex, params.rowIndex};
        // Notes for each landing the symbol that the event names and the one that the spin's final
        // playfield has in that cell. The two lists must be equal and not empty.
        named.push_back(params.symbol.value());
        landed.push_back(InSlot<LatestSpinSource>().Get().finalPlayfield.GetVisibleSymbol(cell));
      });
  ASSERT_TRUE(WaitFor(PostWinCelebration));
  EXPECT_THAT(named, testing::Not(IsEmpty()));
  EXPECT_EQ(named, landed);
}

TEST_F(ReelFeaturesTest, ASwipeOfOneSymbolSpins) {
  enum When { Never, AtOnce, OnRelease };
  struct Case {
    std::vector<float> drag;  // in symbols, downwards
    When spins;
    bool isLocked = false;
  };
  ASSERT_TRUE(OpenSlot());
  Input& input = engine->scene.System<Input>();
  // Turns a drag in symbols into a screen point. One symbol is 200 units high and down is
  // positive, so 1.1 lies 220 units below the middle of cell (2, 1).
  const auto onScreen = [&](float symbols) {
    const Vector3 point =
        Get<ui::CameraManager>().MainCamera().WorldToScreen(PlaceOf({2, 1}) + Vector3(0, -200 * symbols, 0));
    return Vector2(point.x, point.y);
  };
  // How far reel 0 has moved from its resting place, although the finger is on reel 2: the reels
  // move together.
  const auto shift = [&] {
    return InSlot<SlotSymbolLookup>().GetSymbol({0, 1}).Object().Position().y - PlaceOf({0, 1}).y;
  };

  // Down past one symbol spins during the drag, up past one symbol spins on release. Too short a
  // drag, one that is taken back before release, and one under a lock don't spin.
  for (const auto& [drag, spins, isLocked] : {Case{{0.9f}, Never},
                                              {{0.5f, 1.1f}, AtOnce},
                                              {{-1.1f}, OnRelease},
                                              {{-1.1f, -0.5f}, Never},
                                              {{1.1f}, Never, true}}) {
    SCOPED_TRACE(testing::PrintToString(drag));
    // Held to the end of this iteration, so the lock covers the drag and the release.
    const Subscription lock = isLocked ? Get<SlotsLockingModel>().Lock() : Subscription();
    Force({"NoWin"});
    input.PressFinger(0, onScreen(0));
    RunFor(0.2);
    for (const float symbols : drag) {
      input.MoveFinger(0, onScreen(symbols));
      RunFor(0.2);
    }
    EXPECT_EQ(IsIn(Spinning), spins == AtOnce);
    // While nothing spins the reels follow the finger. After -1.1 and then -0.5 they stand at -200
    // * -0.5 = 100 units above their place; under a lock they don't move.
    if (spins == Never) EXPECT_NEAR(shift(), isLocked ? 0 : -200 * drag.back(), 2);
    input.LiftFinger(0);
    RunFor(0.2);
    EXPECT_EQ(IsIn(Spinning), spins != Never);
    ASSERT_TRUE(WaitFor(WaitingForInput));
    EXPECT_NEAR(shift(), 0, 1);
  }
}

}  // namespace
}  // namespace velkor::slots
