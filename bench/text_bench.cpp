/*
 * Times the three costs of text: laying it out, loading its font, and drawing it in a scene. Fonts
 * come from LoadFont, which the first and the last benchmark call before their timed loops and the
 * second one inside it.
 */
#include "engine/content.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/scene/scene.h"
#include "engine/text/resources.h"
#include "engine/text/text.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

// The resources are local, so each call sets them up and loads from the beginning. The returned
// share keeps the font alive after they are gone.
Shared<Font> LoadFont(const char* name) {
  Resources resources;
  AddContent(resources);
  AddTextResources(resources);
  return resources.Load<Font>(name);
}

/// 20 letters, all of them known.
void MeasureText(benchmark::State& state) {
  TextStyle style;
  style.font = LoadFont("Sentences");
  TextLayout layout;
  for (auto _ : state) {
    layout.Set("Counting your coins!", style);
    benchmark::DoNotOptimize(layout.Size());
  }
}
BENCHMARK(MeasureText);

void OpenFonts(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(LoadFont("Names"));
}
BENCHMARK(OpenFonts)->Unit(benchmark::kMicrosecond);

/// 100 texts of 20 letters in a scene that draws them.
void DrawTexts(benchmark::State& state, bool isRolling) {
  FrameLoop frames;
  const std::unique_ptr<Graphics> graphics = MakeNullGraphics();
  Scene scene(frames);
  auto& drawing = scene.System<Drawing>();
  drawing.SetGraphics(graphics.get());
  scene.Create("Camera").AddComponent<Camera>().SetClip(-10, 10);
  std::vector<Text*> texts;
  for (int i = 0; i < 100; ++i) {
    auto& text = *texts.emplace_back(&scene.Create("Text").AddComponent<Text>());
    text.SetFont(LoadFont("Numbers"));
    text.SetText("12,480,500 chips won");
  }
  int number = 0;
  for (auto _ : state) {
    if (isRolling) {
      // Each text gets a number that no text had before, so none can be left as it was. Ten digits
      // and " chips won" make 20 letters, as many as in the unchanged text.
      for (Text* text : texts) text->SetText(fmt::format("{} chips won", 1234567890 + ++number));
    }
    drawing.Draw();
  }
}
BENCHMARK_CAPTURE(DrawTexts, unchanged, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(DrawTexts, rolling, true)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
