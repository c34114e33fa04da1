/*
 * Checks how buttons, tabs, checkboxes and a progress bar react to touches, locks and changes of
 * state. Simulated fingers press, move and lift, and listeners leave notes whose exact order is
 * compared, so an event too many fails a test as much as a missing one. Several tests change
 * something between the press and the release, because a press is settled only at the release.
 * Others let part of an animation pass and then read scales and colours.
 */
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "tests/ui/widget_fixture.h"
#include "ui/author_components/widgets/canvas_controls.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/checkbox.h"
#include "ui/widgets/buttons/spin_button.h"
#include "ui/widgets/buttons/tab_button.h"
#include "ui/widgets/gui_widget_manager.h"
#include "ui/widgets/progress_bar_controller.h"
#include "ui/widgets/raycast_manager.h"

namespace velkor::ui {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct ButtonTest : WidgetFixture {
  // Makes a button whose down, pressed and up events leave notes. These listeners are added first,
  // so a note is taken before a listener that a test adds later can destroy the button.
  template <class T = ScalingButton>
  T& MakeButton(std::string_view json = R"({"Template": "Widgets/Button"})") {
    T& button = Make<T>(json);
    listeners += button.ButtonDownEvent().AddListener(Note("down"));
    listeners += button.ButtonPressedEvent().AddListener(Note("pressed"));
    listeners += button.ButtonUpEvent().AddListener(Note("up"));
    return button;
  }
};

TEST_F(ButtonTest, APressIsCompletedOnlyByLiftingTheFingerOverTheButton) {
  MakeButton();
  Tap();
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "pressed", "up"));

  Hold();
  Move({500, 0});
  Lift();
  // The up comes without a press, because the finger was lifted elsewhere.
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "up"));

  Hold();
  Move({500, 0});
  Move({0, 0});
  Lift();
  // Leaving the button gives an up. Coming back gives no second down, yet lifting over it still
  // completes the press, followed by another up.
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "up", "pressed", "up"));

  Press({});
  Move({500, 0});
  Lift();
  EXPECT_THAT(TakeNotes(), IsEmpty()) << "gone before the button went down";

  Hold();
  Cancel();
  // A cancelled touch releases the button but never presses it.
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "up"));
}

TEST_F(ButtonTest, ArtWithoutAButtonGetsOneWhereItTakesTouches) {
  // In the first round a child's collider takes the touch; in the second that child is inactive,
  // and the text itself must take it.
  for (const bool hasVisibleCollider : {true, false}) {
    GameObject& art = Make(R"({"Components": {"Text": {"Text": "WW", "Size": 80}}, "Children": [
        {"Name": "Front", "Position": [0, 0, -9], "Components": {"BoxCollider": {"Size": [50, 50, 1]}}}]})");
    art.Find("Front")->SetActive(hasVisibleCollider);
    listeners += GetOrAddButton(art).ButtonPressedEvent().AddListener(Note("pressed"));
    Tap();
    EXPECT_THAT(TakeNotes(), ElementsAre("pressed")) << hasVisibleCollider;
    // The next round builds its art in the same place, so the old one must be gone.
    art.Destroy();
  }
}

TEST_F(ButtonTest, AButtonThatMovesAwayDoesntLoseARestingFinger) {
  auto& button = MakeButton();
  Hold();
  // Only the button moves. The finger rests, so its release still counts as a press.
  button.Object().SetLocalPosition({500, 0, 0});
  Run(0.1);
  Lift();
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "pressed", "up"));

  Hold({500, 0});
  // The button at depth 0 lies beyond the limit of -100. This time the resting finger loses its
  // press, since something now covers the button.
  const Subscription overlay = Get<RaycastManager>().PushRayLimit(-100);
  Run(0.1);
  Lift();
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "up")) << "under what has opened meanwhile";
}

TEST_F(ButtonTest, AFingerThatWasLiftedWhileInputWasOffPressesNothing) {
  MakeButton(R"({"Template": "Widgets/Button", "Position": [-960, -540]})");
  Hold({-950, -530});
  Get<GuiWidgetManager>().EnableInput(false);
  // The lift happens while input is off. Once input is back, the button must be let go without a
  // press.
  Lift();
  Get<GuiWidgetManager>().EnableInput(true);
  Run(0.1);
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "up"));
}

