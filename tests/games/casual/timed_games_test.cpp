/*
 * Plays two timed bonus games in the running client, by taps on named objects and by raw finger
 * input. Start() forces the bonus game, leaves its instructions and returns once the clock runs.
 * The tests then often set the model's remaining seconds or its grid directly, instead of playing
 * a whole round. ExpectPrize() checks the end of a round: the choice sent to the server, and the
 * chips on both sides.
 */
#include "devtools/automation/touch_point.h"
#include "engine/input/input.h"
#include "framework/prefs/player_prefs.h"
#include "games/casual/crumbleton/crumbleton_view.h"
#include "games/casual/glyphwell/glyphwell_model.h"
#include "games/casual/glyphwell/glyphwell_view.h"
#include "tests/games/bonus/bonus_game_fixture.h"
#include "tests/support/edited_documents.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::casual {
namespace {

struct TimedGameTest : bonus::BonusGameTest {
  /// Wins the bonus game, and waits until its clock runs.
  testing::AssertionResult Start(std::string_view bonusId) {
    if (testing::AssertionResult opened = OpenSlot(); !opened) return opened;
    Force({bonusId});
    if (testing::AssertionResult tapped = Tap("SpinButton"); !tapped) return tapped;
    RunUntil([this] { return FindActive("Instructions/Start") != nullptr; });
    RunFor(0.5);
    if (testing::AssertionResult tapped = Tap("Instructions/Start"); !tapped) return tapped;
    // Read after the spin, so that ExpectPrize() compares against chips from which the bet is
    // already gone.
    chipsBefore = ServerChips();
    const float seconds = Model().secondsRemaining;
    // A displayed clock is not enough: the time must have fallen below the value read just after
    // the tap.
    return testing::AssertionResult(RunUntil([&] { return Model().secondsRemaining < seconds; }, 2));
  }

  CasualGameModel& Model() { return InBonusGame<CasualGameModel>(); }
  Input& Fingers() { return engine->scene.System<Input>(); }
  Vector2 PointOf(const GameObject& object) { return devtools::FindTouchPoint(engine->scene, object); }

  void ExpectPrize(int choiceId) {
    // The round is over for the server after two advances, and the first one carries the choice.
    ASSERT_TRUE(RunUntil([&] { return advances.size() == 2; }));
    ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
    EXPECT_EQ(advances[0]["ChoiceId"].AsInt(), choiceId);
    EXPECT_GT(ServerChips(), chipsBefore);
    EXPECT_EQ(ClientChips(), ServerChips());
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  }
};

struct CrumbletonTest : TimedGameTest {
  CrumbletonTest() { game = "ToadstoolTumble"; }
};

TEST_F(CrumbletonTest, ALongFrameKeepsTheClockAndNoScoreGetsTheLowestPrize) {
  ASSERT_TRUE(Start("Crumbleton"));
  // Ten seconds pass within a single frame, and more than 27 must still be left on the clock.
  Advance(std::chrono::seconds(10));
  RunFrame();
  EXPECT_GT(Model().secondsRemaining, 27);
  // Cuts the round short. No tile has been tapped, so the score is still 0 and earns choice 1.
  Model().secondsRemaining = 1;
  ASSERT_TRUE(Shows("Time/Amount", "00:00"));
  ExpectPrize(1);
}

TEST_F(CrumbletonTest, TheClockHasTheSecondsForTheBetBeforeTheStart) {
  EditedDocuments documents(*this);
  // With both thresholds at 0, the lowest bet index reaches them too, and the boosted time must be
  // on the clock.
  documents.EditText("Crumbleton", R"("BetBoostBetIndexThresholds":[3,5])", R"("BetBoostBetIndexThresholds":[0,0])");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(OpenSlot());
  Force({"Crumbleton"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("Instructions/Start"); }));
  // Three seconds behind the instructions must not cost any time.
  RunFor(3);
  EXPECT_EQ(TextOf("Time/Amount"), "00:40");
  ASSERT_TRUE(Tap("Instructions/Start"));
  EXPECT_EQ(TextOf("Time/Amount"), "00:40");
  // Of 40 seconds 38.5 are left at most from the tap on, and 38.5 rounded up is shown as 00:39.
  RunFor(1.5);
  EXPECT_EQ(TextOf("Time/Amount"), "00:39");
  // Ends the program while the local documents, which bind captures by reference, still exist.
  StopProgram();
}

TEST_F(CrumbletonTest, TheBoardNamesTheScoresThatWinItsPrizes) {
  EditedDocuments documents(*this);
  // The second number in the list is the score from which the second prize is won, and its label
  // must follow the document.
  documents.EditText("Crumbleton", "[0,25000,", "[0,7000,");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Start("Crumbleton"));
  EXPECT_EQ(TextOf("Prize2/From"), "from 7,000 points");
  StopProgram();
}

