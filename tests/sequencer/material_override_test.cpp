/*
 * Checks that material overrides set on a parent reach a sprite added below it later, combine with
 * the parent's opacity and vanish once the controller is disabled.
 */
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "sequencer/actions/material_override_controller.h"

namespace velkor::sequencer {
namespace {

TEST(MaterialOverrideTest, ReachesLaterChildrenAndEndsWhenDisabled) {
  FrameLoop frames;
  Scene scene(frames);
  GameObject& card = scene.Create("Card");
  auto& overrides = card.AddComponent<MaterialOverrideController>();
  ReadInto(Json::Parse(R"({"Properties": [{"Name": "_Color", "ColorValue": "#FF0000FF"}, {"Name": "_Unknown"}]})"),
           overrides);
  frames.Run(0.1);

  const auto& sprite = scene.Create("Art", &card).AddComponent<SpriteRenderer>();
  SetOpacity(card, 0.5f);  // as the actions that fade it do
  frames.Run(0.1);
  ASSERT_TRUE(sprite.Overrides());
  // The red given has alpha 1, which the card's opacity turns into 1 x 0.5 = 0.5.
  EXPECT_EQ(*sprite.Overrides()->Get<Color>("_Color"), Color(1, 0, 0, 0.5f));
  EXPECT_FALSE(sprite.Overrides()->Find("_Unknown"));

  overrides.SetEnabled(false);
  EXPECT_FALSE(sprite.Overrides());
}

}  // namespace
}  // namespace velkor::sequencer