TEST_F(ButtonTest, AHeldButtonKeepsItsPressThroughALockThatStopsNewOnes) {
  auto& button = MakeButton(R"({"Template": "Widgets/Button", "Components": {"BlockedByUiLock": {}}})");
  Hold();
  // Taken after the button went down, so the running press goes on, auto fire included. The tap
  // further down starts under the same lock and is refused.
  const Subscription lock = Get<ViewLockerManager>().Lock(LockerResponsible::DiceGame);
  listeners += button.ButtonAutoFireEvent().AddListener(Note("held"));
  Run(frameTime);
  Lift();
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "held", "held", "pressed", "up"));
  Tap();
  EXPECT_THAT(TakeNotes(), IsEmpty());
}

TEST_F(ButtonTest, BothKindsOfButtonObeyTheSameGate) {
  // Each obstacle is a function that returns a Subscription, so the loop can end all three in the
  // same way.
  const std::function<Subscription()> obstacles[] = {
      [&] { return Get<ViewLockerManager>().Lock(LockerResponsible::Purchase); },
      [&] { return Get<RaycastManager>().PushRayLimit(10); },
      [&] {
        Get<GuiWidgetManager>().EnableInput(false);
        // Switching input off returns no subscription, so one is made that switches it on again
        // when it ends.
        return Subscription([&] { Get<GuiWidgetManager>().EnableInput(true); });
      }};
  // At depth 500 the screen lies beyond the ray limit of 10 that is used below.
  const GameObject& screen = Make(R"({"Position": [0, 0, 500], "Components": {"BlockedByUiLock": {}}, "Children": [
      {"Name": "Widget", "Template": "Widgets/Button", "Position": [-300, 0]},
      {"Name": "Engine", "Position": [300, 0], "Components": {"BoxCollider": {"Size": [400, 400, 0]}, "Button": {}}}]})");
  listeners += screen.Require<BaseButton>("Widget").ButtonPressedEvent().AddListener(Note("widget"));
  listeners += screen.Require<Button>("Engine").Clicked().AddListener(Note("engine"));
  for (const auto& obstruct : obstacles) {
    Subscription obstacle = obstruct();
    Tap({-300, 0});
    Tap({300, 0});
    EXPECT_THAT(TakeNotes(), IsEmpty());
    // The same taps work once the obstacle has ended, which shows that nothing else had stopped
    // them and that it leaves no trace.
    obstacle.End();
    Tap({-300, 0});
    Tap({300, 0});
    EXPECT_THAT(TakeNotes(), ElementsAre("widget", "engine"));
  }

  Hold({300, 0});
  // Ends only after the lift, so the release falls under the dialog.
  Subscription dialog = Get<RaycastManager>().PushRayLimit(10);
  Lift();
  dialog.End();
  EXPECT_THAT(TakeNotes(), IsEmpty()) << "a dialog has opened during the press";
  // Both ends lie on the collider, which reaches from 100 to 500, so it is the movement that
  // spoils the tap and not leaving the button.
  Drag({150, 0}, {450, 0});
  Lift();
  EXPECT_THAT(TakeNotes(), IsEmpty()) << "a swipe is no tap";
}

TEST_F(ButtonTest, AListenerMayDestroyItsButton) {
  // Each round destroys the button from inside a different event, while the button is still
  // handling the touch.
  for (auto event : {&BaseButton::ButtonDownEvent, &BaseButton::ButtonAutoFireEvent, &BaseButton::ButtonPressedEvent}) {
    const Ref<BaseButton> button = MakeButton();
    listeners += ((*button).*event)().AddListener([button] { button->Object().Destroy(); });
    Tap();
    Run(0.1);
    EXPECT_FALSE(button);
  }
  // Each round notes its down. Only the last gets as far as pressed, and no up follows, because
  // the button is gone by then.
  EXPECT_THAT(TakeNotes(), ElementsAre("down", "down", "down", "pressed"));
}

TEST_F(ButtonTest, AVetoSwallowsThePress) {
  MakeButton().SetShouldAllowChangeStateCallback([](ButtonStateEnum) { return false; });
  Tap();
  // The veto comes before the first event, so not even a down is noted.
  EXPECT_THAT(TakeNotes(), IsEmpty());
}

