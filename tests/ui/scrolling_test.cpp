/*
 * Drags, flings and taps on the scrolling widgets: sliders, scroll views, pagers and tables. Each
 * widget is built from a short template text, moved by a simulated finger and given time to settle
 * before its position or its events are compared. Tests of motion run at three frame rates and
 * expect the same distances, so a widget that moves by a fixed step per frame would fail them.
 */
#include "tests/ui/widget_fixture.h"
#include "ui/author_components/widgets/horizontal_slider.h"
#include "ui/author_components/widgets/pop_slide_item.h"
#include "ui/author_components/widgets/table_controller.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"

namespace velkor::ui {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A slider of that kind with a button on its content.
std::string SliderText(std::string_view components) {
  return fmt::format(R"({{"Name": "Slider", "Components": {{{}}}, "Children": [
      {{"Name": "anchor", "Children": [{{"Name": "ui", "Children": [{{"Name": "Card", "Template": "Widgets/Button"}}]}}]}},
      {{"Name": "collider", "Position": [0, 0, 5], "Components": {{"BoxCollider": {{"Size": [1800, 500, 0]}}}}}}]}})",
                     components);
}

/// A scroll view of 600 by 600 units with four pages of that size, in a row or in a column.
std::string ScrollViewText(std::string_view component, bool isVertical) {
  std::string pages;
  for (int i = 0; i < 4; ++i) {
    // Pages lie 600 units apart: at x 0, 600, 1200 and 1800 in a row, or at y 0, -600, -1200 and
    // -1800 in a column. The template below turns off movement along the other axis.
    pages += fmt::format(R"({}{{"Name": "{}", "Position": [{}, {}]}})", i ? "," : "", i, isVertical ? 0 : 600 * i,
                         isVertical ? -600 * i : 0);
  }
  return fmt::format(R"({{"Components": {{"Rectangle": {{"Size": [600, 600]}}, "BoxCollider": {{}}, {},
      "Scroll": {{"Content": "Content", "Movement": "Unrestricted", "{}": false}}}},
      "Children": [{{"Name": "Content", "Components": {{"Rectangle": {{}}}}, "Children": [{}]}}]}})",
                     component, isVertical ? "Horizontal" : "Vertical", pages);
}

std::vector<Ref<GameObject>> PagesOf(const Component& view) {
  const auto pages = view.Object().Require("Content").Children();
  return {pages.begin(), pages.end()};
}

struct Rows : ITableController {
  void SetRowInfo(int, int, GameObject&) override {}
  int GetSectionCount() override { return 2; }
  int GetRowCountForSection(int) override { return 20; }
  std::optional<std::string> GetSectionTitle(int) override { return "Title"; }
  void HandleTap(int section, int row) override { taps.emplace_back(section, row); }
  std::vector<std::pair<int, int>> taps;
};

struct ScrollingTest : WidgetFixture {
  Slider& MakeSlider(float width) {
    auto& slider = Make<Slider>(SliderText(R"("Slider": {"VerticalEnabled": false})"));
    // Lets the content move to the left by up to the width; its rest position is the right bound,
    // 0.
    slider.SetUIBounds(0, 0, width, 0);
    return slider;
  }
  TableController& MakeTable() {
    auto& table = Make<TableController>(R"({"Layer": "MenuTables", "Components": {
        "TableController": {"RowPrefab": "Row", "TitleRowPrefab": "Title", "VisibleRows": 4}}, "Children": [
        {"Name": "Row", "Active": false, "Components": {"TableRow": {}, "BoxCollider": {"Size": [500, 100, 0]}}},
        {"Name": "Title", "Active": false, "Components": {"TableTitleRow": {}}}]})");
    // The table asks the delegate for its sections and rows, so it is set before the update. The
    // two prefabs are inactive patterns for the rows.
    table.SetTableDelegate(&rows);
    table.UpdateTable();
    return table;
  }
  Rows rows;
};

struct FrameRateTest : ScrollingTest, testing::WithParamInterface<int> {
  // Sets the length of a frame for the whole test, so that the same expectations hold at 30, 60
  // and 144 frames a second.
  FrameRateTest() { frameTime = 1.0 / GetParam(); }
};
INSTANTIATE_TEST_SUITE_P(At, FrameRateTest, testing::Values(30, 60, 144));

TEST_P(FrameRateTest, ASliderCoastsAThirdOfItsSpeed) {
  Slider& slider = MakeSlider(5000);
  Drag({300, 0}, {-300, 0});
  Lift();
  Run(4);
  // The drag covers 600 units at 1200 units a second. Coasting adds 1200 / 3 = 400, which ends at
  // -1000.
  EXPECT_NEAR(slider.GetUIPos().x, -600 - 1200 / 3.0, 1);
}

