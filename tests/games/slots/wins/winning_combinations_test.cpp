/*
 * Shows winning combinations on real reels and checks the lines, boxes, amounts, messages and
 * events that come of them. A test edits the config first, then calls Open, which builds the slot,
 * lands fixed symbols and stores the wins in the latest spin; the controller reads them from
 * there. After that a test starts a cycle, lets time run and compares the screen as one sorted
 * string from Visible, or the events recorded so far. The tests near the end look at the drawing
 * of single lines and at the cells of filled paylines.
 */
#include "base/text/text.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/text/text.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/machine_interfaces.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "games/slots/wins/fill_payline_controller.h"
#include "games/slots/wins/paylines/paylines_view.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "games/slots/wins/wins_bindings.h"
#include "tests/games/slots/reels/reels_fixture.h"

namespace velkor::slots {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// With an empty name only the bundle of the result is of use, as in the segment test.
config::AssetData Asset(const std::string& name) { return {"dunmarrow/slots/wins", "Slots/Common/Wins/" + name}; }

struct RecordedMessages final : IPopsicleMessage {
  void ShowLinePaysMessage(const Decimal& total, const std::string& line, const Decimal& win) override {
    shown.push_back(fmt::format("{} of {} on {}", win, total, line));
  }
  void ShowMultipliedLinePaysMessage(const Decimal& total, const std::string& line, const Decimal& win,
                                     int multiplier) override {
    shown.push_back(fmt::format("{} of {} on {} x{}", win, total, line, multiplier));
  }
  std::vector<std::string> shown;
};

/// The reels show foxes in the top row, owls in the middle, and lanterns at the bottom. A combination is shown for a
/// second, and the next one follows half a second later.
struct WinningCombinationsTest : ReelsTest {
  WinningCombinationsTest() {
    // Foxes get a box, lanterns a box and an effect, and owls neither. That is why the expected
    // strings for owls hold no "box".
    config.slotsSymbols["Fox"].showHighlightBox = true;
    SymbolConfig& lantern = config.slotsSymbols["Lantern"];
    lantern.showHighlightBox = lantern.showHighlightEffect = true;
    lantern.highlightBoxEffectId = "Sparkle";

    PaylinesConfig& paylines = config.payline.emplace();
    // Each line gives a row for each reel. The ids "1", "2" and "3" used below stand for these
    // lines in this order, counted from one.
    paylines.lines = {{0, 0, 0}, {1, 1, 1}, {1, 0, 0}};
    paylines.symbolHighlightDelays = {0, 100, 100};
    paylines.winningAmountText = {Asset("LineAmount")};
    // Line wins, other wins and scatter wins get the same timing and frames, so the tests can
    // reckon with one rhythm. Times are in milliseconds.
    for (WinDisplayConfig* section :
         std::initializer_list<WinDisplayConfig*>{&paylines, &config.win.emplace(), &config.scatterWin.emplace()}) {
      section->cycleDisplayTime = 1000;
      section->cycleNextDelay = 500;
      section->highlightBox = {Asset("Highlight"), {}};
      section->highlightBoxEffects = {{"Sparkle", {Asset("SparklingHighlight"), {}}}};
    }
    config.win->winAmount = config.scatterWin->winAmount = {Asset("LineAmount"), {0, 10}};
  }

  /// `WinCelebrator` isn't used here, and lacks the machine that it needs.
  void TearDown() override {}

  void AddModules(Context& slot) override {
    slot.AddModule<WinsBindings>();
    // The flag is read while the slot is built, so a test has to set it before Open.
    if (paysWays) slot.AddModule<WaysBindingModule>();
  }

