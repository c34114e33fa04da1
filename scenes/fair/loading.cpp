#include "engine/animation/tween.h"
#include "scenes/stage.h"

namespace velkor::scenes {

Task<> CoFairLoading(Stage& stage) {
  GameObject& progress = *stage.Add("Screens/Loading").Find("Progress");
  auto& fill = *progress.Find("Fill")->GetComponent<SpriteRenderer>();
  co_await stage.Step("The bar fills");
  co_await Tween(progress, 1.5, Ease::SineInOut).Value(32.0f, 740.0f, [&fill](float width) {
    fill.SetSize(Vector2(width, 32));
    fill.Object().SetLocalPosition({width / 2 - 370, 0, -1});
  });
  progress.Find("Text")->GetComponent<Text>()->SetText("The gate is open");
  EXPECT_EQ(fill.Size().x, 740);
}

}  // namespace velkor::scenes
