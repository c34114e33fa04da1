/*
 * Checks visual effects by building small objects from JSON, running the clock on by chosen
 * amounts and comparing positions, colours, materials or meshes with values worked out beforehand.
 * Components act as time passes, so the length of each Run decides which moment of an effect a
 * check sees. MakeRing and Watch turn the sequencing components into text, one group of lit names
 * for each frame, so that a whole pattern can be compared as a string. Tests that change the
 * screen lend the drawing system a window and take it back before that window is destroyed.
 */
#include "base/files.h"
#include "engine/animation/animator.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/line_renderer.h"
#include "tests/ui/widget_fixture.h"
#include "ui/author_components/effects/motion_behaviours.h"
#include "ui/author_components/effects/particle_behaviours.h"
#include "ui/author_components/effects/randomizer.h"
#include "ui/author_components/effects/sequencing.h"
#include "ui/effects/effect_lifetimes.h"
#include "ui/effects/line_builders.h"
#include "ui/effects/motion/bezier_curve.h"
#include "ui/effects/motion/bounce_script.h"
#include "ui/effects/motion/schwing.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/buttons/scaling_button.h"

namespace velkor::ui {
namespace {

struct EffectsTest : WidgetFixture {
  /// A sequencing component over sprites named "0", "1" and so on.
  GameObject& MakeRing(std::string_view component, std::string_view settings, int count) {
    // Both lists are built without a trailing comma, so a count of 0 gives two empty arrays and
    // still valid JSON.
    std::string paths, children;
    for (int i = 0; i < count; ++i) {
      paths += fmt::format(R"({}"{}")", i ? "," : "", i);
      children += fmt::format(R"({}{{"Name": "{}", "Components": {{"Sprite": {{}}}}}})", i ? "," : "", i);
    }
    // A comma follows the settings in the format, so they must hold at least one entry.
    return Make(fmt::format(R"({{"Components": {{"{}": {{{}, "SequenceTheseObjects": [{}]}}}}, "Children": [{}]}})",
                            component, settings, paths, children));
  }
  /// The children that are active and white, after each of some frames.
  std::string Watch(const GameObject& ring, int frames) {
    std::string seen;
    for (int frame = 0; frame < frames; ++frame) {
      Run(frameTime);
      if (frame > 0) seen += ' ';
      for (const GameObject* child : ring.Children()) {
        // The colour must match exactly, so a sprite that is partly faded counts as dark. Names
        // come in the order of the children, so 7 followed by 0 reads "07".
        if (child->IsActive() && child->Require<SpriteRenderer>().GetColor() == Color()) seen += child->Name();
      }
    }
    return seen;
  }
};

TEST(EasingTest, CurvesJoinTheirEndsAndHaveTheirShapes) {
  for (EaseType ease : EnumValues<EaseType>()) {
    EXPECT_NEAR(Evaluate(ease, 0), 0, 1e-4) << EnumName(ease);
    EXPECT_NEAR(Evaluate(ease, 1), 1, 1e-4) << EnumName(ease);
  }
  // Progress beyond 1 isn't clamped: 1.5 * (2 - 1.5) = 0.75, already on the way down again.
  EXPECT_FLOAT_EQ(Evaluate(EaseType::QuadraticEaseOut, 1.5f), 0.75f);
  // Back dips below 0 and elastic rises above 1 between their ends, so callers can't rely on
  // results within 0 to 1.
  EXPECT_NEAR(Evaluate(EaseType::BackEaseIn, 0.53f), -0.379, 1e-3);
  EXPECT_NEAR(Evaluate(EaseType::ElasticEaseOut, 0.1f), 1.227, 1e-3);
  EXPECT_NEAR(Evaluate(EaseType::BounceEaseOut, 6.0f / 11), 0.7, 1e-4);
  // Halfway, the three points weigh 1/4, 1/2 and 1/4: x is 0.5 + 0.5 = 1 and y is 2 / 2 = 1.
  EXPECT_EQ(BezierCurve::At(std::array{Vector2(0, 0), Vector2(1, 2), Vector2(2, 0)}, 0.5f), Vector2(1, 1));
}

TEST_F(EffectsTest, ActivationPatterns) {
  // At a rate of 32 this makes one step a frame, and 1/32 is exact in binary, so no rounding
  // builds up to skip or repeat a step.
  frameTime = 1.0 / 32;
  // In "SingleReversePursuit" two lights three apart move down by one each frame and wrap round at
  // 8: 7 and 4, 6 and 3, and so on to 3 and 0, then 2 and 7. The ninth frame shows the first
  // picture again.
  for (const auto& [pattern, shown] : std::vector<std::pair<const char*, const char*>>{
           {"SingleReverseLinear", "7 6 5 4 3 2 1 0 7"},
           {"SingleReversePursuit", "47 36 25 14 03 27 16 05 47"},
           {"SingleCrissCross", "04 13 2 13 04 57 6 57 04"},
           {"DoubleLinear", "01 12 23 34 45 56 67 07 01"},
           {"DoubleReversePursuit", "3467 2356 1245 0134 0237 1267 0156 0457 3467"},
           {"DoubleCrissCross", "0134 123 12 0134 0457 567 56 0457 0134"},
           {"SnakeReverseLinear", "7 67 567 4567 34567 23456 12345 01234 01237"},
           {"SnakePursuit", "04 0145 1256 2367 0347 0145 1256 2367 0347"},
           {"SnakeCrissCross", "04 0134 123 123 01234 02457 2567 2567 02457"}}) {
    GameObject& ring =
        MakeRing("SequencingActivation", fmt::format(R"("Pattern": "{}", "SequenceRate": 32)", pattern), 8);
    EXPECT_EQ(Watch(ring, 9), shown) << pattern;
    ring.Require<SequencingActivation>().SetEnabled(false);
    // Switching the component off has to bring back the objects it had hidden.
    EXPECT_EQ(Watch(ring, 1), "01234567");
  }
}

TEST_F(EffectsTest, FadePatterns) {
  frameTime = 1.0 / 32;
  // The offset of 5 wraps round to 1 among four objects. "Linear" goes from 1 to 2 within the
  // first frame, which still shows both, and then on to 3, 0, 1 and 2. A fade out of 0.01 seconds
  // is shorter than a frame of 0.03125, so it leaves no further traces.
  for (const auto& [pattern, lit] : std::vector<std::pair<const char*, const char*>>{
           {"Linear", "12 3 0 1 2"}, {"PingPong", "12 3 2 1 0"}, {"ReversePursuit", "023 12 01 03 23"}}) {
    const GameObject& ring = MakeRing("SequencingFade",
                                      fmt::format(R"("Pattern": "{}", "SequenceRate": 32,
        "StartingObjectOffset": 5, "InactiveColor": "#000000FF", "FadeInTime": 0, "FadeOutTime": 0.01)",
                                                  pattern),
                                      4);
    EXPECT_EQ(Watch(ring, 5), lit) << pattern;
  }
}

TEST_F(EffectsTest, SequencesSurviveAnyRateAndCount) {
  const auto check = [this](const char* component, std::string_view pattern) {
    // Rates of 0 and below must stand still. At 1e30 the steps of a single frame exceed what a
    // 64-bit integer holds, so counting them one by one would never end; it is tried with no, one,
    // two and five objects.
    for (const auto& [rate, count] : {std::pair(0.0, 4), {-1, 4}, {1e30, 0}, {1e30, 1}, {1e30, 2}, {1e30, 5}}) {
      GameObject& ring =
          MakeRing(component, fmt::format(R"("Pattern": "{}", "SequenceRate": {})", pattern, rate), count);
      const std::string first = Watch(ring, 1), second = Watch(ring, 1);
      // Two frames are compared with each other, not with a fixed picture, because the start
      // differs between patterns.
      if (rate <= 0) EXPECT_EQ(first, second) << pattern;
      ring.Destroy();
    }
  };
  for (auto pattern : EnumValues<ActivationPattern>()) check("SequencingActivation", EnumName(pattern));
  for (auto pattern : EnumValues<FadePattern>()) check("SequencingFade", EnumName(pattern));
  // Also covers the rings without objects, whose pictures are empty and prove nothing by
  // themselves.
  for (const auto& line : log.Take()) EXPECT_LT(line.level, LogLevel::Error);
}

TEST_F(EffectsTest, ARandomizerAlternatesAndKeepsTheOriginalWhenSwitchedOffMidRun) {
  // The second target names no object and must be passed over. The range is relative to the
  // original x of 5, so the object moves between -95 and 105.
  GameObject& object = Make(R"({"Position": [5, 0], "Components": {"Randomizer": {"Targets": [{"Object": "."}, {}],
      "Position": {"Use": true, "Type": "PingPong", "Vec3Min": [-100, 0], "Vec3Max": [100, 0], "MaxDuration": 1}}}})");
  Run(1.02);
  EXPECT_NEAR(object.LocalPosition().x, -95, 4);
  Run(0.8);
  // From -95, 0.8 of a leg of 200 leads to 65. The tolerance of 10 is worth 0.05 seconds.
  EXPECT_NEAR(object.LocalPosition().x, 65, 10);
  auto& randomizer = object.Require<Randomizer>();
  randomizer.Settings(Randomizer::kPosition).use = false;
  Run(1);
  EXPECT_EQ(object.LocalPosition().x, 5);

  // Moved while the randomizer leaves the position alone, so 7 and not 5 has to be the original of
  // the next run.
  object.SetLocalPosition({7, 0});
  randomizer.Settings(Randomizer::kPosition).use = true;
  Run(0.5);
  randomizer.SetEnabled(false);
  EXPECT_EQ(object.LocalPosition().x, 7);
}

