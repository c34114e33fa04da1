/*
 * Works through a gallery of widgets as a player would, with taps, drags and typed text, and
 * checks what each widget reports. CoUiWidgets sets up the stage and the table, then hands the
 * same gallery to CoButtons and CoScrolling before it tries the text field and the link. Widgets
 * keep their state from one step to the next, so several checks build on what earlier taps have
 * done. Listeners are held as subscriptions in the function whose variables they use.
 */
#include "framework/context.h"
#include "scenes/stage.h"
#include "ui/author_components/widgets/canvas_controls.h"
#include "ui/author_components/widgets/horizontal_slider.h"
#include "ui/author_components/widgets/pop_slide_item.h"
#include "ui/author_components/widgets/popsicle_button.h"
#include "ui/author_components/widgets/table_controller.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/viewport_manager.h"
#include "ui/widgets/buttons/checkbox.h"
#include "ui/widgets/buttons/price_buttons.h"
#include "ui/widgets/buttons/spin_button.h"
#include "ui/widgets/buttons/tab_button.h"
#include "ui/widgets/progress_bar_controller.h"
#include "ui/widgets/scrolling/scroll_view_snap.h"
#include "ui/widgets/scrolling/scroll_view_snap_vertical.h"
#include "ui/widgets/text/hyper_link_text.h"
#include "ui/widgets/text/input_textfield.h"
#include "ui/widgets/text/tooltip.h"

