#include "devtools/automation/touch_point.h"
#include "engine/input/input.h"
#include "framework/context_view.h"
#include "framework/prefs/player_prefs.h"
#include "games/casual/crumbleton/crumbleton_view.h"
#include "games/casual/glyphwell/glyphwell_model.h"
#include "games/casual/glyphwell/glyphwell_view.h"
#include "tests/games/bonus/bonus_game_fixture.h"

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
    chipsBefore = ServerChips();
    const float seconds = Model().secondsRemaining;
    return testing::AssertionResult(RunUntil([&] { return Model().secondsRemaining < seconds; }, 2));
  }

  template <class T>
  T& InGame() {
    return FindActive("Board/Window")->GetComponentInParent<ContextView>()->GetContext().Get<T>();
  }
  CasualGameModel& Model() { return InGame<CasualGameModel>(); }
  Input& Fingers() { return engine->scene.System<Input>(); }
  Vector2 PointOf(const GameObject& object) { return devtools::FindTouchPoint(engine->scene, object); }

  void ExpectPrize(int choiceId) {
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
  Advance(std::chrono::seconds(10));
  RunFrame();
  EXPECT_GT(Model().secondsRemaining, 27);
  Model().secondsRemaining = 1;
  ASSERT_TRUE(Shows("Time/Amount", "00:00"));
  ExpectPrize(1);
}

TEST_F(CrumbletonTest, ATapRemovesAndScoresItsGroup) {
  ASSERT_TRUE(Start("Crumbleton"));
  RunFor(1);
  const CrumbletonGrid& grid = InGame<CrumbletonGrid>();
  CrumbletonGrid::Tiles group;
  for (int cell = 0; group.size() < 2; ++cell) group = grid.FindGroup(grid.GetTile(cell % 7, 14 - cell / 7).value());
  ASSERT_TRUE(Tap(InGame<CrumbletonView>().GetTileObject(group[0])->Name()));
  RunFor(1);
  EXPECT_EQ(Model().totalScore, 100 * std::ssize(group) * std::ssize(group));
  for (const int tile : group) EXPECT_FALSE(InGame<CrumbletonView>().GetTileObject(tile)->IsActive());
}

TEST_F(CrumbletonTest, TappingEverythingAlsoWhileItFallsClearsTheTowerForTheTopPrize) {
  ASSERT_TRUE(Start("Crumbleton"));
  Model().secondsRemaining = 300;
  const CrumbletonGrid& grid = InGame<CrumbletonGrid>();
  ASSERT_TRUE(RunUntil([&] { return TouchBonusGame(), grid.GetMaxRowCount() == 0; }, 200));
  ExpectPrize(4);
}

struct GlyphwellTest : TimedGameTest {
  GlyphwellTest() { game = "Belfry"; }

  /// Without groups, until the bottom row moves one cell to the right.
  void Arrange() {
    GlyphwellGrid& grid = InGame<GlyphwellGrid>();
    for (int cell = 0; cell < 36; ++cell) grid[{cell / 6, cell % 6}] = {1 + (cell / 6 + 2 * (cell % 6)) % 4};
    grid[{0, 1}] = grid[{1, 1}] = grid[{5, 0}] = {0};
  }
  /// Of a cell, before any tile has been removed.
  Vector2 At(int column, int row) { return PointOf(*FindActive(fmt::format("grid/Tile_{}", column * 6 + row))); }
  void Drag(int finger, Vector2 from, Vector2 to) {
    Fingers().PressFinger(finger, from);
    RunFrame();
    Fingers().MoveFinger(finger, to);
    RunFrame();
  }
  int SymbolAt(int column, int row) { return InGame<GlyphwellGrid>()[{column, row}].symbol; }
};

TEST_F(GlyphwellTest, OneFingerMovesOneLineAndOnlyAGroupKeepsIt) {
  ASSERT_TRUE(Start("GlyphwellPickerStage1"));
  Arrange();
  const Vector2 first = At(0, 0), second = At(1, 0), fourth = At(3, 0), top = At(4, 5), belowTop = At(4, 3);

  Drag(0, first, fourth);
  EXPECT_EQ(SymbolAt(2, 0), 0);
  Fingers().LiftFinger(0);
  RunFor(0.6);
  EXPECT_EQ(SymbolAt(5, 0), 0);
  EXPECT_EQ(Model().totalScore, 0);

  Drag(0, first, second);
  const int untouched = SymbolAt(4, 5);
  Drag(1, top, belowTop + (top - belowTop) * 0.5f);
  Fingers().LiftFinger(1);
  RunFrame();
  EXPECT_EQ(SymbolAt(4, 5), untouched);
  EXPECT_EQ(Model().totalScore, 0);
  Fingers().LiftFinger(0);
  ASSERT_TRUE(RunUntil([&] { return Model().totalScore > 0; }, 1));
  EXPECT_EQ(Model().totalScore, 100);
  EXPECT_THAT(TextOf("Meters/Flame/Amount"), testing::StartsWith("1 / "));

  Model().secondsRemaining = 0.1f;
  ASSERT_TRUE(RunUntil([&] { return !advances.empty(); }));
  EXPECT_EQ(Get<PlayerPrefs>().GetInt("GLYConsecutiveLosses"), 1);
}

TEST_F(GlyphwellTest, FullMetersWinTheTopPrizeWhateverTheScore) {
  ASSERT_TRUE(Start("GlyphwellPickerStage1"));
  Arrange();
  for (int symbol = 1; symbol < 4; ++symbol) InGame<GlyphwellModel>().mana.AddGroup(symbol, 3, 9);
  InGame<GlyphwellGrid>()[{0, 1}].hasStar = InGame<GlyphwellGrid>()[{1, 1}].hasStar = true;
  Drag(0, At(0, 0), At(1, 0));
  Fingers().LiftFinger(0);
  ExpectPrize(4);
  EXPECT_EQ(Get<PlayerPrefs>().GetInt("GLYConsecutiveLosses"), 0);
}

}  // namespace
}  // namespace velkor::casual