TEST_P(FrameRateTest, ATableRunsOutAQuarterOfItsSpeed) {
  const TableController& table = MakeTable();
  Drag({0, -300}, {0, 300});
  Lift();
  Run(1.1);
  // The drag moves the table 600 units, and the run-out adds 1200 / 4 = 300, 900 together. The
  // drag starts on a row but must not count as a tap.
  EXPECT_NEAR(table.Object().LocalPosition().y, 600 + 1200 / 4.0, 1);
  EXPECT_THAT(rows.taps, IsEmpty());
}

TEST_P(FrameRateTest, AScrollViewCoastsTheSameDistance) {
  auto& scroll = Make<ScrollRectangle>(ScrollViewText(R"("ClipRectangle": {})", false));
  // Sets the speed directly, so that the distance comes from the coasting alone.
  scroll.SetVelocity({-1000, 0});
  Run(5);
  EXPECT_NEAR(scroll.Content()->AnchoredPosition().x, -499, 1);
}

TEST_P(FrameRateTest, APagerGlidesAtTheSamePace) {
  auto& pager = Make<ScrollViewSnap>(ScrollViewText(R"("ScrollViewSnap": {})", false));
  pager.SetItems(PagesOf(pager));
  pager.ChangePage(2);
  // A sixth of a second is a whole number of frames at each rate: 5, 10 or 24. By then the pager
  // has covered 1 - exp(-10 / 6), about 81 percent, of the 1200 units to page 2, or roughly 973.
  Run(1.0 / 6);
  EXPECT_NEAR(pager.Object().Require("Content").LocalPosition().x, -1200 * (1 - std::exp(-10.0 / 6)), 1);
}

TEST_P(FrameRateTest, AHorizontalSliderTurnsOnePageForAFlingAndTwoForAFastOne) {
  auto& slider = Make<HorizontalSlider>(SliderText(R"("HorizontalSlider": {
      "SnapInterval": 1000, "SnapIntervalCount": 3, "MaxWidth": 0, "HighVelocityCheck": true})"));
  // Each drag lasts a sixth of a second, so 100 units make 600 a second and turn one page, while
  // 450 make 2700 a second and turn two. The third fling changes nothing, because -3000 is the
  // last page; the fourth turns back by one.
  for (const auto& [distance, x] : {std::pair{-100.f, -1000}, {-450.f, -3000}, {-100.f, -3000}, {100.f, -2000}}) {
    Drag({0, 200}, {distance, 200}, 1.0 / 6);
    Lift();
    Run(0.2);
    EXPECT_EQ(slider.GetUITransform()->LocalPosition().x, x);
    EXPECT_FALSE(slider.IsSliding());
  }
}

TEST_F(ScrollingTest, ASliderResistsAPullPastItsBoundsAndSpringsBack) {
  Slider& slider = MakeSlider(500);
  Drag({-500, 0}, {-400, 0});
  // Past the bound the content follows at a third of the finger's way: 100 units give 33.
  EXPECT_NEAR(slider.GetUIPos().x, 33, 0.1);
  Move({500, 0});
  // The finger is now 1000 units from its start. A third would be 333, but the pull is capped at
  // 200.
  EXPECT_EQ(slider.GetUIPos().x, 200);
  Lift();
  Run(1);
  EXPECT_EQ(slider.GetUIPos().x, 0);
}

TEST_F(ScrollingTest, ACancelledFingerEndsTheDragWhereItIs) {
  Slider& slider = MakeSlider(5000);
  listeners += slider.EndDragEvent().AddListener(Note("end"));
  Drag({300, 0}, {0, 0});
  Cancel();
  Run(1);
  // A lifted finger would leave the slider coasting; a cancelled one leaves it at -300. The end of
  // the drag is still reported.
  EXPECT_NEAR(slider.GetUIPos().x, -300, 0.1);
  EXPECT_THAT(TakeNotes(), ElementsAre("end"));
}

TEST_F(ScrollingTest, ADragThatBeginsAndEndsOnAButtonDoesNotPressIt) {
  Slider& slider = MakeSlider(5000);
  listeners += slider.Object().Require<BaseButton>("anchor/ui/Card").ButtonPressedEvent().AddListener(Note("pressed"));
  Tap();
  EXPECT_THAT(TakeNotes(), ElementsAre("pressed"));
  // Begins and ends on the button, so the distance alone tells this drag from the tap above.
  Drag({0, 0}, {-100, 0});
  Lift();
  EXPECT_THAT(TakeNotes(), IsEmpty());
}