TEST_F(EffectsTest, ARandomizerDrawsWholeParametersFromTheirRange) {
  // Written before the object is made, because its Animator names this animation.
  WriteFile(folder / "Owl.animation", R"({"Parameters": {"Mood": 0}, "States": {"Idle": {}}})");
  auto& animator = Make<Animator>(R"({"Components": {"Animator": {"Animation": "Owl"}, "Randomizer": {
      "Targets": [{"Object": ".", "Parameters": [{"Name": "Mood", "Kind": "Int", "Value": 2, "MaxValue": 4}]}],
      "Animator": {"Use": true, "Randomness": "ParameterRange"}}}})");
  std::vector<float> moods;
  for (int i = 0; i < 100; ++i) {
    Run(frameTime);
    moods.push_back(animator.GetParameter("Mood"));
  }
  // Both ends of the range belong to it, and nothing between whole numbers may appear. With equal
  // chances, 100 draws practically never miss one of three values.
  EXPECT_THAT(moods, testing::AllOf(testing::Each(testing::AnyOf(2, 3, 4)), testing::IsSupersetOf({2, 3, 4})));
}

TEST_F(EffectsTest, AShineHasItsMaterialOnlyDuringASweep) {
  auto& sprite = Make<SpriteRenderer>(R"({"Components": {"Sprite": {}, "Schwing": {"EditMode": false}}})");
  Run(0.5);
  ASSERT_TRUE(sprite.SharedMaterial());
  // Half a second is the middle of a sweep, where the brightness is at about 1.
  EXPECT_NEAR(*sprite.SharedMaterial()->Get<float>("_Brightness"), 1, 0.05);
  Run(1);
  EXPECT_FALSE(sprite.SharedMaterial());
  Run(0.8);
  EXPECT_TRUE(sprite.SharedMaterial());
  // Switching the object off in mid-sweep must take the material away too, without waiting for the
  // end of the sweep.
  sprite.Object().SetActive(false);
  EXPECT_FALSE(sprite.SharedMaterial());
}

