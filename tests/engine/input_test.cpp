// Fingers, keys and what they hit.

#include "engine/input/input.h"

#include "engine/draw/camera.h"
#include "engine/input/box_collider.h"
#include "engine/input/colliders.h"
#include "engine/input/pointers.h"
#include "engine/scene/scene.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Input is reported in pixels and takes effect in the next frame. HitAt() and OnScreen() start
// from world places instead, so that a test can name the point it aims at whatever the camera
// does.
class InputTest : public testing::Test {
 protected:
  InputTest() {
    GameObject& object = scene_.Create("Camera");
    object.SetLocalPosition({0, 0, -1000});
    camera_ = &object.AddComponent<Camera>();
  }

  /// "1 Began 10,20 +0,0", a touch each.
  std::vector<std::string> NextTouches() {
    frames_.Run(0.01);
    std::vector<std::string> texts;
    for (const Touch& touch : input_.Touches()) {
      // Indexed by the value of the phase, so the names have to keep the order of the enumeration.
      constexpr const char* kPhases[] = {"Began", "Moved", "Stationary", "Ended", "Canceled"};
      texts.push_back(fmt::format("{} {} {},{} +{},{}", touch.finger, kPhases[static_cast<int>(touch.phase)],
                                  touch.position.x, touch.position.y, touch.delta.x, touch.delta.y));
    }
    return texts;
  }

  BoxCollider& AddBox(const char* name, Vector3 place, Vector3 size = {100, 100, 0}, GameObject* parent = nullptr) {
    GameObject& object = scene_.Create(name, parent);
    object.SetLocalPosition(place);
    auto& box = object.AddComponent<BoxCollider>();
    box.SetSize(size);
    return box;
  }
  std::string HitAt(Vector2 world, float length = Ray::kEndless, RenderLayers layers = RenderLayers::All()) {
    // The world place lies in the plane z 0. The ray goes from the camera through its point on the
    // screen, so the length counts from the camera.
    auto hit = scene_.System<Colliders>().Raycast(Ray::Through(*camera_, OnScreen(world)), length, layers);
    return hit ? hit->collider->Object().Name() : "";
  }
  Vector2 OnScreen(Vector2 world) { return camera_->WorldToScreen(world).XY(); }

  FrameLoop frames_;
  Scene scene_{frames_};
  Input& input_ = scene_.System<Input>();
  Camera* camera_;
};

TEST_F(InputTest, ATapBetweenTwoFramesIsNotLost) {
  input_.PressFinger(0, {10, 20});
  input_.MoveFinger(0, {11, 20});
  input_.MoveFinger(0, {13, 20});
  input_.LiftFinger(0);
  // The same finger comes down again while its first touch hasn't been told in full, so this has
  // to wait for the end of that one.
  input_.PressFinger(0, {50, 60});
  EXPECT_THAT(NextTouches(), ElementsAre("0 Began 10,20 +0,0"));
  // A frame tells one phase for each finger. The first tells the beginning, the second sums up
  // both moves and the lift: from 10 to 13 is a delta of 3.
  EXPECT_THAT(NextTouches(), ElementsAre("0 Ended 13,20 +3,0"));
  EXPECT_THAT(NextTouches(), ElementsAre("0 Began 50,60 +0,0"));
  EXPECT_THAT(NextTouches(), ElementsAre("0 Stationary 50,60 +0,0"));
}

TEST_F(InputTest, LostFingersAreCanceled) {
  input_.PressFinger(0, {1, 1});
  input_.PressFinger(1, {2, 2});
  input_.PressFinger(2, {3, 3});
  NextTouches();
  input_.LiftFinger(0);
  input_.CancelFinger(1);
  input_.PressFinger(2, {4, 4});  // nobody heard of its end
  // Finger 2 is canceled at its old place, as the new press proves that its end went missing. The
  // press itself follows a frame later, so that a beginning never comes without an end before it.
  EXPECT_THAT(NextTouches(), ElementsAre("0 Ended 1,1 +0,0", "1 Canceled 2,2 +0,0", "2 Canceled 3,3 +0,0"));
  EXPECT_THAT(NextTouches(), ElementsAre("2 Began 4,4 +0,0"));
  input_.PressFinger(0, {1, 1});
  input_.CancelAll();
  // Finger 0 was pressed and canceled between two frames. Its beginning is told first and its end
  // in the next frame, just as with a tap.
  EXPECT_THAT(NextTouches(), ElementsAre("2 Canceled 4,4 +0,0", "0 Began 1,1 +0,0"));
  EXPECT_THAT(NextTouches(), ElementsAre("0 Canceled 1,1 +0,0"));
  EXPECT_THAT(NextTouches(), IsEmpty());
}