TEST_F(CrumbletonTest, ATapRemovesAndScoresItsGroup) {
  ASSERT_TRUE(Start("Crumbleton"));
  RunFor(1);
  const CrumbletonGrid& grid = InBonusGame<CrumbletonGrid>();
  CrumbletonGrid::Tiles group;
  // Goes through seven columns at index 14, then at 13 and so on, until a tile has a neighbour to
  // go with: cell 9 is column 2 at index 13. The group is a copy, so its tile numbers can still be
  // used after the grid has dropped them.
  for (int cell = 0; group.size() < 2; ++cell) group = grid.FindGroup(grid.GetTile(cell % 7, 14 - cell / 7).value());
  ASSERT_TRUE(Tap(InBonusGame<CrumbletonView>().GetTileObject(group[0])->Name()));
  RunFor(1);
  // The score grows with the square of the group's size: three tiles give 100 * 3 * 3 = 900.
  EXPECT_EQ(Model().totalScore, 100 * std::ssize(group) * std::ssize(group));
  for (const int tile : group) EXPECT_FALSE(InBonusGame<CrumbletonView>().GetTileObject(tile)->IsActive());
}

TEST_F(CrumbletonTest, OnlyTheScorePicksAPrizeAlsoIfItsArtCouldBeTapped) {
  EditedDocuments documents(*this);
  // Gives the fourth prize a prefab of its own as art. Its button must stay disabled even so, as
  // the prize follows from the score and not from a tap.
  documents.EditText(
      "Crumbleton", R"("Parent":"Board/Prizes/Prize4")",
      R"("Parent":"Board/Prizes/Prize4","Prefab":{"Bundle":"dunmarrow/casual","Asset":"Casual/WinAmount"})");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(Start("Crumbleton"));
  EXPECT_FALSE(FindActive("Option4")->Require<ui::BaseButton>().IsButtonEnabled());
}

TEST_F(CrumbletonTest, TappingEverythingAlsoWhileItFallsClearsTheTowerForTheTopPrize) {
  ASSERT_TRUE(Start("Crumbleton"));
  // The touching below may take up to 200 seconds, so the clock must not end the round before
  // that.
  Model().secondsRemaining = 300;
  const CrumbletonGrid& grid = InBonusGame<CrumbletonGrid>();
  // The comma operator touches the game at each check and then yields whether the tower is empty,
  // so tiles are also touched in mid-fall.
  ASSERT_TRUE(RunUntil([&] { return TouchBonusGame(), grid.GetMaxRowCount() == 0; }, 200));
  ExpectPrize(4);
}

struct GlyphwellTest : TimedGameTest {
  GlyphwellTest() { game = "Belfry"; }

  /// Without groups, until the bottom row moves one cell to the right.
  void Arrange() {
    GlyphwellGrid& grid = InBonusGame<GlyphwellGrid>();
    // Symbols run from 1 to 4. Neighbours in a row differ by 1 and those in a column by 2, modulo
    // 4, so no two are alike: (0,0) gets 1, (1,0) gets 2 and (0,2) gets 1 + 4 % 4 = 1, two cells
    // away.
    for (int cell = 0; cell < 36; ++cell) grid[{cell / 6, cell % 6}] = {1 + (cell / 6 + 2 * (cell % 6)) % 4};
    // The symbol 0 lies on three cells. One step to the right wraps the tile at (5,0) round to
    // (0,0), where it joins (0,1) and (1,1) to a group of three.
    grid[{0, 1}] = grid[{1, 1}] = grid[{5, 0}] = {0};
  }
  /// Of a cell, before any tile has been removed.
  Vector2 At(int column, int row) { return PointOf(*FindActive(fmt::format("grid/Tile_{}", column * 6 + row))); }
  // Press and move get a frame each, so the game sees the finger go down before it moves. The
  // finger stays down, and the caller must lift it.
  void Drag(int finger, Vector2 from, Vector2 to) {
    Fingers().PressFinger(finger, from);
    RunFrame();
    Fingers().MoveFinger(finger, to);
    RunFrame();
  }
  int SymbolAt(int column, int row) { return InBonusGame<GlyphwellGrid>()[{column, row}].symbol; }
};