TEST_F(EffectsTest, AButtonDisabledDuringASweepStaysGreyAndThenLosesTheShine) {
  auto& button = Make<ScalingButton>(R"({"Components": {"Sprite": {}, "BoxCollider": {},
      "ScalingButton": {"DisabledMaterial": "Widgets/Disabled"}, "Schwing": {"EditMode": false}}})");
  // A reference, so that it follows the sprite from one material to the next without asking again.
  const auto& material = button.GetComponent<SpriteRenderer>()->SharedMaterial();
  Run(0.5);
  button.SetButtonEnabled(false);
  const Material* grey = material.Get();
  Run(2);  // the middle of the next sweep
  EXPECT_EQ(material.Get(), grey);
  // Lets that sweep run out while the button is still disabled, so that a shine left over from it
  // would show after the button is enabled.
  Run(0.8);
  button.SetButtonEnabled(true);
  Run(0.1);
  EXPECT_FALSE(material);
}

TEST_F(EffectsTest, ARandomizerTurnsAndScalesFromTheOriginal) {
  const GameObject& object = Make(R"({"Rotation": [0, 0, 10], "Scale": 2, "Components": {"Randomizer": {
      "Targets": [{"Object": "."}],
      "Rotation": {"Use": true, "Type": "PingPong", "Vec3Max": [0, 0, 340], "MaxDuration": 1},
      "Scale": {"Use": true, "Type": "Single", "Vec3Min": [1, 0], "MaxDuration": 1}}}})");
  // The second leg starts at the original 10 degrees, and 0.53 of 340 more gives about 190, which
  // is 170 from the other side and within the tolerance. The short way from 10 to 350 would pass
  // through 0 instead.
  Run(1.53);
  EXPECT_NEAR(std::abs(object.LocalRotation().z), 180, 15);  // the long way round
  // The single run of one second is over and its offset stays: 2 + 1 and 2 + 0.
  EXPECT_EQ(object.LocalScale().XY(), Vector2(3, 2));
}

