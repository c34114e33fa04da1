/*
 * Drives a Timeline by hand and by frames over a clip in which Head goes from x 0 to 100 in ten
 * seconds, so x reads as ten times the time.
 */
#include "engine/animation/timeline.h"

#include "base/files.h"
#include "tests/engine/animation_fixture.h"
#include "tests/support/temporary_folder.h"

namespace velkor {
namespace {

TEST_F(AnimationTest, TimelinesPlayPauseAndShowAnyMoment) {
  TemporaryFolder folder;
  WriteFile(folder / "Road.animation", R"({ "States": { "Scroll": { "Tracks": {
    "Head": { "Position": [[0, [0, 0]], [10, [100, 0]]] } } } } })");
  resources.AddFolder(folder.Path());
  AddAnimationResources(resources, components);
  EXPECT_FALSE(resources.Load<AnimationClip>("Road/Nothing"));

  auto& timeline = figure.AddComponent<Timeline>();
  timeline.SetClip(resources.Load<AnimationClip>("Road/Scroll"));
  EXPECT_EQ(timeline.Duration(), 10);
  auto x = [&] { return std::lround(head.LocalPosition().x); };
  // Setting the time moves nothing until Evaluate or a frame shows it.
  timeline.SetTime(2.5);
  EXPECT_EQ(x(), 0);
  timeline.Evaluate();
  EXPECT_EQ(x(), 25);
  frames.Run(0.2);
  EXPECT_EQ(x(), 25) << "it isn't playing";
  timeline.Play();
  frames.Run(0.2);
  EXPECT_EQ(x(), 27);
  timeline.Pause();
  frames.Run(0.2);
  timeline.Resume();
  // The paused frame doesn't count: 2.7 and 0.1 make 2.8.
  frames.Run(0.1);
  EXPECT_EQ(x(), 28);
  timeline.SetTime(9.9);
  // 10.1 is past the end, so it stops at 10; Play then begins at 0.
  frames.Run(0.2);
  EXPECT_EQ(x(), 100);
  EXPECT_FALSE(timeline.IsPlaying());
  timeline.Play();
  frames.Run(0.1);
  EXPECT_EQ(x(), 1);
  figure.SetActive(false);
  figure.SetActive(true);
  frames.Run(0.1);
  EXPECT_EQ(x(), 1) << "shown again, it begins anew";
  timeline.Stop();
  EXPECT_EQ(timeline.Time(), 0);
}

}  // namespace
}  // namespace velkor
