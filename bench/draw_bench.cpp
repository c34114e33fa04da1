/*
 * Measures frames in which 5000 sprites move, once with null graphics and once with a hidden
 * OpenGL window. Both build the same scene and share one loop: move the objects, draw the scene,
 * present the result. The difference between them is the share of the graphics backend.
 */
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

constexpr int kSprites = 5000, kPages = 4;

/// Sprites of 4 art pages, mixed, that all move every frame.
struct MovingSprites {
  // The drawing gets a plain pointer, so the graphics must outlive it; being declared before the
  // scene, they are destroyed after it.
  explicit MovingSprites(std::unique_ptr<Graphics> withGraphics) : graphics(std::move(withGraphics)) {
    drawing.SetGraphics(graphics.get());
    Camera& camera = scene.Create("Camera").AddComponent<Camera>();
    camera.SetBackground(Color{0, 0, 0, 1});
    camera.SetClip(-10, 10);
    std::vector<Shared<Sprite>> sprites;
    for (int i = 0; i < kPages; ++i) {
      Image page(512, 512);
      std::ranges::fill(page.Bytes(), 255);
      sprites.emplace_back(new Sprite(Shared(new Texture(std::move(page)))));
    }
    for (int i = 0; i < kSprites; ++i) {
      auto& sprite = scene.Create("Sprite").AddComponent<SpriteRenderer>();
      // Neighbouring sprites get different pages, so sprites created one after the other don't
      // share a texture.
      sprite.SetSprite(sprites[i % kPages]);
      sprite.SetSize(Vector2(20, 20));
      objects.push_back(&sprite.Object());
    }
  }

  void Move() {
    ++frame;
    for (int i = 0; i < kSprites; ++i) {
      // Sprites shift by 3 a frame and wrap within -950 to 949. For sprite 100 in frame 1, step is
      // 3703, so x is 1803 - 950 = 853 and y is 240 - 530 = -290.
      int step = i * 37 + frame * 3;
      objects[i]->SetLocalPosition({static_cast<float>(step % 1900 - 950), static_cast<float>(i * 13 % 1060 - 530)});
    }
  }

  std::unique_ptr<Graphics> graphics;
  FrameLoop frames;
  Scene scene{frames};
  // Taken from the scene, so it must be declared after it.
  Drawing& drawing = scene.System<Drawing>();
  std::vector<GameObject*> objects;
  int frame = 0;
};

void Run(benchmark::State& state, MovingSprites& sprites) {
  for (auto _ : state) {
    sprites.Move();
    sprites.drawing.Draw();
    sprites.graphics->Present();
  }
  // Read from the last frame drawn, not summed over the iterations.
  state.counters["calls"] = static_cast<double>(sprites.drawing.List().Calls().size());
}

/// What the program itself spends on a frame.
void DrawMovingSprites(benchmark::State& state) {
  MovingSprites sprites(MakeNullGraphics());
  Run(state, sprites);
}
BENCHMARK(DrawMovingSprites)->Unit(benchmark::kMillisecond);

/// With the driver's share; on a machine without a GPU, that is filling the pixels.
void DrawMovingSpritesWithOpenGl(benchmark::State& state) {
  MovingSprites sprites(OpenWindow({.width = 1280, .height = 720, .isHidden = true}));
  Run(state, sprites);
}
// Processor time of this thread would miss work that a driver does on threads of its own.
BENCHMARK(DrawMovingSpritesWithOpenGl)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace velkor