TEST_F(ButtonTest, ItReturnsToItsScaleOnAScreenThatHasTurned) {
  const auto& button = MakeButton(R"({"Template": "Widgets/Button", "Components": {"PortraitPlace": {"Scale": 1.5}}})");
  const std::unique_ptr<Graphics> upright = MakeNullGraphics({720, 1280});
  // The upright window applies the portrait scale of 1.5; without graphics the scale is 1 again.
  // After each tap the button must return to the scale of the current screen, not to one it
  // remembered earlier.
  for (const auto& [window, scale] : {std::pair(upright.get(), 1.5f), {nullptr, 1.0f}}) {
    engine.scene.System<Drawing>().SetGraphics(window);
    Run(0.1);
    Tap();
    Run(0.5);
    EXPECT_FLOAT_EQ(button.Object().LocalScale().x, scale);
  }
}

TEST_F(ButtonTest, ItShrinksInRealTimeAndGreysWhileDisabled) {
  auto& button = MakeButton(R"({"Template": "Widgets/Button", "Scale": [2, 2, 2], "Children": [
      {"Name": "Base", "Children": [{"Name": "Fill", "Components": {
        "Mesh": {"Vertices": [[0, 0], [0, 1]]},
        "GradientController": {"StartColor": "#FF0000FF", "EndColor": "#0000FFFF"}}}]}]})");
  const Mesh& fill = button.Object().Require<MeshRenderer>("Base/Fill").GetMesh();
  // Game time is stopped, so the shrinking seen below can only run on real time.
  engine.frames.Clock().SetTimeScale(0);
  Hold();
  Run(0.1);
  // Nine tenths of the button's own scale of 2.
  EXPECT_FLOAT_EQ(button.Object().LocalScale().x, 1.8f);

  button.SetButtonEnabled(false);
  // No time has passed since the line above: disabling restores the scale at once.
  EXPECT_EQ(button.Object().LocalScale().x, 2);
  EXPECT_THAT(fill.colors, testing::Each(Color::FromBytes(118, 118, 118)));
  EXPECT_TRUE(button.GetComponent<SpriteRenderer>()->SharedMaterial());
  button.SetButtonEnabled(true);
  Lift();
  // Disabling broke off the press, so the lift adds neither a pressed nor an up.
  EXPECT_THAT(TakeNotes(), ElementsAre("down"));
  // The vertex at height 0 has the end colour and the one at height 1 the start colour, as before
  // the greying.
  EXPECT_THAT(fill.colors, ElementsAre(Color{0, 0, 1}, Color{1, 0, 0}));
  EXPECT_FALSE(button.GetComponent<SpriteRenderer>()->SharedMaterial());

  engine.frames.Clock().SetTimeScale(1);
  button.Object().Require<GradientController>("Base/Fill").SwitchToGradient({{0, 1, 0}, {0, 1, 0}}, 0.11f);
  // Longer than the change of 0.11 seconds, so the new gradient is complete.
  Run(0.2);
  EXPECT_THAT(fill.colors, testing::Each(Color{0, 1, 0}));
}

TEST_F(ButtonTest, TheSpinButtonFadesFromWhereverItsColourIs) {
  auto& button = MakeButton<SpinButton>(R"({"Template": "Widgets/SpinButton"})");
  const auto& fill = button.Object().Require<SpriteRenderer>("Fill");
  button.SetButtonEnabled(false);
  // Stops in the middle of the fade; the two checks below make sure that it is neither at its
  // start nor at its end.
  Run(0.1);
  const Color between = fill.GetColor();
  EXPECT_NE(between, button.NormalColor());
  EXPECT_NE(between, button.DisabledColor());
  button.SetButtonEnabled(true);
  // Enabling must not jump to either end but fade on from the colour it finds.
  EXPECT_EQ(fill.GetColor(), between);
  Run(0.3);
  EXPECT_EQ(fill.GetColor(), button.NormalColor());
}

TEST_F(ButtonTest, ASpinButtonThatIsDisabledBeforeItIsShownIsGreyUntilItIsEnabled) {
  GameObject& screen = Make(R"({"Active": false, "Children": [{"Name": "Spin", "Template": "Widgets/SpinButton"}]})");
  auto& button = screen.Require<SpinButton>("Spin");
  const auto& fill = screen.Require<SpriteRenderer>("Spin/Fill");
  button.SetButtonEnabled(false);
  // Time passes while the button is hidden, so the change of state must outlast that and show once
  // the screen is active.
  Run(0.3);
  screen.SetActive(true);
  Run(0.3);
  EXPECT_EQ(fill.GetColor(), button.DisabledColor());
  button.SetButtonEnabled(true);
  Run(0.3);
  EXPECT_EQ(fill.GetColor(), button.NormalColor());
}

