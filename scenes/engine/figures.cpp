/*
 * Takes one lantern through its animator's states and checks what becomes of its glow, bones and
 * sparks. States are awaited by name, and the fixed waits only give the effects time to show; each
 * step relies on the state that the one before has left.
 */
#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/skeleton.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoEngineFigures(Stage& stage) {
  GameObject& lantern = stage.Add("Samples/Lantern");
  lantern.SetLocalPosition({0, 300});
  auto& animator = *lantern.GetComponent<Animator>();
  auto& glow = *lantern.Find("Cord/Glow")->GetComponent<SpriteRenderer>();

  co_await stage.Step("The lantern sways, and is lit");
  co_await Seconds(0.5);
  EXPECT_EQ(glow.GetColor().a, 0);
  animator.SetBool("IsLit", true);
  co_await Until([&] { return animator.IsInState("Lit"); });
  co_await Seconds(0.6);
  EXPECT_GT(glow.GetColor().a, 0.7f);

  co_await stage.Step("It gets another skin, and a star that hangs on to it");
  auto& skeleton = *lantern.GetComponent<Skeleton>();
  skeleton.SetSkin("Lake");
  GameObject& star = stage.AddSprite("Fair/Star", {0, 0, -1});
  star.AddComponent<BoneFollower>().Follow(skeleton, "Tassel");
  co_await Seconds(0.5);
  // The star was placed elsewhere, so only following brings it within 1 of the bone.
  EXPECT_LT(Distance(star.Position(), skeleton.FindBone("Tassel")->Position()), 1);

  co_await stage.Step("It celebrates with sparks");
  animator.SetTrigger("Celebrate");
  co_await Seconds(0.5);
  auto& sparks = *lantern.Find("Sparks")->GetComponent<ParticleSystem>();
  EXPECT_GT(sparks.Particles().size(), 30);

  co_await stage.Step("It calms down again");
  co_await Until([&] { return animator.IsInState("Lit"); });
  // All sparks have to be gone one frame after the state is back.
  co_await NextFrame();
  EXPECT_EQ(sparks.Particles().size(), 0);
}

}  // namespace velkor::scenes