TEST_F(ScrollingTest, APopSlideBarOpensByADragAndClosesByATapOutsideOrALock) {
  using enum PopSlideItem::State;
  auto& bar = Make<PopSlideItem>(fmt::format(R"({{"Components": {{"PopSlideItem": {{"PopThreshold": 80}}}},
      "Children": [{}]}})",
                                             SliderText(R"("Slider": {})")));
  const auto stateAfterDrag = [&](float distance) {
    Drag({0, 200}, {distance, 200});
    Lift();
    Run(0.5);
    return bar.GetState();
  };
  // The threshold is 80: a drag of 70 leaves the bar closed, and 90 opens it. A drag of 0 is a tap
  // on the bar itself and leaves it open, unlike the tap outside that follows.
  EXPECT_EQ(stateAfterDrag(70), Closed);
  EXPECT_EQ(stateAfterDrag(90), Open);
  EXPECT_EQ(stateAfterDrag(0), Open);
  Tap({0, 400});
  EXPECT_EQ(bar.GetState(), Closed);
  EXPECT_EQ(stateAfterDrag(90), Open);
  // Closes the open bar at once and then ignores drags; the button on it stops accepting input
  // until the bar is unlocked.
  bar.Lock();
  EXPECT_EQ(stateAfterDrag(90), Closed);
  EXPECT_FALSE(bar.Object().Require<BaseButton>("Slider/anchor/ui/Card").IsAcceptingInput());
  bar.Unlock();
  EXPECT_EQ(stateAfterDrag(90), Open);
}

TEST_F(ScrollingTest, APagerTurnsAPageForALongSwipeOnly) {
  auto& pager = Make<ScrollViewSnap>(ScrollViewText(R"("ScrollViewSnap": {})", false));
  pager.SetItems(PagesOf(pager));
  std::vector<int> reported;
  listeners += pager.PageChangedAction().AddListener([&](int page) { reported.push_back(page); });
  // A pull to the right on the first page has nowhere to go, and 150 units are too few to turn a
  // page. With 250 the page turns, and that single change is the one reported.
  for (const auto& [distance, page] : {std::pair{250.f, 0}, {-150.f, 0}, {-250.f, 1}}) {
    Drag({0, 0}, {distance, 0});
    Lift();
    Run(1);
    EXPECT_EQ(pager.CurrentIndex(), page);
  }
  EXPECT_THAT(reported, ElementsAre(1));
}

TEST_F(ScrollingTest, AGachaPagerIgnoresADragThatBeginsDuringItsGlide) {
  auto& pager = Make<GachaScrollViewSnap>(ScrollViewText(R"("GachaScrollViewSnap": {"PageWidth": 600})", false));
  pager.SetItems(PagesOf(pager));
  pager.SetDragThreshold(50);
  // No frame runs between the two drags, so the second begins during the glide that the first set
  // off. It is longer and points the other way, and would undo the first if it counted.
  for (float distance : {-100.f, 200.f}) {
    Drag({0, 0}, {distance, 0}, 0.1);
    Lift();
  }
  // The index changes when the glide arrives, not when it starts.
  EXPECT_EQ(pager.CurrentIndex(), 0);
  Run(1);
  EXPECT_EQ(pager.CurrentIndex(), 1);
  pager.ApplyPageDelta(1);
  pager.ApplyPageDelta(1);
  // Three steps from page 1 would lead to page 4. The pager stops at page 3, the last, at 3 * -600
  // = -1800.
  pager.ApplyPageDelta(1);
  Run(1);
  EXPECT_EQ(pager.Object().Require("Content").LocalPosition().x, -1800);
}

TEST_F(ScrollingTest, APickerComesToRestOnTheNearestItem) {
  auto& picker = Make<ScrollViewSnapVertical>(ScrollViewText(R"("ScrollViewSnapVertical": {"SnapObject": "."})", true));
  picker.SetItems(PagesOf(picker));
  listeners += picker.OnLerpEnd().AddListener(Note("rest"));
  // Drags the column up by 300 units, half a page; the glide then brings page 1 to rest in the
  // middle.
  Drag({0, -200}, {0, 100});
  Lift();
  Run(2);
  EXPECT_EQ(picker.SelectedIndex(), 1);
  EXPECT_NEAR(picker.Items()[1]->Position().y, 0, 0.01);
  // An index beyond the end is taken as the last one, 3. The jump is immediate and, as the notes
  // show, does not report a rest.
  picker.SnapToItem(99);
  EXPECT_NEAR(picker.Items()[3]->Position().y, 0, 0.01);
  EXPECT_THAT(TakeNotes(), ElementsAre("rest"));
}

TEST_F(ScrollingTest, ATableReportsTapsOnVisibleRows) {
  TableController& table = MakeTable();
  // Lines are 100 units high and the first is centred at -100, so -100 hits the title, -300 the
  // row with index 1, and -500 a fifth line, beyond the four visible ones.
  for (float y : {-100.f, -300.f, -500.f}) Tap({0, y});  // a title, a row, a hidden row
  // Moves by 21 lines, the title and 20 rows of the first section. The second title is now at
  // -100, and the first row below it at -200.
  table.MoveTable(2100);
  Tap({0, -200});
  EXPECT_THAT(rows.taps, ElementsAre(std::pair{0, 1}, std::pair{1, 0}));
}

}  // namespace

}  // namespace velkor::ui
