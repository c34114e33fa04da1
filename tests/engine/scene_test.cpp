#include "engine/scene.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

TEST(Scene, Works) {
  FrameLoop frames;
  Scene scene(frames);
  GameObject& root = scene.Create("Root");
  EXPECT_EQ(scene.Create("Title", &root).Path(), "Root/Title");
}

}  // namespace
}  // namespace velkor
