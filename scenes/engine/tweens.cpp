/*
 * Runs tweens in the ways a scene may use them: started and watched, awaited as a chain, along a
 * curve, and cut short by the end of their target. One lantern is used throughout, and its
 * destruction is the last check.
 */
#include "engine/animation/spline.h"
#include "engine/animation/tween.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoEngineTweens(Stage& stage) {
  GameObject& lantern = stage.AddSprite("Fair/LanternGold", {-600, 0});
  co_await stage.Step("The lantern goes to the right, a little too far and back");
  float furthest = 0;
  // Started, not awaited, so that the loop below can look at each frame while it runs.
  Tween move = Tween(lantern, 0.6, Ease::BackOut).MoveTo({600, 0}).Start();
  while (move.IsRunning()) {
    furthest = std::max(furthest, lantern.LocalPosition().x);
    co_await NextFrame();
  }
  // The target is 600; more than 610 proves that the easing overshoots.
  EXPECT_GT(furthest, 610);
  EXPECT_EQ(lantern.LocalPosition(), Vector3(600, 0));

  co_await stage.Step("It grows, turns and becomes red, one after the other");
  auto& sprite = *lantern.GetComponent<SpriteRenderer>();
  // Each Then gives the duration of the part that follows: 0.3 + 0.5 + 0.3 = 1.1 seconds in all.
  co_await Tween(lantern, 0.3, Ease::BackOut)
      .ScaleTo(2)
      .Then(0.5)
      .RotateBy({0, 0, 360})
      .Then(0.3)
      .ColorTo(sprite, Color::FromRgb(0xff6040));
  EXPECT_EQ(lantern.LocalScale(), Vector3(2, 2, 2));
  EXPECT_EQ(sprite.GetColor(), Color::FromRgb(0xff6040));

  co_await stage.Step("It flies back in an arc");
  const Spline arc({{600, 0}, {0, 700}, {-600, 0}});
  co_await Tween(lantern, 0.8, Ease::SineInOut).MoveAlong(arc);
  EXPECT_LT(Distance(lantern.LocalPosition(), {-600, 0}), 1);

  co_await stage.Step("A tween ends with its target");
  Tween lost = Tween(lantern, 5).MoveBy({0, -300}).Start();
  co_await Seconds(0.3);
  lantern.Destroy();
  // Gives the tween a frame in which to notice that its target is gone.
  co_await NextFrame();
  EXPECT_EQ(lost.Outcome(), TaskOutcome::Stopped);
}

}  // namespace velkor::scenes