TEST_F(ButtonTest, ExactlyOneTabIsActiveAndTakesNoInput) {
  auto& group = Make<TabButtonGroup>(R"({"Components": {"TabButtonGroup": {"SelectedButton": "A"}}, "Children": [
      {"Name": "A", "Template": "Widgets/Tab"}, {"Name": "B", "Template": "Widgets/Tab", "Position": [400, 0]}]})");
  // Lets the group select its first tab before the listeners are added, so that this leaves no
  // note.
  Run(frameTime);
  for (const char* name : {"A", "B"}) listeners += group.Find(name)->ButtonToggledEvent().AddListener(Note(name));
  Tap({0, 0});
  Tap({400, 0});
  Tap({400, 0});
  // The taps on A, which is already active, and the second one on B change nothing.
  EXPECT_THAT(TakeNotes(), ElementsAre("B"));
  // The active tab shows its disabled art, because it takes no input.
  EXPECT_TRUE(group.Object().Require("B/active/disabled").IsActiveInHierarchy());
  EXPECT_TRUE(group.Object().Require("A/inactive/up").IsActiveInHierarchy());
  Tap({0, 0});
  EXPECT_THAT(TakeNotes(), ElementsAre("A"));
  EXPECT_FALSE(group.Find("B")->IsButtonActive());
}

TEST_F(ButtonTest, ACheckboxFlipsOnlyOnATap) {
  auto& box = Make<CheckboxBase>(R"({"Template": "Widgets/Checkbox"})");
  // Neither a cancelled touch nor a drag is a tap, so the box stays unchecked.
  Hold();
  Cancel();
  Drag({0, 0}, {300, 0});
  Lift();
  EXPECT_FALSE(box.IsChecked());
  Tap();
  EXPECT_TRUE(box.Object().Require("checked").IsActive());
  box.SetCheckboxEnabled(false);
  Tap();
  EXPECT_TRUE(box.IsChecked());
  box.SetCheckboxEnabled(true);
  // The box reads as unchecked once it is enabled again, although the tap in between was ignored.
  EXPECT_FALSE(box.IsChecked());
}

TEST_F(ButtonTest, AToggleSwapCanBeSetWithoutItsEvent) {
  auto& toggle = Make<UIToggleSwap>(R"({"Children": [{"Name": "On"}, {"Name": "Off"}], "Components": {
      "BoxCollider": {"Size": [99, 99, 0]}, "UIToggleSwap": {"SelectedObject": "On", "UnselectedObject": "Off"}}})");
  listeners += toggle.Changed().AddListener(Note("changed"));
  // Sets the toggle silently; the tap then switches it back, and that change is the only one
  // noted.
  toggle.SetValueWithoutTriggerEvent(true);
  EXPECT_FALSE(toggle.Object().Require("Off").IsActive());
  Tap();
  EXPECT_FALSE(toggle.Object().Require("On").IsActive());
  EXPECT_THAT(TakeNotes(), ElementsAre("changed"));
}

TEST_F(ButtonTest, AProgressBarIsNeverNarrowerThanItsEndCaps) {
  auto& bar = Make<ProgressBarController>(R"({"Template": "Widgets/ProgressBar"})");  // 400 wide, caps of 44
  const auto& fill = bar.Object().Require<SpriteRenderer>("ProgressFill/MainFill");
  // Half gives 44 + 0.5 × (400 − 44) = 222. Close to the ends the width snaps: 0.05 hides the
  // fill, and 0.96 is already as wide as full. Values out of range act like the nearest end.
  for (const auto& [progress, width] : {std::pair{-1.f, 0}, {0.05f, 0}, {0.5f, 222}, {0.96f, 401}, {7.f, 401}}) {
    bar.SetProgressMeter(progress);
    // A hidden fill counts as 0 wide, whatever size its sprite still has.
    EXPECT_EQ(fill.Object().IsActive() ? fill.Size().x : 0, width) << progress;
  }
}

}  // namespace

}  // namespace velkor::ui
