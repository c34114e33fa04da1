// Which widget gets the touch.
#include "engine/input/box_collider.h"
#include "tests/ui/ui_fixture.h"
#include "ui/widgets/gui_widget_base.h"
#include "ui/widgets/gui_widget_manager.h"
#include "ui/widgets/raycast_manager.h"

namespace velkor::ui {
namespace {

using testing::SizeIs;

/// Is pressed as long as the finger is there.
struct Widget : GuiWidgetBase {
  // Returns false while the pressing touch is down. Once it is lifted or gone, counts the tap,
  // starts the wait before the next press and returns true.
  bool HandlePress() override {
    ++frames;
    if (fails) throw std::runtime_error("broken");
    const Touch* touch = PressingTouch();
    if (touch && touch->IsDown()) return false;
    ++taps;
    ResetPressWaitTimer();
    if (whenTapped) whenTapped();
    return true;
  }
  std::function<void()> whenTapped;
  int frames = 0, taps = 0;
  bool fails = false;
};
// The cast picks the overload of the base; without it, this function would call itself without
// end.
void Describe(Fields& f, Widget& widget) { Describe(f, static_cast<GuiWidgetBase&>(widget)); }

struct WidgetTest : UiFixture {
  // The z of the place decides who is in front: of two widgets under the same point, the one with
  // the smaller z gets the touch.
  Widget& Add(Vector3 place) {
    GameObject& object = scene.Create("Widget", &root);
    object.SetLocalPosition(place);
    object.AddComponent<BoxCollider>().SetSize({100, 100, 0});
    return object.AddComponent<Widget>();
  }
  void Press(Vector2 world, int finger = 0) {
    scene.System<Input>().PressFinger(finger, ToScreen(world));
    frames.Run(0.1);
  }
  void Lift(int finger = 0) {
    scene.System<Input>().LiftFinger(finger);
    frames.Run(0.1);
  }
  void Tap(Vector2 world) {
    Press(world);
    Lift();
  }
};

TEST_F(WidgetTest, TheWidgetInFrontGetsTheTap) {
  Widget &behind = Add({0, 0, 100}), &front = Add({50, 0, 0});
  Tap({20, 0});
  EXPECT_EQ(front.taps, 1);
  EXPECT_EQ(behind.taps, 0);
  Tap({-20, 0});
  EXPECT_EQ(behind.taps, 1);
  // At 200 it now lies behind the other one at 100, so the same point, which is within both, goes
  // to the other.
  front.Object().SetLocalPosition({50, 0, 200});
  Tap({20, 0});
  EXPECT_EQ(behind.taps, 2);
}

TEST_F(WidgetTest, AFailingWidgetDoesntEndInputForTheOthers) {
  Widget &bad = Add({0, 0, 0}), &good = Add({200, 0, 100});
  // Drops what was logged so far, so that the count below has only the failure in it.
  log.Take();
  bad.fails = true;
  Press({0, 0});
  frames.Run(0.1);
  EXPECT_FALSE(bad.IsTrackingPress());
  EXPECT_THAT(log.Take(), SizeIs(1));
  Lift();
  Tap({200, 0});
  EXPECT_EQ(good.taps, 1);
  bad.fails = false;
  Tap({0, 0});
  EXPECT_EQ(bad.taps, 1);
}

TEST_F(WidgetTest, ATapMayTakeItsWidgetAwayAndBringOthers) {
  Widget &close = Add({0, 0, 0}), &behind = Add({0, 0, 100});
  Ref<Widget> next;
  // Destroys the widget while its own HandlePress is still running, and puts a new one under the
  // same finger.
  close.whenTapped = [&] {
    close.Object().Destroy();
    behind.Object().Destroy();
    next = Add({0, 0, 50});
  };
  Tap({0, 0});
  ASSERT_TRUE(next);
  // The tap that created it doesn't count for it; it needs one of its own.
  EXPECT_EQ(next->taps, 0);
  Tap({0, 0});
  EXPECT_EQ(next->taps, 1);
}

TEST_F(WidgetTest, APressOutlivesATimeWithoutInput) {
  Widget& widget = Add({0, 0, 0});
  Press({0, 0});
  frames.Run(0.1);
  Get<GuiWidgetManager>().EnableInput(false);
  frames.RunFor(1);
  EXPECT_TRUE(widget.IsTrackingPress());
  // Of the two frames with input, the timer has 0.1; the second without input adds nothing.
  EXPECT_NEAR(widget.PressTimer(), 0.1, 0.001);
  Get<GuiWidgetManager>().EnableInput(true);
  Lift();
  EXPECT_EQ(widget.taps, 1);
}

TEST_F(WidgetTest, OnlyASingleFingerBeginsAPress) {
  Widget &one = Add({0, 0, 0}), &other = Add({200, 0, 0});
  Press({0, 0}, 0);
  Press({200, 0}, 1);
  Lift(1);
  Lift(0);
  EXPECT_EQ(one.taps, 1);
  EXPECT_EQ(other.taps, 0);

  Press({0, 0}, 0);
  // Goes to the input directly, as Lift would run a frame. This way the lift of one finger and the
  // press of the other fall into the same frame.
  scene.System<Input>().LiftFinger(0);
  Press({200, 0}, 1);  // quick players change hands within a frame
  Lift(1);
  EXPECT_EQ(other.taps, 1);
}

TEST_F(WidgetTest, WhatCoversTheScreenKeepsTouchesFromWhatLiesBehindIt) {
  Widget &behind = Add({0, 0, 50}), &front = Add({200, 0, 5});
  auto& raycasts = Get<RaycastManager>();
  // The limit of 10 keeps touches from the widget at 50 but not from the one at 5; the limit of 0
  // keeps them from both.
  Subscription dialog = raycasts.PushRayLimit(10), alert = raycasts.PushRayLimit(0);
  Tap({200, 0});
  EXPECT_EQ(front.taps, 0);
  // The limit of 0 is still there, so the front one stays covered. Limits can end in any order.
  dialog.End();  // before the later one
  Tap({200, 0});
  EXPECT_EQ(front.taps, 0);
  dialog = raycasts.PushRayLimit(10);
  alert.End();
  Tap({200, 0});
  Tap({0, 0});
  EXPECT_EQ(front.taps, 1);
  EXPECT_EQ(behind.taps, 0);
  dialog.End();
  Tap({0, 0});
  EXPECT_EQ(behind.taps, 1);
}

TEST_F(WidgetTest, APressEndsWithItsWidgetOutOfSightOrSwitchedOff) {
  Widget& widget = Add({0, 0, 0});
  Press({0, 0});
  // Off and on again with no frame in between: the press has to end at the switch itself, since no
  // frame finds the widget off.
  widget.Object().SetActive(false);
  widget.Object().SetActive(true);
  Lift();
  EXPECT_EQ(widget.taps, 0);

  Press({0, 0});
  widget.SetAcceptingInput(false);
  widget.SetAcceptingInput(true);
  Lift();
  EXPECT_EQ(widget.taps, 0);
}

TEST_F(WidgetTest, AfterAPressAWidgetCanTakeItsTime) {
  GameObject& object = scene.Create("Shy", &root);
  object.AddComponent<BoxCollider>().SetSize({100, 100, 0});
  auto& widget = object.AddComponent<Widget>();
  ReadInto(Json::Parse(R"({"PressedWaitTime": 0.5})"), widget);
  Tap({0, 0});
  Tap({0, 0});
  EXPECT_EQ(widget.taps, 1);
  // Each tap runs two frames of 0.1. The second one thus ends 0.2 after the first, within the wait
  // of 0.5; these 0.3 complete it before the third.
  frames.Run(0.3);
  Tap({0, 0});
  EXPECT_EQ(widget.taps, 2);
}

}  // namespace
}  // namespace velkor::ui