TEST_F(EffectsTest, AnEmitterKeepsItsRateWhileEmissionIsOn) {
  auto& system = Make<ParticleSystem>(R"({"Components": {"Particles": {"EmissionRate": 0, "StartLifetime": 5},
      "ParticleSystemEmitter": {"Rate": 4}}})");
  Run(0.9);
  // Four a second fit into 0.9 seconds at 0, 0.25, 0.5 and 0.75. A lifetime of 5 keeps them alive
  // through both checks, so the second count changes only if something is emitted.
  EXPECT_EQ(system.Particles().size(), 4u);
  system.Settings().isEmitting = false;
  Run(1);
  EXPECT_EQ(system.Particles().size(), 4u);
}

TEST_F(EffectsTest, CountsOfPointsAndParticlesAreClamped) {
  // The largest count still fits into a 32-bit int, so it is the clamp that is tested and not an
  // overflow while reading.
  for (const auto& [count, points] : {std::pair(0, 2u), {-5, 2u}, {2'000'000'000, 1025u}}) {
    GameObject& object = Make(fmt::format(R"({{"Components": {{"Line": {{}}, "SpriteWheelWedge": {{"Points": {0}}},
        "Particles": {{"MaxParticles": {0}}}, "ParticlePathFlow": {{}}}},
        "Children": [{{"Name": "A"}}, {{"Name": "B"}}]}})",
                                          count));
    Run(2 * frameTime);
    EXPECT_EQ(object.Require<LineRenderer>().Points().size(), points);
    EXPECT_LE(object.Require<ParticleSystem>().Particles().size(), 10'000u);
    // Removed before the next count, so that the objects don't add up.
    object.Destroy();
  }
}

TEST_F(EffectsTest, APathFlowKeepsItsParticlesOnTheRoute) {
  auto& flow = Make<ParticlePathFlow>(R"({"Components": {"Particles": {"MaxParticles": 20},
      "ParticlePathFlow": {"MinStartLifeTime": 0.1, "MaxStartLifeTime": 0.5}},
      "Children": [{"Name": "A"}, {"Name": "B", "Position": [3, 4]}, {"Name": "C", "Position": [3, 10]}]})");
  // The way from A to B is 5 long (3, 4, 5), so 8 lies 3 beyond B on the upright part: (3, 4 + 3).
  EXPECT_EQ(flow.GetRoutePosition(8), Vector3(3, 7));
  Run(1);
  const auto& particles = flow.GetComponent<ParticleSystem>()->Particles();
  EXPECT_GT(particles.size(), 10u);
  // Up to B the route has x = 3/4 of y, and from y = 4 on x stays at 3, so the minimum describes
  // both parts.
  for (const Particle& p : particles) EXPECT_NEAR(p.position.x, std::min(p.position.y * 0.75f, 3.0f), 1e-3);
}

