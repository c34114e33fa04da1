/*
 * Runs particle systems made from small templates and looks at the particles after frames of a
 * tenth of a second. Each test hands its settings as JSON to the fixture, which writes a template
 * file, loads it and puts an instance into the scene. Frames or direct calls then make particles,
 * and the tests read or change these in place.
 */
#include "base/files.h"
#include "engine/animation/particle_system.h"
#include "engine/draw/draw_list.h"
#include "engine/templates/templates.h"
#include "tests/engine/animation_fixture.h"
#include "tests/support/temporary_folder.h"

namespace velkor {
namespace {

constexpr float kNearSpark = 1e-3f;

class ParticleTest : public AnimationTest {
 protected:
  // The fields go into the template as they are, so they must be a whole JSON object. The check
  // fails the test when the template has a mistake in it.
  ParticleSystem& Make(std::string_view fields) {
    WriteFile(folder / "Sparks.template", fmt::format(R"({{ "Components": {{ "Particles": {} }} }})", fields));
    resources.AddFolder(folder.Path());
    Templates templates(frames, components, resources);
    EXPECT_TRUE(templates.Check().empty());
    return *scene.Instantiate(*resources.Load<Template>("Sparks")).GetComponent<ParticleSystem>();
  }
  void Run(int framesOfATenth) {
    for (int i = 0; i < framesOfATenth; ++i) frames.Run(0.1);
  }
  TemporaryFolder folder;
};

TEST_F(ParticleTest, MakesThemAtARateAndInBursts) {
  ParticleSystem& sparks = Make(R"({ "EmissionRate": 20, "StartLifetime": 0.45, "Duration": 1, "StartDelay": 0.2,
                                     "Bursts": [ { "Time": 0, "Count": 100 } ] })");
  Run(1);
  EXPECT_EQ(sparks.Particles().size(), 0);
  Run(2);
  // At 0.3 seconds the delay of 0.2 has been over for one frame: 100 from the burst and 20 * 0.1 =
  // 2 from the rate.
  EXPECT_EQ(sparks.Particles().size(), 102);
  Run(5);
  EXPECT_EQ(sparks.Particles().size(), 10) << "each one lives for five frames";
  Run(5);
  // The first round ends at 0.2 + 1 = 1.2 seconds, so at 1.3 the burst has come again beside the
  // 10 of the steady rate.
  EXPECT_EQ(sparks.Particles().size(), 110) << "the second round";
  sparks.Settings().isEmitting = false;
  Run(5);
  EXPECT_EQ(sparks.Particles().size(), 0);
}

TEST_F(ParticleTest, DrawsStartValuesFromRanges) {
  ParticleSystem& sparks =
      Make(R"({ "EmissionRate": 0, "Area": [10, 0], "StartSpeed": [20, 10], "StartAngle": 90, "StartSize": [1, 2],
                "StartVelocity": [[-5, 0], [5, 0]], "StartColor": ["#000000FF", "#FFFFFFFF"], "MaxParticles": 500 })");
  sparks.Emit(1000);
  ASSERT_EQ(sparks.Particles().size(), 500);
  // Each begins at the other end of the range, so that the first particle already replaces them.
  float smallest = 2, largest = 1;
  for (const Particle& spark : sparks.Particles()) {
    EXPECT_LE(std::abs(spark.position.x), 5);
    // The speed points straight up at 90 degrees, but its cosine is not quite zero in floats,
    // hence the tolerance.
    EXPECT_LE(std::abs(spark.velocity.x), 5 + kNearSpark);
    EXPECT_GE(spark.velocity.y, 10);
    EXPECT_LE(spark.velocity.y, 20);
    EXPECT_EQ(spark.color.r, spark.color.b) << "between the two colours";
    smallest = std::min(smallest, spark.size);
    largest = std::max(largest, spark.size);
  }
  EXPECT_LT(smallest, 1.2f);
  EXPECT_GT(largest, 1.8f);
}

TEST_F(ParticleTest, OthersMaySteerThem) {
  ParticleSystem& sparks = Make(R"({ "Loop": false, "Duration": 0.1, "EmissionRate": 0, "Acceleration": [0, -10] })");
  sparks.Object().SetLocalPosition({100, 0});
  sparks.Emit(2);
  sparks.Particles()[0].velocity = {10, 0};
  sparks.Particles()[1].remainingLifetime = 0;
  frames.Run(0);
  Run(1);
  ASSERT_EQ(sparks.Particles().size(), 1);
  EXPECT_NEAR(sparks.Particles()[0].position.x, 1, kNearSpark);
  // The velocity changes before the position does: -10 * 0.1 = -1, and -1 * 0.1 = -0.1. The
  // object's own 100 is not in these positions until the particles live in the world.
  EXPECT_NEAR(sparks.Particles()[0].position.y, -0.1f, kNearSpark);
  EXPECT_TRUE(sparks.IsPlaying());
  sparks.Clear();
  EXPECT_FALSE(sparks.IsPlaying());
  sparks.Settings().isInWorld = true;
  sparks.Emit(1);
  EXPECT_EQ(sparks.Particles()[0].position.x, 100);
}

TEST_F(ParticleTest, DrawsAQuadForEach) {
  ParticleSystem& sparks = Make(R"({ "EmissionRate": 0, "StartSize": 10, "StartLifetime": 1,
                                     "SizeOverLife": [[0, 1], [1, 3]], "ColorOverLife": [[0, "#FF0000FF"]] })");
  sparks.Object().SetLocalScale({2, 2, 2});
  sparks.Emit(3);
  sparks.Particles()[0].remainingLifetime = 0.5f;
  DrawList list;
  list.BeginView({}, {});
  Paint paint;
  sparks.Draw(list, paint);
  ASSERT_EQ(list.Vertices().Size(), 12);
  // Half of its life is over, so its size is doubled to 20, and the object's scale makes it 40:
  // the corner lies 20 from the middle. Vertex 6 belongs to the second particle, still 10 * 2 = 20
  // wide.
  EXPECT_NEAR(list.Vertices()[0].position.x, -20, kNearSpark);
  EXPECT_NEAR(list.Vertices()[6].position.y, 10, kNearSpark);
  EXPECT_EQ(list.Vertices()[0].color, 0xFF0000FF);
}

}  // namespace
}  // namespace velkor
