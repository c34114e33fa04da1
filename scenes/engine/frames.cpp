/*
 * Records the order of a frame's steps, then races two sprites, one on game time and one on real
 * time, at different time scales. Both parts work on the stage's own frame loop, so the listeners
 * are dropped after the first and the scale is set back to 1 at the end.
 */
#include "engine/animation/tween.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoEngineFrames(Stage& stage) {
  std::string order;
  Text& page = stage.AddText("", {0, 250}, 44);
  co_await stage.Step("One frame after the other");
  {
    // The listeners are added in the reverse of the expected order, so the order of adding can't
    // pass for the frame's own.
    Subscriptions steps;
    for (auto [step, name] :
         std::initializer_list<std::pair<FrameStep, const char*>>{{FrameStep::Free, "freeing\n"},
                                                                  {FrameStep::Draw, "drawing, "},
                                                                  {FrameStep::LateUpdate, "late updates, "},
                                                                  {FrameStep::Animation, "animations, "},
                                                                  {FrameStep::Update, "updates, "},
                                                                  {FrameStep::Network, "network, "},
                                                                  {FrameStep::Input, "input, "}}) {
      steps += stage.Frames().At(step).AddListener([&order, name] { order += name; });
    }
    // This task runs after the updates of the current frame, so the first line starts with the
    // animations. The second stops before the freeing.
    co_await EndOfFrame();
    order += "tasks at the end of the frame, ";
    co_await NextFrame();
    order += "tasks, ";
    co_await EndOfFrame();
  }
  page.SetWrapWidth(1500);
  page.SetText(order);
  EXPECT_EQ(order,
            "animations, late updates, drawing, tasks at the end of the frame, freeing\n"
            "input, network, updates, tasks, animations, late updates, drawing, ");

  GameObject& game = stage.AddSprite("Fair/LanternGold", {-600, -50});
  GameObject& real = stage.AddSprite("Fair/LanternLake", {-600, -250});
  Tween slow;
  auto race = [&](float timeScale) {
    game.SetLocalPosition({-600, -50});
    real.SetLocalPosition({-600, -250});
    stage.Frames().Clock().SetTimeScale(timeScale);
    slow.Stop();
    // Kept outside the lambda, as nobody awaits this tween: only the unscaled one is returned.
    slow = Tween(game, 1, Ease::Linear).MoveBy({1200, 0}).Start();
    return Tween(real, 1, Ease::Linear).MoveBy({1200, 0}).Unscaled().Start();
  };
  co_await stage.Step("Game time runs at half the speed of real time");
  co_await race(0.5f);
  // Half of 1200 from -600 is 0, and 25 leaves room for the length of a frame.
  EXPECT_NEAR(game.LocalPosition().x, 0, 25);

  co_await stage.Step("Game time is paused");
  stage.Frames().Clock().SetTimeScale(0);  // from the next frame on
  // Without this frame the sprite could still move a little, and it must stay at exactly -600.
  co_await NextFrame();
  co_await race(0);
  EXPECT_EQ(game.LocalPosition().x, -600);
  EXPECT_EQ(real.LocalPosition().x, 600);
  stage.Frames().Clock().SetTimeScale(1);
}

}  // namespace velkor::scenes