TEST_F(InputTest, KeysAreHeldPressedAndReleased) {
  input_.PressKey(Key::LeftControl);
  input_.PressKey(Key::F1);
  input_.ReleaseKey(Key::F1);
  input_.Type("ü\b");
  NextTouches();
  EXPECT_TRUE(input_.IsHeld(Key::LeftControl) && input_.WasPressed(Key::LeftControl));
  // Pressed and released between two frames, the key shows both events but isn't held, so a quick
  // stroke isn't missed.
  EXPECT_TRUE(input_.WasPressed(Key::F1) && input_.WasReleased(Key::F1) && !input_.IsHeld(Key::F1));
  EXPECT_EQ(input_.TypedText(), "ü\b");
  input_.PressKey(Key::LeftControl);  // repeated
  NextTouches();
  // Holding a key down repeats its press, which must not count as a new one. Typed text lasts for
  // one frame only.
  EXPECT_TRUE(input_.IsHeld(Key::LeftControl) && !input_.WasPressed(Key::LeftControl));
  EXPECT_EQ(input_.TypedText(), "");
  input_.CancelAll();
  NextTouches();
  // A canceled key is let go without a release, so nothing that waits for the release is set off.
  EXPECT_FALSE(input_.IsHeld(Key::LeftControl) || input_.WasReleased(Key::LeftControl));
}

TEST_F(InputTest, RaysHitTheNearestCollider) {
  AddBox("Far", {0, 0, 50});
  GameObject& near = AddBox("Near", {0, 0, 5}).Object();
  // The box reaches 50 units to each side, so 49 is inside and 51 is not.
  EXPECT_EQ(HitAt({49, -49}), "Near");
  EXPECT_EQ(HitAt({51, 0}), "");
  // From the camera at z -1000 to the box at z 5 it is 1005 units, so 1004 falls short and 1006
  // arrives.
  EXPECT_EQ(HitAt({0, 0}, 1004), "");
  EXPECT_EQ(HitAt({0, 0}, 1006), "Near");
  near.SetLayer(RenderLayer::Dialog);
  EXPECT_EQ(HitAt({0, 0}, Ray::kEndless, {RenderLayer::Default}), "Far");
  near.GetComponent<BoxCollider>()->SetEnabled(false);
  EXPECT_EQ(HitAt({0, 0}), "Far");
  near.GetComponent<BoxCollider>()->SetEnabled(true);
  // A box scaled to nothing has no way back from world to local space. It has to be passed by
  // instead of stopping the ray.
  near.SetLocalScale({0, 0, 0});
  EXPECT_EQ(HitAt({0, 0}), "Far");
}

TEST_F(InputTest, RaysFollowTurnedAndScaledColliders) {
  GameObject& bar = AddBox("Bar", {100, 0, 0}, {200, 10, 10}).Object();
  bar.GetComponent<BoxCollider>()->SetCenter({100, 0, 0});
  bar.SetLocalRotation({0, 0, 90});
  // Along the bar, the center moves the box to 0 to 200, and the scale doubles that to 400. Turned
  // by 90 degrees it stands upright at x 100, from y 0 to 400 and 5 units to each side. So 390
  // hits, while 410 and a place 10 to the right miss.
  bar.SetLocalScale({2, 1, 1});
  EXPECT_EQ(HitAt({100, 390}), "Bar");
  EXPECT_EQ(HitAt({100, 410}), "");
  EXPECT_EQ(HitAt({110, 100}), "");
  // With perspective the same world places lie elsewhere on the screen, but the results must not
  // change.
  camera_->SetFieldOfView(60);
  EXPECT_EQ(HitAt({100, 390}), "Bar");
  EXPECT_EQ(HitAt({100, 410}), "");
}

TEST_F(InputTest, AColliderAtInfinityCoversNothing) {
  AddBox("Button", {0, 0, 0}, {100, 100, 10});
  // Calculating with infinity can give values that are not numbers, for which every comparison is
  // false. Such a box must not pass for the nearest hit.
  AddBox("Lost", {std::numeric_limits<float>::infinity(), 0, 0}, {100, 100, 10});
  EXPECT_EQ(HitAt({0, 0}), "Button");
}

TEST_F(InputTest, OfEquallyNearCollidersTheLastInTheTreeIsHit) {
  GameObject& panel = AddBox("Panel", {}).Object();
  GameObject& left = AddBox("Left", {}, {100, 100}, &panel).Object();
  AddBox("Inner", {}, {100, 100}, &left);
  AddBox("Right", {}, {100, 100}, &panel);
  // The order is that of the tree, with children after their parent: Panel, Left, Inner, Right.
  EXPECT_EQ(HitAt({0, 0}), "Right");
  // An index beyond the last sibling puts Left at the end. Its child comes after it and so becomes
  // the last of all.
  left.SetSiblingIndex(5);
  EXPECT_EQ(HitAt({0, 0}), "Inner");
}

