/*
 * Plays fingers and a key through the stage's input and checks what the touched objects do. A
 * handle needs its collider to be hit at all; presses, moves and lifts then reach it as clicks and
 * drags. Each finger has a number of its own, so two drags can run in the same frames without
 * mixing.
 */
#include "engine/input/box_collider.h"
#include "engine/input/pointers.h"
#include "scenes/stage.h"

namespace velkor::scenes {
namespace {

/// Follows the finger that drags it; a tap turns it round.
class Handle final : public Component, public PressTarget, public DragTarget {
 public:
  void OnClick(const Pointer&) override { Object().SetLocalRotation({0, 0, Object().LocalRotation().z + 180}); }
  // Keeps the distance from where the finger went down to the object's centre. Without it the
  // object would jump to put its centre under the finger.
  void OnBeginDrag(const Pointer& pointer) override { grip_ = Object().Position() - pointer.start; }
  void OnDrag(const Pointer& pointer) override { Object().SetPosition(pointer.world + grip_); }

 private:
  Vector3 grip_;
};

GameObject& AddHandle(Stage& stage, const char* sprite, Vector3 place) {
  GameObject& object = stage.AddSprite(sprite, place);
  object.AddComponent<BoxCollider>().SetSize({200, 200, 0});
  object.AddComponent<Handle>();
  return object;
}

}  // namespace

Task<> CoEngineTouches(Stage& stage) {
  GameObject& fox = AddHandle(stage, "Symbols/Fox", {-500, 0});
  GameObject& owl = AddHandle(stage, "Symbols/Owl", {500, 0});
  // Same x and y as the owl, so both colliders lie under the second finger and the depth decides.
  GameObject& bell = AddHandle(stage, "Symbols/Bell", {500, 0, 10});  // behind the owl

  co_await stage.Step("A tap turns the fox round");
  co_await stage.CoTap(fox);
  EXPECT_NEAR(fox.LocalRotation().z, 180, 0.01f);

  co_await stage.Step("Two fingers drag the two at the same time");
  stage.Press({-500, 0}, 0);
  stage.Press({500, 0}, 1);
  // 16 frames in steps of 20; the last one has way = 300, which brings the fox to (-200, 300) and
  // the owl to (200, -300).
  for (float way = 0; way <= 300; way += 20) {
    stage.Move({-500 + way, way}, 0);
    stage.Move({500 - way, -way}, 1);
    co_await NextFrame();
  }
  stage.Lift(0);
  stage.Lift(1);
  co_await Seconds(0.1);
  EXPECT_LT(Distance(fox.Position(), {-200, 300}), 1);
  EXPECT_LT(Distance(owl.Position(), {200, -300}), 1);
  EXPECT_EQ(bell.Position(), Vector3(500, 0, 10)) << "the owl was in front of it";

  co_await stage.Step("The phone's back key");
  Input& input = stage.GetInput();
  input.PressKey(Key::Back);
  // Waits until a frame has seen the key before releasing it, and then until the release has been
  // seen, too.
  co_await Until([&input] { return input.WasPressed(Key::Back); });
  input.ReleaseKey(Key::Back);
  co_await Until([&input] { return !input.IsHeld(Key::Back); });
}

}  // namespace velkor::scenes