namespace velkor::scenes {

namespace {

using namespace ui;

// Drags in 15 equal steps, one a frame: with a distance of -240, step 5 is at -80. The start is
// read once, because the object may move with the pointer.
Task<> CoDrag(Stage& stage, const GameObject& object, Vector2 distance) {
  const Vector2 from = object.Position().XY();
  stage.Press(from);
  for (float step = 1; step <= 15; ++step) {
    co_await NextFrame();
    stage.Move(from + distance * (step / 15));
  }
  // Lifts just one frame after the last move, with no rest, so that a scroller can carry on with
  // the speed of the swipe.
  co_await NextFrame();
  stage.Lift();
  // Leaves time for coasting and snapping to end, so callers can check positions right after this
  // returns.
  co_await Seconds(1.2);
}

// Copies the children into a list of their own, in their present order, in the form that the
// pagers' SetItems is given.
std::vector<Ref<GameObject>> ChildrenOf(const GameObject& object) {
  return {object.Children().begin(), object.Children().end()};
}

// Supplies the table with one section of 12 rows. Rows count from 0 but are labelled from 1, so
// the last, row 11, reads "Stall 12". The row object has to carry a Text, since it is used without
// a check.
struct Stalls final : ITableController {
  void SetRowInfo(int, int row, GameObject& object) override {
    object.GetComponent<Text>()->SetText(fmt::format("Stall {}", row + 1));
  }
  int GetSectionCount() override { return 1; }
  int GetRowCountForSection(int) override { return 12; }
  std::optional<std::string> GetSectionTitle(int) override { return "Stalls"; }
  void HandleTap(int, int) override {}
};

// Checks taps, the UI lock and the states of the buttons. The bar serves as a counter, as each
// press that gets through adds a quarter.
Task<> CoButtons(Stage& stage, const GameObject& gallery, ViewLockerManager& locker) {
  auto& button = gallery.Require<BaseButton>("Button");
  auto& bar = gallery.Require<ProgressBarController>("ProgressBar");
  const Subscription presses =
      button.ButtonPressedEvent().AddListener([&] { bar.SetProgressMeter(bar.PercentProgress() + 0.25f); });
  gallery.Require<BaseButton>("DisabledButton").SetButtonEnabled(false);

  co_await stage.Step("A tap on the button fills the bar; under the UI lock it does nothing");
  co_await stage.CoTap(button.Object());
  // The lock holds until End is called. The tap made under it must not reach the listener, so the
  // bar stays at 0.25.
  Subscription lock = locker.Lock(LockerResponsible::Purchase);
  co_await stage.CoTap(button.Object());
  lock.End();
  EXPECT_EQ(bar.PercentProgress(), 0.25f);

  co_await stage.Step("A button that is held keeps its press when the lock is taken");
  stage.Press(button.Object().Position().XY());
  co_await Seconds(0.2);
  // Here the order is turned round: the press comes first and the lock second, so lifting still
  // counts and the bar goes from 0.25 to 0.5.
  lock = locker.Lock(LockerResponsible::DiceGame);
  co_await Seconds(0.2);
  stage.Lift();
  co_await Seconds(0.1);
  lock.End();
  EXPECT_EQ(bar.PercentProgress(), 0.5f);

  co_await stage.Step("The switch, the check box and the second tab are tapped; the roll button fades to grey");
  for (const char* path : {"Switch", "Checkbox", "Tabs/Second"}) co_await stage.CoTap(gallery.Require(path));
  gallery.Require<RollButton>("RollButton").SetButtonEnabled(false);
  co_await Seconds(0.3);
  EXPECT_TRUE(gallery.Require<ToggleButton>("Switch").IsButtonActive());
  EXPECT_TRUE(gallery.Require<CheckboxBase>("Checkbox").IsChecked());
  // The second tab was tapped, so the first must have given up its active state, though nothing
  // touched it.
  EXPECT_FALSE(gallery.Require<TabButton>("Tabs/First").IsButtonActive());

  co_await stage.Step("Each of the other buttons is tapped once");
  int clicks = 0;
  // Declared after clicks and so destroyed before it, which means that no listener is left with a
  // dangling reference.
  Subscriptions listeners;
  listeners += gallery.Require<UIButton>("UIButton").Clicked().AddListener([&clicks] { ++clicks; });
  for (const char* path : {"SpinButton", "DrawButton", "GameObjectButton", "ScalingGameObjectButton"}) {
    // Each listener is added before its own button is tapped, or the tap would not be counted.
    listeners += gallery.Require<BaseButton>(path).ButtonPressedEvent().AddListener([&clicks] { ++clicks; });
    co_await stage.CoTap(gallery.Require(path));
  }
  for (const char* path : {"UIButton", "UIToggleSwap"}) co_await stage.CoTap(gallery.Require(path));
  // Four buttons from the loop and the UIButton make five. The UIToggleSwap is tapped too but has
  // no listener, so it is checked by its state.
  EXPECT_EQ(clicks, 5);
  EXPECT_TRUE(gallery.Require<UIToggleSwap>("UIToggleSwap").IsOn());
}

// Gives the sliders and pagers their bounds and items, then swipes each and checks where it comes
// to rest. It ends by opening the bar and using the button inside.
Task<> CoScrolling(Stage& stage, const GameObject& gallery) {
  auto& slider = gallery.Require<Slider>("Slider");
  auto& pager = gallery.Require<ScrollViewSnap>("Pager");
  auto& picker = gallery.Require<ScrollViewSnapVertical>("Picker");
  auto& gachaPager = gallery.Require<GachaScrollViewSnap>("GachaPager");
  // The pagers need their items before the first drag, as pages are counted by them.
  gachaPager.SetItems(ChildrenOf(gallery.Require("GachaPager/Content")));
  slider.SetUIBounds(0, 0, 300, 0);
  pager.SetItems(ChildrenOf(gallery.Require("Pager/Content")));
  picker.SetItems(ChildrenOf(gallery.Require("Picker/Content")));

  co_await stage.Step("The slider coasts on after a swipe; the three pagers turn a page");
  for (const char* path : {"Slider", "HorizontalSlider"}) co_await CoDrag(stage, gallery.Require(path), {-120, 0});
  co_await CoDrag(stage, pager.Object(), {-240, 0});
  co_await CoDrag(stage, gachaPager.Object(), {-120, 0});
  EXPECT_EQ(gachaPager.CurrentIndex(), 1);
  // The swipe is only 120 long, so a position beyond -200 shows that the slider went on by itself
  // after it was let go.
  EXPECT_LT(slider.GetUIPos().x, -200);
  EXPECT_EQ(gallery.Require<HorizontalSlider>("HorizontalSlider").NearestPage(), 1);
  EXPECT_EQ(pager.CurrentIndex(), 1);

  co_await stage.Step("The picker snaps to a symbol, the table scrolls, and the bar pops open");
  co_await CoDrag(stage, picker.Object(), {0, 160});
  co_await CoDrag(stage, gallery.Require("Table"), {0, 100});
  co_await CoDrag(stage, gallery.Require("Bar"), {0, 100});
  EXPECT_GT(picker.SelectedIndex(), 0);
  // The same holds for the table: a drag of 100 has to carry the rows past 250.
  EXPECT_GT(gallery.Require("Table/Rows").LocalPosition().y, 250);
  EXPECT_EQ(gallery.Require<PopSlideItem>("Bar").GetState(), PopSlideItem::State::Open);

  co_await stage.Step("The button on the open bar reports its message");
  // Reached only after the drag above has opened the bar.
  auto& barButton = gallery.Require<PopsicleButton>("Bar/Slider/anchor/ui/BarButton");
  std::string message;
  // The listener writes into a local string, so the subscription is declared after it and ends
  // first.
  const Subscription clicks = barButton.ClickReceived().AddListener([&](const std::string& text) { message = text; });
  barButton.SetClickable(true);
  co_await stage.CoTap(barButton.Object());
  EXPECT_EQ(message, "10");
}

}  // namespace

Task<> CoUiWidgets(Stage& stage) {
  Context& context = stage.StartRootContext();
  auto& viewport = context.Get<ViewportManager>();
  stage.Add("Fair/Background", viewport.GetDepthAnchor("BackgroundAnchor"));
  const GameObject& gallery = stage.Add("Samples/Widgets", viewport.GetDepthAnchor("ViewAnchor"));
  // Lives in this coroutine while the table keeps a pointer to it, which is why the table is told
  // to let go below.
  Stalls stalls;
  auto& table = gallery.Require<TableController>("Table/Rows");
  table.SetTableDelegate(&stalls);
  // The delegate is set first, because the rows are filled from it.
  table.UpdateTable();
  // Runs its function when it is destroyed. It was declared after stalls and so goes first, also
  // when the scene is stopped early, and the table never holds a pointer to a dead delegate.
  const Subscription source([&table] { table.SetTableDelegate(nullptr); });

  co_await CoButtons(stage, gallery, context.Get<ViewLockerManager>());
  co_await CoScrolling(stage, gallery);

  co_await stage.Step("A name is typed, and the link shows it in a tooltip");
  auto& field = gallery.Require<InputTextfield>("TextField");
  auto& tooltip = gallery.Require<Tooltip>("Tooltip");
  // The field is read when the link is tapped and not now, so the name typed below appears in the
  // tooltip.
  gallery.Require<HyperLinkText>("Link").SetLinkCallback([&] { tooltip.Show("Welcome, " + field.GetText(), 0, 5); });
  // The tap puts the text field in focus, so that the typed characters go to it.
  co_await stage.CoTap(field.Object());
  stage.GetInput().Type("Bramble");
  co_await Seconds(0.1);
  co_await stage.CoTap(gallery.Require("Link"));
  co_await Seconds(0.3);
  EXPECT_EQ(tooltip.Object().GetComponentInChildren<Text>()->GetText(), "Welcome, Bramble");
}

}  // namespace velkor::scenes