  // Config changes belong before this call. `events` lists event names separated by spaces; each
  // gets a duration of 0, so that it is raised and recorded without holding up the cycle.
  void Open(WinningCombinations combinations, std::string_view events = {}) {
    Build({"A Fox Owl Lantern A", "A Fox Owl Lantern A", "A Fox Owl Lantern A"});
    ASSERT_TRUE(Spin({"A Fox Owl Lantern A", "A Fox Owl Lantern A", "A Fox Owl Lantern A"}));
    ASSERT_TRUE(Finishes(Slot<WinningCombinationsCelebrationController>().CoInit()));
    Wins().Init(&messages);
    LatestSlotsSpin& spin = Slot<LatestSpinSource>().Edit();
    // The wins are summed before the list is moved away on the next line. The three standard ones
    // give 1234 + 60 + 6 = 1300.
    for (const WinningCombination& combination : combinations) spin.totalWinnings += combination.win;
    spin.winningCombinations = std::move(combinations);
    for (std::string_view event : Split(events, ' ')) Events().seconds[std::string(event)] = 0;
  }

  // Wins on the same row of all three reels. The row also settles the rest: row 0 means Fox, row 1
  // Owl, row 2 Lantern, and row 2 is the only one that counts as a scatter win.
  static WinningCombination Row(int row, std::string id, Decimal win, int multiplier = 1) {
    WinningCombination combination{
        std::move(id), {}, win, multiplier, row == 2 ? WinningType::Scatter : WinningType::Default};
    for (int reel = 0; reel < 3; ++reel)
      combination.winningSymbols.push_back({Column("Fox Owl Lantern")[row], {{reel, row}}});
    return combination;
  }

  WinningCombinationsController& Wins() { return Slot<WinningCombinationsController>(); }
  GameObject& Line(std::string_view id) { return *Slot<PaylinesView>().GetPayline(id).GetGameObject(); }
  // Empties the record as it returns it, so the next call tells only what was raised since.
  std::vector<std::string> TakeEvents() { return std::exchange(Events().raised, {}); }
  // A lifted symbol is drawn above the panel that dims the reels, a symbol that didn't win below
  // it.
  bool IsLifted(SymbolCoordinate cell) {
    const GameObject& symbol = Slot<SlotSymbolLookup>().GetActiveSymbol(cell);
    return symbol.GetComponentInChildren<Renderer>()->GetSortingLayer() > SortingLayer::SymbolBlocker;
  }

  /// The lines, boxes and amounts on the screen, sorted.
  std::string Visible() {
    // A multiset keeps repeated names, so three boxes read "box box box", and its order doesn't
    // depend on where the objects hang in the scene. Digits sort before capitals and capitals
    // before small letters.
    std::multiset<std::string> names;
    for (const auto* line : contextObject->GetComponentsInChildren<LineRenderer>()) names.insert(line->Object().Name());
    for (const auto* sprite : contextObject->GetComponentsInChildren<SpriteRenderer>()) {
      if (sprite->Object().Name() == "Frame")
        names.insert(sprite->Object().Parent()->Name() == "Highlight" ? "box" : "effect");
    }
    for (const auto* text : contextObject->GetComponentsInChildren<Text>()) {
      if (text->Object().Parent()->Name() == "LineAmount") names.insert(text->GetText());
    }
    return fmt::format("{}", fmt::join(names, " "));
  }

