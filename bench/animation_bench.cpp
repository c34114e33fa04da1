#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/resources.h"
#include "engine/animation/tween.h"
#include "engine/draw/resources.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene/components.h"
#include "engine/scene/scene.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

constexpr double kForever = 1e9;

class Reel final : public Component {
 public:
  void OnUpdate() override { Object().SetLocalPosition({0, static_cast<float>(++frame_ % 100), 0}); }

 private:
  int frame_ = 0;
};

constexpr std::string_view kWin = R"({ "States": { "Win": { "Loop": true, "Tracks": {
  ".": { "Scale": [[0, 1], [0.2, 1.2, "BackOut"], [1, 1, "SineInOut"]] },
  "Picture": { "Rotation": [[0, 0], [0.5, 10, "SineInOut"], [1, 0, "SineInOut"]],
               "Sprite.Color": [[0, "#FFFFFFFF"], [0.5, "#FFFF80FF"], [1, "#FFFFFFFF"]] },
  "Light": { "Position": [[0, [-50, 0]], [1, [50, 0]]], "Active": [[0, true], [0.9, false]] } } } } })";

/// A slot screen in full swing: 500 hidden symbols, 60 that move, 20 of them with an animation, 200 tasks, 50 tweens,
/// 400 particles.
class BusyScreen {
 public:
  BusyScreen() {
    AddDrawingComponents(components_);
    GameObject& hidden = scene_.Create("Hidden");
    hidden.SetActive(false);
    const Shared<AnimatorController> win = ReadAnimation(Json::Parse(kWin), components_, resources_);
    for (int i = 0; i < 560; ++i) {
      GameObject& symbol = scene_.Create("Symbol", i < 500 ? &hidden : nullptr);
      symbol.AddComponent<Reel>();
      scene_.Create("Picture", &symbol).AddComponent<SpriteRenderer>();
      scene_.Create("Light", &symbol);
      if (i < 540) symbol.AddComponent<Animator>().SetController(win);
      if (i >= 500 && i < 550) Tween(symbol, kForever).RotateBy({0, 0, 360}).Start();
    }
    for (int i = 0; i < 4; ++i) {
      auto& sparks = scene_.Create("Sparks").AddComponent<ParticleSystem>();
      sparks.Settings().emissionRate = 100;
      sparks.Settings().startLifetime = 1;
      sparks.Settings().startSpeed = {50, 100};
    }
    for (int i = 0; i < 200; ++i) tasks_.Start(CoWait());
    for (int i = 0; i < 120; ++i) Run();
  }

  void Run() { frames_.Run(1.0 / 60); }

 private:
  static Task<> CoWait() {
    while (true) co_await NextFrame();
  }

  Components components_;
  Resources resources_;
  FrameLoop frames_;
  Scene scene_{frames_};
  CoroutineRunner tasks_{frames_.Tasks(), {}};
};

void FrameOfBusySlotScreen(benchmark::State& state) {
  BusyScreen screen;
  for (auto _ : state) screen.Run();
}
BENCHMARK(FrameOfBusySlotScreen)->Unit(benchmark::kMicrosecond);

void StartingATween(benchmark::State& state) {
  FrameLoop frames;
  Scene scene(frames);
  GameObject& card = scene.Create("Card");
  for (auto _ : state) {
    for (int i = 0; i < 100; ++i) Tween(card, 0.1).MoveTo({0, 320}).ScaleTo(2).Start();
    frames.Run(0.1);
  }
  state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(StartingATween)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