TEST_F(EffectsTest, AFlingKeepsItsDirectionAcrossZeroDegrees) {
  // Twenty starting angles, so that for some of them the turn passes zero close to the release.
  for (int start = 0; start < 60; start += 3) {
    GameObject& object = Make(fmt::format(R"({{"Position": [0, 400], "Rotation": [0, 0, {}], "Components": {{
        "BoxCollider": {{"Size": [200, 200, 0]}},
        "EffectsObjectTouchRotation": {{"EnableYAxis": false, "EnableZAxis": true}}}}}})",
                                          start));
    Drag({0, 400}, {40, 400}, 8 * frameTime);
    // Read before the finger is lifted, so that the difference below holds only what the fling
    // adds.
    const float released = object.LocalRotation().z;
    Lift();
    // The remainder brings the difference into -180 to 180: from 1 to 359 degrees it is -2 and not
    // 358. A fling that turned round at zero would come out positive.
    EXPECT_THAT(std::remainder(object.LocalRotation().z - released, 360),
                testing::AllOf(testing::Lt(0), testing::Gt(-10)))
        << start;
    object.Destroy();
  }
}

TEST_F(EffectsTest, APlaneWithTheWrongNumberOfHandlesIsRebuilt) {
  const GameObject& object = Make(R"({"Components": {"EffectsVertControl": {"VertexDensity": 1000000}},
      "Children": [{"Name": "Mesh", "Children": [{"Name": "Vert0"}]}]})");
  Run(frameTime);
  // 121 handles are 11 by 11, so the density has been limited. They enclose 10 by 10 squares of
  // two triangles, which gives 600 indices.
  EXPECT_EQ(object.Require("Mesh").Children().size(), 121u);
  const Mesh& mesh = object.Require<MeshRenderer>("Mesh").GetMesh();
  EXPECT_EQ(mesh.triangles.size(), 600u);
  EXPECT_EQ(mesh.vertices[0], Vector3(-0.5f, 0.5f));
}

TEST_F(EffectsTest, ARibbonMitresItsCorners) {
  auto& line = Make<MeshLineRenderer>(R"({"Components": {"MeshLineRenderer": {"LineWidth": 2}}})");
  line.DrawLine({{0, 0}, {10, 0}, {10, 10}, {10, 5}});
  // A single point makes no line, and the mesh of the call before has to stay.
  line.DrawLine({{0, 0}});
  EXPECT_THAT(
      line.GetComponent<MeshRenderer>()->GetMesh().vertices,
      testing::ElementsAreArray<Vector3>({{0, -1}, {0, 1}, {11, -1}, {9, 1}, {11, 10}, {9, 10}, {9, 5}, {11, 5}}));
}

TEST_F(EffectsTest, OverlappingBouncesRestoreTheLayer) {
  auto& bounce = Make<BounceScript>(R"({"Components": {"BounceScript": {}}})");
  // Noted before the first bounce, since the second one begins when the object may already be on
  // the effect layer and must not take that for the original.
  const RenderLayer layer = bounce.Object().Layer();
  for (double wait : {0.6, 2.0}) {
    bounce.Bounce(RenderLayer::DialogEffects, 2, {10, 0}, 1);
    EXPECT_EQ(bounce.Object().Layer(), RenderLayer::DialogEffects);
    Run(wait);
  }
  EXPECT_EQ(bounce.Object().Layer(), layer);
  EXPECT_EQ(bounce.Object().LocalPosition(), Vector3());
}

TEST_F(EffectsTest, EffectsEndWithTheirLifeTimeOrTheirController) {
  const Ref<GameObject> timed = Make(R"({"Components": {"AutoDestroyedUnpauseableEffect": {"Lifetime": 0.2}}})");
  // A lifetime of 0 means no end of its own, so only the controller ends this one.
  const Ref<GameObject> endless = Make(R"({"Components": {"EffectsControllerScriptBase": {"LifeTime": 0}}})");
  EffectsControllerBase controller;
  controller.AddObjToClearList(timed.Get());
  controller.AddObjToClearList(endless.Get());
  Run(0.3);
  EXPECT_FALSE(timed);
  EXPECT_TRUE(endless);
  // The timed effect is already gone but was never taken off the controller's list, so clearing
  // has to cope with destroyed entries.
  controller.ClearEffects();
  EXPECT_FALSE(endless);
}