  const WinningCombination foxes = Row(0, "1", 1234), owls = Row(1, "2", 60, 3), lanterns = Row(2, "Scatter", 6);
  bool paysWays = false;
  RecordedMessages messages;
};

TEST_F(WinningCombinationsTest, ACountShowsEachLineAndThenTheScattersOnce) {
  // The scatter win is put first on purpose, yet it must be shown last.
  Open({lanterns, foxes, owls});
  // Three wins take 4.5 seconds at 1.5 each: foxes from 0 to 1, owls from 1.5 to 2.5, lanterns
  // from 3 to 4. The checks fall at 0.7, at 1.25 in the first gap, at 2.25, at 3.75, and at 4.95,
  // when the cycle is over.
  const TaskHandle cycling = Wins().CycleWinningCombinationsForLastSpin(3);
  RunFor(0.7);
  EXPECT_EQ(Visible(), "1,234 Payline1 box box box");
  EXPECT_TRUE(FindActive("PaylinesBlockingPanel"));
  EXPECT_TRUE(IsLifted({2, 0}));
  EXPECT_FALSE(IsLifted({2, 1}));
  RunFor(0.55);
  EXPECT_EQ(Visible(), "");
  EXPECT_FALSE(FindActive("PaylinesBlockingPanel"));
  EXPECT_FALSE(IsLifted({2, 0}));
  RunFor(1);
  EXPECT_EQ(Visible(), "60 Payline2");
  RunFor(1.5);
  EXPECT_EQ(Visible(), "6 box box box effect effect effect");
  EXPECT_EQ(FindActive("LineAmount")->Position(), Reels().GetGlobalVisibleSymbolPosition(2, 2) + Vector3(0, 10));
  RunFor(1.2);
  EXPECT_EQ(cycling.Outcome(), TaskOutcome::Finished);
  // Only the two line wins have a message; the scatters add to the total of 1300 but get none.
  EXPECT_THAT(messages.shown, ElementsAre("1234 of 1300 on 1", "60 of 1300 on 2 x3"));
}

TEST_F(WinningCombinationsTest, ALineRaisesItsEventsInOrderWithTheCyclesCounters) {
  Open({foxes, owls}, "SymbolWonStart PaylineHighlight SymbolHighlight SymbolWonEnd PaylineHide SymbolHighlightEnd");
  Wins().CycleWinningCombinationsForLastSpin();
  // The first line has ended at 1 second and the second one starts at 1.5, so the record holds the
  // events of exactly one line.
  RunFor(1.2);
  std::string names;
  // A recorded event is its name followed by details; everything from the first space on is cut
  // off.
  for (const std::string& event : Events().raised) names += event.substr(0, event.find(' ')) + " ";
  EXPECT_THAT(names, testing::MatchesRegex("(SymbolWonStart ){3}PaylineHighlight (SymbolHighlight ){3}"
                                           "(SymbolWonEnd ){3}(PaylineHide ){3}(SymbolHighlightEnd ){3}"));
  RunFor(4);
  std::vector<std::string> highlights;
  for (size_t i = 0; i < Events().raised.size(); ++i) {
    const sequencer::EventParams& p = *Events().raisedParams[i];
    if (!Events().raised[i].starts_with("PaylineHighlight")) continue;
    highlights.push_back(fmt::format("{} {} {} {} {}", *p.target, *p.stringValue, p.paylineCycle, p.paylineIteration,
                                     p.paylineTotalIteration));
  }
  // After 5.2 seconds four highlights have begun, at 0, 1.5, 3 and 4.5. The numbers are the pass,
  // the place within the pass and a running count, which is pass times 2 plus place: the last one
  // is 1 * 2 + 1 = 3.
  EXPECT_THAT(highlights, ElementsAre("Payline1 1 0 0 0", "Payline2 2 0 1 1", "Payline1 1 1 0 2", "Payline2 2 1 1 3"));
}

TEST_F(WinningCombinationsTest, ClearingAtAnyMomentLeavesNothingBehind) {
  Open({foxes, lanterns});
  // Clears after 0 to 11 frames one by one, then after 12, 24, 36 and 48, so the start of the
  // cycle, where things appear in quick succession, is covered most closely.
  for (int frame = 0; frame < 60; frame += frame < 12 ? 1 : 12) {
    const TaskHandle cycling = Wins().CycleWinningCombinationsForLastSpin();
    for (int i = 0; i < frame; ++i) RunFrame();
    Wins().Clear();
    // Gives anything that was still on its way time to turn up before the screen is checked.
    RunFor(0.3);
    EXPECT_FALSE(cycling.IsRunning());
    EXPECT_EQ(Visible(), "") << frame;
    EXPECT_FALSE(IsLifted({0, 0}) || IsLifted({0, 2})) << frame;
  }
}

TEST_F(WinningCombinationsTest, BoxesAndAmountsThatLoadAfterTheirLineWasClearedDoNotAppear) {
  // A bundle that nothing has asked for yet; the templates then come from the program's resources.
  config.payline->highlightBox->prefab->bundle = config.payline->winningAmountText->prefab->bundle = "samples";
  // Keeps the line up for ten seconds, so the cycle can't move on while the late parts are
  // awaited.
  config.payline->cycleDisplayTime = 10'000;
  Open({foxes});
  // Set after Open, so the delay hits only what the cycle itself loads. At 0.5 seconds the line is
  // there, but its boxes and amount are not.
  server.Misbehave({.trouble = server::Trouble::Delay, .seconds = 2});
  Wins().CycleWinningCombinationsForLastSpin();
  RunFor(0.5);
  ASSERT_EQ(Visible(), "Payline1");
  Wins().Clear();
  // The new amount tells the two runs apart: if the late parts of the cleared run appeared as
  // well, the string would also contain "1,234" and three more boxes.
  Slot<LatestSpinSource>().Edit().winningCombinations[0].win = 7;
  Wins().CycleWinningCombinationsForLastSpin();
  RunFor(3);
  EXPECT_EQ(Visible(), "7 Payline1 box box box");
}

TEST_F(WinningCombinationsTest, HiddenLinesComeBackAndAStoppedCyclingFinishesItsPass) {
  Open({foxes, owls});
  const TaskHandle cycling = Wins().CycleWinningCombinationsForLastSpin();
  RunFor(0.05);
  Wins().HideCyclingWinningCombinations();
  // Hiding must hold for far longer than the second and a half of one line, so the cycle can't
  // bring a line back by moving on.
  EXPECT_FALSE(RunUntil([&] { return !Visible().empty(); }, 5));
  Wins().UnhideCyclingWinningCombinations();
  RunFor(0.1);
  EXPECT_THAT(Visible(), HasSubstr("Payline1"));
  // Without a count the cycle would go on, but a stop isn't a clear: the second line of the pass
  // still gets its turn, and only then does the task finish.
  Wins().StopCyclingWinningCombinations();
  RunFor(2);
  EXPECT_THAT(Visible(), HasSubstr("Payline2"));
  RunFor(1.3);
  EXPECT_EQ(cycling.Outcome(), TaskOutcome::Finished);
}

TEST_F(WinningCombinationsTest, ScattersWithoutADisplayEndTheCyclingInsteadOfFreezingTheGame) {
  config.scatterWin.reset();
  Open({lanterns});
  // The outcome is read without running a frame, so the task must be finished when the call
  // returns. A cycle with nothing to show and nothing to wait for would otherwise spin in place.
  EXPECT_EQ(Wins().CycleWinningCombinationsForLastSpin().Outcome(), TaskOutcome::Finished);
}

TEST_F(WinningCombinationsTest, AllLinesAreShownAfterTheGroupCelebrationOfTheirDistinctCells) {
  WinningCombination crossing = foxes;
  crossing.id = "3";
  // This win takes its first cell from the owls' line and the other two from the foxes' line, so
  // it adds no cell of its own: nine winning cells, but only six different ones.
  crossing.winningSymbols[0] = owls.winningSymbols[0];
  Open({foxes, owls, crossing}, "PaylineWinCelebration");
  Events().seconds["SymbolGroupWinCelebration"] = 1;
  const TaskHandle showing = Wins().ShowAllWinningCombinations(Slot<LatestSpinSource>().Get());
  // One group event for each distinct cell, raised during the call itself. The lines stay hidden
  // until this celebration's one second has passed.
  EXPECT_EQ(TakeEvents().size(), 6);
  EXPECT_EQ(Visible(), "");
  ASSERT_TRUE(Finishes(showing));
  EXPECT_EQ(Visible(), "Payline1 Payline2 Payline3");
  // Now one event for each line instead of each cell.
  EXPECT_EQ(TakeEvents().size(), 3);
  // The third line is the first to be moved off its cells, here downwards, so that it doesn't
  // cover the others.
  EXPECT_EQ(Line("3").LocalPosition(), Vector3(0, -100));
}

TEST_F(WinningCombinationsTest, ALineOrSymbolThatCannotBeDrawnStillWins) {
  // Four rows don't fit three reels, so this line can't be drawn; its amount and boxes must still
  // appear. The owls in turn lose their symbol config and must still show line and amount.
  config.payline->lines->front() = {0, 0, 0, 0};
  config.slotsSymbols.Remove("Owl");
  Open({foxes, owls});
  Wins().CycleWinningCombinationsForLastSpin();
  RunFor(0.7);
  EXPECT_EQ(Visible(), "1,234 box box box");
  RunFor(1.5);
  EXPECT_EQ(Visible(), "60 Payline2");
}

TEST_F(WinningCombinationsTest, ABlinkingSlotShowsNeitherAllLinesFirstNorBoxesNorThePanel) {
  config.payline->showAllPaylineFirst = false;
  config.payline->paylineHighlightType = WinHighlightType::AllBlink;
  Open({foxes}, "SymbolFirstCelebrate SymbolHighlight SymbolWonEnd");
  ASSERT_TRUE(Finishes(Wins().ShowAllWinningCombinations(Slot<LatestSpinSource>().Get())));
  EXPECT_EQ(Visible(), "");
  // With the all-lines display turned off, the same call celebrates the symbols one by one and
  // shows no line.
  EXPECT_THAT(TakeEvents(), ElementsAre("SymbolFirstCelebrate 0,0 Fox", "SymbolFirstCelebrate 1,0 Fox",
                                        "SymbolFirstCelebrate 2,0 Fox"));
  Wins().CycleWinningCombinationsForLastSpin();
  // SymbolHighlight was enabled in Open as well, but a blinking slot must not raise it.
  EXPECT_THAT(TakeEvents(), testing::AllOf(testing::SizeIs(3), testing::Each(HasSubstr("SymbolWonEnd"))));
  RunFor(0.7);
  EXPECT_EQ(Visible(), "Payline1");
  EXPECT_FALSE(FindActive("PaylinesBlockingPanel"));
}

TEST_F(WinningCombinationsTest, WaysHighlightEachSymbolOnceAndLiftOnlyThoseWithLayersOfTheirOwn) {
  paysWays = true;
  config.payline.reset();
  // An empty entry is enough: what lifts the owls is that they have one, and the foxes, without
  // one, stay below.
  config.win->symbolLayers["Owl"] = {};
  Open({foxes, owls}, "SymbolHighlight");
  Wins().CycleWinningCombinationsForLastSpin();
  RunFor(0.2);
  EXPECT_EQ(Visible(), "1,234 box box box");
  EXPECT_EQ(TakeEvents().size(), 3);
  EXPECT_FALSE(IsLifted({0, 0}));
  // At 1.8 seconds in all, the second win is up. With no paylines configured neither string names
  // a line.
  RunFor(1.6);
  EXPECT_EQ(Visible(), "60");
  EXPECT_EQ(TakeEvents().size(), 3);
  EXPECT_TRUE(IsLifted({0, 1}));
}

TEST_F(WinningCombinationsTest, AStyleGivesALineItsLookAndDecorations) {
  // The style is found by name: "Styled" refers to "Red", which in turn refers to the decoration
  // "Badge". An empty name leaves "Plain" with the defaults.
  config.payline->lineConfigs = {{{"Plain", {0, 0, 0}, {}, ""}, {"Styled", {1, 0, 0}, {}, "Red"}}};
  config.payline->material = Asset("Line");
  config.payline->lineStyles = {{"Red", {{}}, 9, 20, {}, Color{1, 0, 0, 1}, {"Badge"}}};
  config.payline->decorations = {{"Badge", "Number", 1, {0, 5}, {2, 2, 2}, {}, Asset("LineBadge")}};
  // No wins are needed, since the lines come from the config alone.
  Open({});
  const auto &plain = *Line("1").GetComponent<LineRenderer>(), &styled = *Line("2").GetComponent<LineRenderer>();
  EXPECT_EQ(plain.Width(), 52);
  EXPECT_EQ(plain.SortingLayerName(), "Paylines");
  EXPECT_TRUE(plain.SharedMaterial());
  EXPECT_EQ(styled.Width(), 9);
  EXPECT_EQ(styled.EndColor(), (Color{1, 0, 0, 1}));
  // One point for the start, three for the rounded corner and two for the end make six.
  EXPECT_EQ(styled.Points().size(), 6);  // the start, a rounded corner, and the end twice
  EXPECT_EQ(Line("2").Name(), "PaylineStyled");
  // The decoration sits on the line's cell at reel 1, which lies at (250, 200), moved by its own
  // offset of (0, 5).
  EXPECT_EQ(Line("2").Require("Number").LocalPosition(), Vector3(250, 205));
}

TEST_F(WinningCombinationsTest, SegmentsAreChosenAndFlippedByTheStepBetweenReels) {
  config.payline->paylineType = PaylineType::LineSegment;
  // The pieces are indexed by how many rows the line steps between two reels: the first for no
  // step, the second for one row.
  config.payline->paylineSegment = {Asset("").bundle, {Asset("Blocker").asset, Asset("LineBadge").asset}};
  config.payline->lines = {{1, 0, 0}, {0, 0, 2}};
  Open({});
  std::vector<std::string> pieces;
  for (const GameObject* piece : Line("1").Children()) {
    const Vector3 at = piece->LocalPosition();
    pieces.push_back(
        fmt::format("{} {},{} {}", piece->Name(), at.x, at.y, piece->GetComponent<SpriteRenderer>()->FlipX()));
  }
  // Each piece lies midway between two cells, which are 250 apart across and 200 apart in height.
  // The step from row 1 to row 0 goes from (0, 0) to (250, 200), so its piece is at (125, 100),
  // and it is flipped because the line goes up.
  EXPECT_THAT(pieces, ElementsAre("Badge 125,100 true", "Blocker 375,200 false"));
  // The line {0, 0, 2} gets a piece for its level part only; for the step of two rows there is
  // none, which is logged and not fatal.
  EXPECT_EQ(Line("2").Children().size(), 1);
  EXPECT_THAT(Logged(), HasSubstr("no piece for a step of 2 rows"));
}

TEST_F(WinningCombinationsTest, AFilledLineCelebratesEachOfItsSymbolsOnce) {
  config.symbolGroupBindings.push_back({"Animals", {"Fox", "Owl"}});
  config.symbolGroupBindings.push_back({"Foxes", {"Fox"}});
  // Line "99" isn't in the config and must be passed over without adding cells.
  Open({foxes, Row(0, "3", 5), Row(0, "99", 5), lanterns},
       "FillPaylineCelebrationStart SymbolFillPaylineCelebration FillPaylineCelebrationEnd");
  const struct {
    std::vector<FillPaylineCelebrationInfo> fills;
    std::vector<SymbolCoordinate> cells;
  } kCases[] = {
      {{}, {}},
      {{{"", "Animals", {4, 0, -1}}, {"", "NoSuchGroup", {1}}}, {}},
      {{{"", "Foxes", {2}}}, {{0, 0}, {1, 0}}},
      {{{"", "Foxes", {3}}, {"", "Animals", {1, 3}}}, {{0, 0}, {1, 0}, {2, 0}, {0, 1}}},
  };
  for (const auto& [fills, cells] : kCases) {
    config.fillPaylineCelebration = fills;
    // The slot was built with the earlier config, so each change has to be handed over again
    // before the controller can see it.
    Slot<Source<BasicSlotsConfig>>().Set(config);
    EXPECT_EQ(FindFilledPaylineCells(config, Slot<LatestSpinSource>().Get()), cells);
    ASSERT_TRUE(Finishes(Slot<FillPaylineController>().CheckAndExecuteFillPayline()));
    // One event for each cell, plus one for the start and one for the end: four cells make six.
    // Without cells not even those two are raised.
    EXPECT_EQ(TakeEvents().size(), cells.empty() ? 0 : cells.size() + 2);
  }
}

}  // namespace
}  // namespace velkor::slots