TEST_F(GlyphwellTest, OneFingerMovesOneLineAndOnlyAGroupKeepsIt) {
  ASSERT_TRUE(Start("GlyphwellPickerStage4"));
  Arrange();
  // All points are taken before the first drag, since At() finds a tile by its name and the tile
  // may later lie elsewhere.
  const Vector2 first = At(0, 0), second = At(1, 0), fourth = At(3, 0), top = At(4, 5), belowTop = At(4, 3);

  // Three steps to the right bring the 0 from (5,0) to (2,0), where it touches neither of the
  // others. Without a group the row must slide back once the finger is lifted.
  Drag(0, first, fourth);
  EXPECT_EQ(SymbolAt(2, 0), 0);
  Fingers().LiftFinger(0);
  RunFor(0.6);
  EXPECT_EQ(SymbolAt(5, 0), 0);
  EXPECT_EQ(Model().totalScore, 0);

  // One step forms the group, but it must not score as long as the finger is down.
  Drag(0, first, second);
  const int untouched = SymbolAt(4, 5);
  // Half the way from row 5 to row 3 is one cell. Had the second finger moved the column, the 3 at
  // (4,5) would have given way to another symbol.
  Drag(1, top, belowTop + (top - belowTop) * 0.5f);
  Fingers().LiftFinger(1);
  RunFrame();
  EXPECT_EQ(SymbolAt(4, 5), untouched);
  EXPECT_EQ(Model().totalScore, 0);
  Fingers().LiftFinger(0);
  ASSERT_TRUE(RunUntil([&] { return Model().totalScore > 0; }, 1));
  EXPECT_EQ(Model().totalScore, 100);
  EXPECT_THAT(TextOf("Meters/Flame/Amount"), testing::StartsWith("1 / "));

  // A round that ends by the clock, with one small group, counts as a loss.
  Model().secondsRemaining = 0.1f;
  ASSERT_TRUE(RunUntil([&] { return !advances.empty(); }));
  EXPECT_EQ(Get<PlayerPrefs>().GetInt("GLYConsecutiveLosses"), 1);
}

TEST_F(GlyphwellTest, FullMetersWinTheTopPrizeWhateverTheScore) {
  ASSERT_TRUE(Start("GlyphwellPickerStage4"));
  Arrange();
  GlyphwellMana& mana = InBonusGame<GlyphwellModel>().mana;
  // Symbols 1 to 3 get more than symbol 0, whose meter is left to the group made by the drag, two
  // of whose tiles have stars.
  mana.AddGroup(0, 3, 3);
  for (int symbol = 1; symbol < 4; ++symbol) mana.AddGroup(symbol, 3, 9);
  InBonusGame<GlyphwellGrid>()[{0, 1}].hasStar = InBonusGame<GlyphwellGrid>()[{1, 1}].hasStar = true;
  Drag(0, At(0, 0), At(1, 0));
  Fingers().LiftFinger(0);
  ExpectPrize(4);
  EXPECT_EQ(Get<PlayerPrefs>().GetInt("GLYConsecutiveLosses"), 0);
}

TEST_F(GlyphwellTest, ADragDuringACascadeMovesNothing) {
  ASSERT_TRUE(Start("GlyphwellPickerStage4"));
  Arrange();
  const Vector2 from = At(3, 5), to = At(5, 5);
  // The first group lies in columns 0 and 1, so a change in columns 3 and 4 would come from the
  // finger. A row moved by two would put 4 and 1 in place of 2 and 3 here.
  const int symbol = SymbolAt(3, 5), next = SymbolAt(4, 5);
  Drag(0, At(0, 0), At(1, 0));
  Fingers().LiftFinger(0);
  ASSERT_TRUE(RunUntil([&] { return Model().timeFrozen; }, 1));
  Drag(1, from, to);
  EXPECT_EQ(SymbolAt(3, 5), symbol);
  EXPECT_EQ(SymbolAt(4, 5), next);

  // The tiles that drop in are random, and can make the cascade long.
  int framesAtRest = 0;
  // Time may run again briefly between two steps of a cascade, so only five checks in a row
  // without a freeze count as rest.
  ASSERT_TRUE(RunUntil([&] {
    framesAtRest = Model().timeFrozen ? 0 : framesAtRest + 1;
    return framesAtRest == 5;
  }));
  const Decimal score = Model().totalScore;
  // The finger that came down during the cascade must not start a move afterwards either.
  Fingers().MoveFinger(1, from);
  Fingers().LiftFinger(1);
  RunFor(1);
  EXPECT_EQ(Model().totalScore, score);
  const auto tiles = FindActive("Board/grid")->Children();
  // Each of the 6 * 6 cells must have been filled again, with no tile too many.
  EXPECT_EQ(std::ranges::count_if(tiles, [](const GameObject* tile) { return tile->IsActive(); }), 36);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(GlyphwellTest, AMissingTileTemplateEndsInTheErrorDialog) {
  EditedDocuments documents(*this);
  documents.EditText("Glyphwell", "Glyphwell/Tile", "Glyphwell/Missing");
  bind = [&](TestModule& module) { documents.Bind(module); };
  // Start() cannot be used, as it waits for instructions that a failed game doesn't reach.
  ASSERT_TRUE(OpenSlot());
  Force({"GlyphwellPickerStage4"});
  ASSERT_TRUE(Tap("SpinButton"));
  EXPECT_TRUE(RunUntil([&] { return !messages.empty(); }, 20));
  EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("tile template")));
  StopProgram();
}

}  // namespace
}  // namespace velkor::casual
