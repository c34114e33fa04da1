/*
 * Checks how parents and children share their places, how a tree is copied and how it is
 * destroyed. One wheel and its lantern go through all steps, so each step starts from the places
 * the one before has left.
 */
#include "engine/animation/tween.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoEngineObjects(Stage& stage) {
  GameObject& wheel = stage.AddSprite("Fair/Wheel", {-450, 0});
  GameObject& lantern = stage.AddSprite("Fair/LanternGold", {0, 134, -1}, &wheel);

  co_await stage.Step("The lantern hangs on the wheel and turns with it");
  co_await Tween(wheel, 1).RotateBy({0, 0, -90});
  // The lantern hung at (0, 134) from the wheel's centre; a turn by -90 degrees takes that to
  // (134, 0), so x is -450 + 134 = -316.
  EXPECT_LT(Distance(lantern.Position(), {-450 + 134, 0, -1}), 0.1f);

  co_await stage.Step("It leaves the wheel and stays where it is");
  const Vector3 place = lantern.Position();
  // Changing the parent keeps the place in the world, not the one relative to the parent.
  lantern.SetParent(nullptr);
  co_await Tween(wheel, 1).RotateBy({0, 0, -90});
  EXPECT_LT(Distance(lantern.Position(), place), 0.01f);

  co_await stage.Step("A copy of the wheel has a lantern of its own");
  lantern.SetParent(&wheel);
  GameObject& copy = stage.GetScene().Instantiate(wheel);
  copy.SetName("Copy");
  copy.SetPosition({450, 0});
  co_await Tween(copy, 1).RotateBy({0, 0, 180});
  EXPECT_EQ(stage.GetScene().Find("Copy/LanternGold"), copy.Children()[0]);
  EXPECT_LT(Distance(lantern.Position(), place), 0.01f);

  co_await stage.Step("The first wheel goes, and what hangs on it");
  // The Ref can still be asked after the lantern is gone; the plain reference must not be used
  // then.
  const Ref<GameObject> kept = lantern;
  wheel.Destroy();
  EXPECT_TRUE(kept.IsGone());
  EXPECT_EQ(stage.GetScene().FindDeep("LanternGold"), copy.Children()[0]);
  co_await NextFrame();
}

}  // namespace velkor::scenes
