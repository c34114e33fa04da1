/*
 * Puts a gallery of animated samples on the stage and checks them twice: once while they run by
 * themselves, and once after a script, a longer text and three tweens have set parts of them
 * moving. Each block of checks follows a wait that gives the animations time to get that far.
 */
#include "engine/animation/tween.h"
#include "framework/context.h"
#include "scenes/stage.h"
#include "ui/author_components/behaviours/render_behaviours.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::scenes {

using namespace ui;

Task<> CoUiBehaviours(Stage& stage) {
  auto& viewport = stage.StartRootContext().Get<ViewportManager>();
  stage.Add("Fair/Background", viewport.GetDepthAnchor("BackgroundAnchor"));

  co_await stage.Step("The behaviours start");
  GameObject& gallery = stage.Add("Samples/Behaviours", viewport.GetDepthAnchor("ViewAnchor"));
  for (const GameObject* behaviour : gallery.Children()) {
    // The caption hangs 115 below the sample's position at this moment and is not moved along with
    // it later.
    stage.AddText(behaviour->Name(), behaviour->Position() + Vector3(0, -115), 24);
  }
  co_await Seconds(0.5);
  EXPECT_LT(gallery.Require<SpriteRenderer>("SpriteGlow").GetColor().a, 1);
  EXPECT_GT(gallery.Require("PulseScale").LocalScale().x, 1.2f);
  EXPECT_TRUE(gallery.Find("PK_EffectAdd/Checkbox"));
  EXPECT_TRUE(gallery.Find("GridHighlightModule/GridHighlight"));

  co_await stage.Step("The hint bounces up, the gems follow the coins, and the plates grow with their text");
  gallery.Require<HintTextScript>("HintTextScript").StartAnimation(false);
  gallery.Require<Text>("SpriteAutoSize/Label").SetText("1,000,000");
  Tween(gallery.Require("FollowTransform/Coin"), 0.5).MoveBy({60, 0}).Start();
  Tween(gallery.Require("RendererBoundsAnchor/Coin"), 0.5).MoveBy({-60, 0}).Start();
  Tween(gallery.Require("ScrollRectParallaxLayer/Content"), 0.5).MoveBy({100, 0}).Start();
  // The tweens take 0.5 seconds, so 0.6 are left for whatever follows them to come to rest. The
  // gem is then compared exactly.
  co_await Seconds(1.1);
  EXPECT_EQ(gallery.Require("FollowTransform/Gem").LocalPosition(), Vector3(80, 30));
  EXPECT_GT(gallery.Require<SpriteRenderer>("AutoResizeSprite").Size().x, 200);
  EXPECT_LT(gallery.Require("RendererBoundsAnchor/Gem").LocalPosition().x, 60);
  // The layer is a child of Content, so its x is measured against a parent that has itself moved
  // by 100. A layer shifted back by 70 would be seen to move only 30.
  EXPECT_NEAR(gallery.Require("ScrollRectParallaxLayer/Content/Layer").LocalPosition().x, -70, 0.1);
}

}  // namespace velkor::scenes