TEST_F(EffectsTest, AutoScaleShrinksOnlyOnANarrowScreen) {
  for (const auto& [screen, isNarrow] : {std::pair(Screen{1024, 768}, false), {Screen{720, 1280}, true}}) {
    const std::unique_ptr<Graphics> window = MakeNullGraphics(screen);
    engine.scene.System<Drawing>().SetGraphics(window.get());
    Run(0.1);
    const GameObject& object = Make(R"({"Components": {"AutoScaleComponent": {"OffsetToPivot": [100, 0]}}})");
    Run(0.1);
    // Read while the window is still lent, as the visible width depends on the screen.
    const float width = Get<CameraManager>().MainCamera().VisibleSize().x;
    engine.scene.System<Drawing>().SetGraphics(nullptr);
    EXPECT_EQ(object.LocalScale().x < 0.95f, isNarrow) << width;
    // On a narrow screen the offset shrinks with the visible width, so half of 1920 would turn 100
    // into 50. A wide screen leaves the object where it was.
    EXPECT_NEAR(object.LocalPosition().x, isNarrow ? 100 * width / 1920 : 0, 0.01);
  }
}

TEST_F(EffectsTest, ATextKeepsItsShrunkScaleWhenTheScreenTurns) {
  const GameObject& label = Make(R"({"Components": {"Text": {"Font": "Sentences", "Size": 60, "Text": "A long name"},
      "ShrinkToFit": {"Width": 50}, "PortraitPlace": {"Position": [0, 80]}}})");
  Run(0.1);
  const Vector3 shrunk = label.LocalScale();
  // Without this the comparison at the end would also pass for a label that had never shrunk.
  ASSERT_LT(shrunk.x, 0.9f);
  const std::unique_ptr<Graphics> window = MakeNullGraphics({720, 1280});
  engine.scene.System<Drawing>().SetGraphics(window.get());
  Run(0.1);
  // No time runs after this, so the label is still laid out for the upright screen when it is
  // checked.
  engine.scene.System<Drawing>().SetGraphics(nullptr);
  EXPECT_EQ(label.LocalPosition(), Vector3(0, 80));
  EXPECT_EQ(label.LocalScale(), shrunk);
}

TEST_F(EffectsTest, AnInstantLookTurnsTheBackAxisToTheTarget) {
  // Each target is 5 away, the length of the turned axis, so the two points can coincide. The last
  // two lie straight ahead and straight behind, where a look along the axis leaves the turn about
  // it open.
  for (const Vector3 way : {Vector3(3, 4, 0), Vector3(0, 0, 5), Vector3(0, 0, -5)}) {
    GameObject& root = Make(R"({"Children": [{"Name": "Target"},
        {"Name": "Eye", "Components": {"SmoothLookAt": {"Target": "Target", "Smooth": false}}}]})");
    root.Require("Target").SetLocalPosition(way);
    Run(frameTime);
    EXPECT_LT(Distance(root.Require("Eye").Turn() * Vector3(0, 0, -5), way), 1e-3);
  }
}

TEST_F(EffectsTest, AFollowerGlidesToItsTargetsOneAfterTheOther) {
  GameObject& root = Make(R"({"Name": "Root", "Children": [
      {"Name": "First", "Position": [50, -50]}, {"Name": "Second", "Position": [90, 70]},
      {"Name": "Camera", "Components": {"SmoothFollowProjectile": {"Target": "First"}}}]})");
  const GameObject& camera = root.Require("Camera");
  Run(1);
  // The second target shows an offset of 1 in x and y. Here -50 + 1 would be far lower than the
  // expected 3, so the height has a lower limit.
  EXPECT_LT(Distance(camera.LocalPosition(), Vector3(51, 3, -10)), 0.01f);
  EXPECT_TRUE(root.Require("Camera").Send("RegisterObjectToFollow", Json(root.Require("Second").Path())));
  Run(1);
  EXPECT_LT(Distance(camera.LocalPosition(), Vector3(91, 71, -10)), 0.01f);
}

}  // namespace
}  // namespace velkor::ui
