/*
 * Shows a gallery of visual effects, first left to themselves and then driven by drags, tweens and
 * direct calls. ExpectRunning checks the state shortly after the start, and CoDrag supplies the
 * pointer movements. Many checks compare against a value that holds only at a certain time, so the
 * waits and the checks after them belong together.
 */
#include "engine/animation/particle_system.h"
#include "engine/draw/line_renderer.h"
#include "framework/context.h"
#include "scenes/stage.h"
#include "ui/effects/line_builders.h"
#include "ui/effects/motion/bezier_curve.h"
#include "ui/effects/motion/bounce_script.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::scenes {

namespace {

using namespace ui;

// Expects to be called about 0.8 seconds after the gallery was added, while the effects are in
// mid-motion. Called much earlier or later, the checks on angles and counts need not hold.
void ExpectRunning(const GameObject& gallery) {
  EXPECT_TRUE(gallery.Require<SpriteRenderer>("Shine/Schwing").SharedMaterial());
  EXPECT_EQ(std::ranges::count_if(gallery.Require("Activation").Children(), &GameObject::IsActive), 4);
  // Compares two neighbours with each other instead of with fixed colours, so it tests the
  // gradient and not its exact shade.
  EXPECT_GT(gallery.Require<SpriteRenderer>("Fade/4").GetColor().r,
            gallery.Require<SpriteRenderer>("Fade/0").GetColor().r);
  EXPECT_NE(gallery.Require("Randomizer/Gem").LocalPosition(), Vector3());
  EXPECT_GT(gallery.Require<ParticleSystem>("Path").LocalBounds().Size().x, 50);
  EXPECT_NE(gallery.Require<ParticleSystem>("Drops").Particles().at(0).rotation.z, 0);
  EXPECT_GT(gallery.Require("Drops/Splashes").Children().size(), 1u);
  EXPECT_LT(gallery.Require("Shadow/Shadow").LocalScale().x, 3.2f);
  // A turn from zero at 90 degrees a second reaches 72 after 0.8 seconds. The tolerance of 6
  // allows for a timing difference of about 0.07 seconds.
  EXPECT_NEAR(gallery.Require("Rotate").LocalRotation().z, 72, 6);
  EXPECT_NE(gallery.Require("Tumble").LocalRotation().z, 0);
  EXPECT_NEAR(gallery.Require("LookAt/Coin").LocalRotation().y, 45, 1);
  EXPECT_EQ(gallery.Require<MeshRenderer>("Ribbon").GetMesh().vertices.size(), 8u);
}

// Moves the pointer sideways by the distance in 20 equal steps, one a frame. With a distance of
// 60, step 5 is at 15 and step 20 at 60.
Task<> CoDrag(Stage& stage, const GameObject& object, float distance) {
  // The start is read once, because the object may move under the pointer during the drag.
  const Vector2 from = object.Position().XY();
  stage.Press(from);
  for (int step = 1; step <= 20; ++step) {
    co_await NextFrame();
    stage.Move(from + Vector2(distance * static_cast<float>(step) / 20, 0));
  }
  // The pointer rests before it is lifted, so the release does not come in the middle of a
  // movement.
  co_await Seconds(0.1);
  stage.Lift();
  co_await Seconds(0.1);
}

}  // namespace

Task<> CoUiEffects(Stage& stage) {
  auto& viewport = stage.StartRootContext().Get<ViewportManager>();
  stage.Add("Fair/Background", viewport.GetDepthAnchor("BackgroundAnchor"));

  co_await stage.Step("The effects start");
  GameObject& gallery = stage.Add("Samples/Effects", viewport.GetDepthAnchor("ViewAnchor"));
  for (const GameObject* effect : gallery.Children()) {
    stage.AddText(effect->Name(), effect->Position() + Vector3(0, -135), 32);
  }
  co_await Seconds(0.8);
  ExpectRunning(gallery);

  co_await stage.Step("A drag spins the gem, and moves the coin as far as its limit");
  co_await CoDrag(stage, gallery.Require("Spin"), 60);
  // A turn of 60 degrees in the negative direction reads as 300.
  EXPECT_NEAR(gallery.Require("Spin").LocalRotation().z, 300, 2);
  co_await CoDrag(stage, gallery.Require("Drag/Coin"), 150);
  // The pointer goes 150 to the right, but the coin has to stop at 80.
  EXPECT_NEAR(gallery.Require("Drag/Coin").LocalPosition().x, 80, 1);

  co_await stage.Step("A handle bends the tag, and the arcs grow");
  auto& fill = gallery.Require<FillLineRenderer>("Fill");
  auto& wedge = gallery.Require<SpriteWheelWedge>("Wedge");
  // One tween moves the vertex and feeds both callbacks, so the tag, the fill and the wedge reach
  // their final values together.
  co_await Tween(gallery.Require("Warp/Mesh/Vert1"), 0.5)
      .MoveTo({0, 80})
      .Value(0.25f, 1.0f, [&](float amount) { fill.SetFillAmount(amount); })
      .Value(30.0f, 180.0f, [&](float angle) { wedge.SetAngle(angle); });
  // One more frame passes before the geometry is read, so that it can be rebuilt from the final
  // values.
  co_await NextFrame();
  EXPECT_EQ(gallery.Require<MeshRenderer>("Warp/Mesh").GetMesh().vertices[1], Vector3(0, 80));
  EXPECT_NEAR(gallery.Require<LineRenderer>("Fill").Points().front().y, -70, 0.01);
  EXPECT_NEAR(gallery.Require<LineRenderer>("Wedge").Points().back().x, 80, 0.01);

  co_await stage.Step("One coin flies along a curve, the other bounces");
  GameObject& coin = gallery.Require("Bezier/Coin");
  const Vector3 start = coin.Position(), end = start + Vector3(160, 0), up(0, 150);
  // Both control points lie 150 above their ends. A cubic curve through such points peaks at three
  // quarters of that, 112.5, halfway along.
  co_await BezierCurve::CoBezierAnimation(coin, 0.6, end, start + up, end + up);
  EXPECT_LT(Distance(coin.Position(), end), 0.01f);
  gallery.Require<BounceScript>("Bounce").Bounce(gallery.Layer(), 1.5f, {}, 0);
  co_await Seconds(0.2);
  // Read after 0.2 seconds, while the object is still enlarged by the bounce.
  EXPECT_GT(gallery.Require("Bounce").LocalScale().x, 1.3f);
}

}  // namespace velkor::scenes
