/*
 * Draws sprites, a clipped pair, a mesh, a line and a card seen by a second camera on one stage,
 * adding to it step by step. Some results are measured by comparing single points of a screenshot
 * with each other or with the background; the rest is there to be looked at. The sample points are
 * worked out from the places of the sprites, so moving one means moving its point.
 */
#include "engine/draw/clip_rectangle.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/mesh_renderer.h"
#include "scenes/stage.h"

namespace velkor::scenes {
namespace {

// Red and blue are compared only through green, so they may differ by nearly 0.04.
bool IsGrey(Color color) { return std::abs(color.r - color.g) < 0.02f && std::abs(color.g - color.b) < 0.02f; }

}  // namespace

Task<> CoEngineDrawing(Stage& stage) {
  const Color night = *stage.GetCamera().Background();

  co_await stage.Step("Shaders and blend modes: plain, grey, another hue, a light that passes, added, multiplied");
  float x = -750;
  // `exchange` hands out the old x and moves on by 300, so the foxes stand at -750, -450, -150,
  // 150, 450 and 750. The checks below use the first three.
  auto addFox = [&](Shader shader, Blend blend = Blend::Normal) {
    auto& fox = *stage.AddSprite("Symbols/Fox", {std::exchange(x, x + 300), 330}).GetComponent<SpriteRenderer>();
    fox.SetSharedMaterial(Shared(new Material(shader, blend)));
    return Ref(fox);
  };
  addFox(Shader::Plain);
  addFox(Shader::Grey);
  addFox(Shader::Hue)->OwnMaterial().Set("_Hue", 120.0f);
  const Ref<SpriteRenderer> shining = addFox(Shader::Sweep);
  addFox(Shader::Plain, Blend::Additive);
  addFox(Shader::Plain, Blend::Multiply);
  Image image = stage.TakeScreenshot();
  // Measured from where a fox was placed: for the third it is the point (-125, 375).
  const Vector2 brow(25, 45);
  EXPECT_FALSE(IsGrey(stage.ColorAt(image, Vector2(-750, 330) + brow)));
  EXPECT_TRUE(IsGrey(stage.ColorAt(image, Vector2(-450, 330) + brow)));
  const Color green = stage.ColorAt(image, Vector2(-150, 330) + brow);
  EXPECT_GT(green.g, green.r);

  co_await stage.Step("A sprite keeps its border when it is stretched, and another repeats its middle");
  for (auto [mode, place] : {std::pair(SpriteMode::Simple, -650), {SpriteMode::Sliced, 0}, {SpriteMode::Tiled, 650}}) {
    auto& paper = *stage.AddSprite("Common/CardFrame", {static_cast<float>(place), 20}).GetComponent<SpriteRenderer>();
    paper.SetMode(mode);
    paper.SetSize(Vector2(560, 250));
  }

  co_await stage.Step("A clip rectangle hides what is outside, but not what has moved to a win layer");
  auto& clip = stage.Add<ClipRectangle>("Clip", {-600, -300});
  // Reaches from -360 to -240 in the stage's y, while the ears tested below lie at -225, just
  // outside.
  clip.SetArea({-150, -60, 300, 120});
  clip.SetLastLayer(SortingLayer::SymbolFG);
  auto& hidden = *stage.AddSprite("Symbols/Owl", {-80, 0}, &clip.Object()).GetComponent<SpriteRenderer>();
  auto& whole = *stage.AddSprite("Symbols/Owl", {80, 0}, &clip.Object()).GetComponent<SpriteRenderer>();
  hidden.SetSortingLayer(SortingLayer::Symbol);
  whole.SetSortingLayer(SortingLayer::SymbolWinFG);
  image = stage.TakeScreenshot();
  const Vector2 ear(0, 75);
  EXPECT_EQ(stage.ColorAt(image, Vector2(-680, -300) + ear), night);
  EXPECT_NE(stage.ColorAt(image, Vector2(-520, -300) + ear), night);

  co_await stage.Step("A mesh of its own, and a line whose colour changes");
  auto& kite = stage.Add<MeshRenderer>("Kite", {0, -300});
  // Two triangles share the edge from corner 0 to corner 2, and each corner has its own colour.
  kite.SetMesh({.vertices = {{0, 120}, {90, 20}, {0, -120}, {-90, 20}},
                .uvs = {},
                .colors = {{1, 0.6f, 0.3f, 1}, {0.3f, 0.7f, 0.65f, 1}, {0.7f, 0.5f, 0.85f, 1}, {1, 0.8f, 0.3f, 1}},
                .triangles = {0, 1, 2, 0, 2, 3}});
  auto& tail = stage.Add<LineRenderer>("Tail", {0, -420});
  tail.SetPoints({{0, 0}, {60, -40}, {140, -10}, {220, -60}, {320, -20}});
  tail.SetWidth(10);
  tail.SetColors({1, 0.8f, 0.3f, 1}, {1, 0.3f, 0.2f, 0});

  co_await stage.Step("A second camera sees the same in perspective");
  GameObject& card = stage.AddSprite("Cards/LanternMoor", {600, -300});
  card.SetLayer(RenderLayer::Effects);
  card.SetLocalRotation({0, 50, 0});
  // All layers but one, or the first camera would draw the card, too.
  stage.GetCamera().SetLayers(RenderLayers::FromBits(~RenderLayers{RenderLayer::Effects}.Bits()));
  auto& camera = stage.Add<Camera>("Perspective", {0, 0, -1000});
  camera.SetFieldOfView(60);
  camera.SetLayers({RenderLayer::Effects});
  camera.SetOrder(1);
  // Turned by 50 degrees, the edges at 260 to either side lie about 199 before and behind the
  // middle, so their depths differ.
  const Vector3 left = camera.WorldToScreen(card.ToWorld().Point({-260, 0})),
                right = camera.WorldToScreen(card.ToWorld().Point({260, 0}));
  EXPECT_NE(left.z, right.z);
  // Within a second the x below goes from 1.2 to about -0.2.
  for (float time = 0; time < 1; time += stage.Frames().Clock().DeltaTime()) {
    shining->OwnMaterial().Set("_TextureRotation", Matrix::FromPlace({1.2f - 1.4f * time, 0.5f}, {}, {1, 1, 1}));
    co_await NextFrame();
  }
}

}  // namespace velkor::scenes