// Takes both presses and drags and writes them down in one list, so the tests see how the two
// kinds of calls follow each other.
class Recorder : public Component, public PressTarget, public DragTarget {
 public:
  void OnPress(const Pointer& pointer) override { Note("press", pointer); }
  void OnRelease(const Pointer& pointer) override { Note("release", pointer); }
  void OnClick(const Pointer& pointer) override { Note("click", pointer); }
  void OnBeginDrag(const Pointer& pointer) override { Note("begin", pointer); }
  void OnDrag(const Pointer& pointer) override { Note("drag", pointer); }
  void OnEndDrag(const Pointer& pointer) override { Note("end", pointer); }
  // Empties the list, so each check sees just the calls since the one before.
  std::vector<std::string> Take() { return std::exchange(calls_, {}); }

 private:
  void Note(const char* what, const Pointer& pointer) {
    // Whole numbers hide the small errors of the way from the world to the screen and back.
    calls_.push_back(fmt::format("{} {:.0f},{:.0f}{}", what, pointer.world.x, pointer.world.y,
                                 pointer.isCanceled ? " canceled" : ""));
  }
  std::vector<std::string> calls_;
};

class PointersTest : public InputTest {
 protected:
  // The box belongs to a child of the target, so each test also shows that a touch finds its way
  // up to the component that handles it.
  PointersTest() { AddBox("Hit", {}, {100, 100}, &target_.Object()); }

  void Press(Vector2 world) { Report(&Input::PressFinger, world); }
  void Move(Vector2 world) { Report(&Input::MoveFinger, world); }
  // Runs a frame after each report, so that moves aren't summed up into one.
  void Report(void (Input::*what)(int, Vector2), Vector2 world) {
    (input_.*what)(0, OnScreen(world));
    frames_.Run(0.01);
  }
  void Lift() {
    input_.LiftFinger(0);
    frames_.Run(0.01);
  }

  Recorder& target_ = scene_.Create("Target").AddComponent<Recorder>();
};

TEST_F(PointersTest, AFingerThatStaysClicks) {
  Press({20, 20});
  Move({24, 20});
  Lift();
  // 4 units are too few for a drag, so the click still comes, after the release and at the place
  // where the finger was lifted.
  EXPECT_THAT(target_.Take(), ElementsAre("press 20,20", "release 24,20", "click 24,20"));
  Press({48, 0});
  Move({52, 0});
  Lift();
  // The finger moves just as little, but crosses the box's edge at x 50. It is released without a
  // click.
  EXPECT_THAT(target_.Take(), ElementsAre("press 48,0", "release 52,0"));
}

TEST_F(PointersTest, AFingerThatMovesDragsTheComponentHitFirst) {
  AddBox("Behind", {0, 0, 10}).Object().AddComponent<Recorder>();
  Press({0, 0});
  Move({11, 0});
  Move({500, 30});
  Lift();
  // With 11 units the press turns into a drag: the press is canceled before the drag begins, and
  // the first drag call comes in the same frame. From then on the target keeps the finger, even
  // far outside its box.
  EXPECT_THAT(target_.Take(), ElementsAre("press 0,0", "release 11,0 canceled", "begin 11,0", "drag 11,0",
                                          "drag 500,30", "end 500,30"));
  EXPECT_THAT(scene_.Find("Behind")->GetComponent<Recorder>()->Take(), IsEmpty());
}

TEST_F(PointersTest, WhatTheTopmostCameraShowsIsTouchedFirst) {
  GameObject& dialog = AddBox("Dialog", {0, 0, 500}).Object();
  dialog.SetLayer(RenderLayer::Dialog);
  auto& recorder = dialog.AddComponent<Recorder>();
  // The copy stands where the first camera does but shows dialogs only. Made later, it counts as
  // the topmost, so the dialog at z 500 wins against the nearer target at z 0.
  scene_.Instantiate(camera_->Object()).GetComponent<Camera>()->SetLayers({RenderLayer::Dialog});
  Press({0, 0});
  Lift();
  EXPECT_THAT(recorder.Take(), ElementsAre("press 0,0", "release 0,0", "click 0,0"));
  EXPECT_THAT(target_.Take(), IsEmpty());
}

TEST_F(PointersTest, WhatWasBegunEndsWhenItsObjectIsHidden) {
  Press({0, 0});
  Move({11, 0});
  target_.Take();
  target_.Object().SetActive(false);
  Move({20, 0});
  Lift();
  // The end comes once, marked as canceled, and lifting the finger afterwards adds nothing.
  EXPECT_THAT(target_.Take(), ElementsAre("end 20,0 canceled"));
  target_.Object().SetActive(true);
  Press({0, 0});
  input_.CancelAll();
  frames_.Run(0.01);
  EXPECT_THAT(target_.Take(), ElementsAre("press 0,0", "release 0,0 canceled"));
  Press({0, 0});
  // The press is still open when its target goes away. Lifting the finger must not call the
  // destroyed component, and the test doesn't ask it for its calls either.
  target_.Object().Destroy();
  Lift();
}

}  // namespace
}  // namespace velkor
