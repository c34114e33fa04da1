// Values that no author means, which must neither hang nor crash the engine.

#include "base/files.h"
#include "base/log/log_capture.h"
#include "engine/animation/animator_controller.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/resources.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "engine/text/line_breaks.h"
#include "tests/support/temporary_folder.h"

namespace velkor {
namespace {

struct BadContentTest : testing::Test {
  BadContentTest() {
    resources.AddFolder(folder.Path());
    AddAnimationComponents(components);
    AddAnimationResources(resources, components);
  }

  // Writes a template with the given components, places it in the scene and plays it briefly. The
  // name counts the roots, Thing0 and then Thing1, so that each call loads a file of its own and
  // not a template loaded before.
  GameObject& Play(std::string_view componentsJson) {
    const std::string name = fmt::format("Thing{}", scene.Roots().size());
    // The doubled braces are single ones in the file, as fmt reads a single brace as a
    // placeholder.
    WriteFile(folder / (name + ".template"), fmt::format(R"({{"Name": "Thing", "Components": {}}})", componentsJson));
    GameObject& object = scene.Instantiate(*resources.Load<Template>(name));
    frames.RunFor(0.05);
    return object;
  }

  LogCapture log;
  TemporaryFolder folder;
  FrameLoop frames;
  Components components;
  Resources resources;
  Templates templates{frames, components, resources};
  Scene scene{frames};
};

TEST_F(BadContentTest, ATinyLoopSendsABoundedNumberOfEventsAndANegativeLengthIsRefused) {
  WriteFile(folder / "Tiny.animation",
            R"({"States": {"A": {"Length": 1e-30, "Loop": true, "Events": [{"Time": 0, "Message": "Ping"}]}}})");
  Play(R"({"Animator": {"Animation": "Tiny"}})");
  // In 0.05 seconds this clip would go round about 5e28 times, so sending every event would never
  // end. The object has no component that hears Ping, and the test counts the lines logged.
  EXPECT_THAT(log.Take().size(), testing::AllOf(testing::Gt(0), testing::Lt(1000)));
  EXPECT_THROW(ReadAnimation(Json::Parse(R"({"States": {"A": {"Length": -1}}})"), components, resources), JsonError);
}

TEST_F(BadContentTest, ParticleCountsStayWithinTheMaximum) {
  // Each setting asks for far more than 50: the last one fits about 5e7 rounds of one particle
  // into 0.05 seconds. A count of 1e30 fits no integer type, so it has to be limited before it is
  // converted.
  for (const char* settings : {R"("EmissionRate": 1e30)", R"("Bursts": [{"Count": 1e30}])",
                               R"("Duration": 1e-9, "Loop": true, "Bursts": [{"Count": 1}])"}) {
    GameObject& object = Play(fmt::format(R"({{"Particles": {{"MaxParticles": 50, {}}}}})", settings));
    EXPECT_EQ(object.Require<ParticleSystem>().Particles().size(), 50) << settings;
  }
}

TEST(LineBreaks, KeepPunctuationMarksAndNumbersWithTheirNeighbours) {
  // Each pair is two whole code points, and no line may end between them: before closing
  // punctuation or a combining mark, within a number, or after a currency sign.
  for (std::u32string_view pair : {U"あ〜", U"あ｡", U"あ､", U"あ｣", U"あ‼", U"か\u3099", U"１０", U"￥１"}) {
    EXPECT_FALSE(MayBreakLine(pair[0], pair[1])) << std::hex << static_cast<uint32_t>(pair[1]);
  }
  // The counterpart: a number may begin a new line after a letter, so digits are not simply tied
  // to whatever precedes them.
  EXPECT_TRUE(MayBreakLine(U'あ', U'１'));
}

}  // namespace
}  // namespace velkor
