/*
 * Measures two engine tasks that have nothing to do with each other: finding what a ray hits among
 * many colliders, and mixing many looping sounds into blocks of samples.
 */
#include "engine/audio/mixer.h"
#include "engine/draw/camera.h"
#include "engine/input/box_collider.h"
#include "engine/input/colliders.h"
#include "engine/scene/scene.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

/// A touch on a busy screen: 100 colliders that can be hit and 500 hidden ones.
void RayThroughBusyScene(benchmark::State& state) {
  FrameLoop frames;
  Scene scene(frames);
  const auto& camera = scene.Create("Camera").AddComponent<Camera>();
  GameObject& hidden = scene.Create("Hidden");
  hidden.SetActive(false);
  for (int i = 0; i < 600; ++i) {
    // The first 500 go under the inactive parent and can't be hit; the last 100 have no parent and
    // stay active.
    GameObject& button = scene.Create("Button", i < 500 ? &hidden : nullptr);
    button.AddComponent<BoxCollider>().SetSize({100, 100});
    // Lays out a 10 by 10 grid with gaps of 10. Button 537 is in column 7 and row 3, at x = 270
    // and y = -170.
    button.SetLocalPosition({static_cast<float>(i % 10) * 110 - 500, static_cast<float>(i / 10 % 10) * 110 - 500, 10});
  }
  for (auto _ : state) {
    benchmark::DoNotOptimize(scene.System<Colliders>().Raycast(Ray::Through(camera, {960, 540})));
  }
}
BENCHMARK(RayThroughBusyScene);

/// A second of twenty sounds at once.
void MixSecondOfTwentySounds(benchmark::State& state) {
  detail::Mixer mixer;
  auto sound = std::make_shared<detail::Sound>();
  // Twenty voices at 1000 add up to 20,000, which still fits 16 bits.
  sound->samples.assign(100'000, 1000);
  sound->isDecoded = true;
  for (int i = 0; i < 20; ++i) {
    auto voice = std::make_shared<detail::Voice>();
    voice->sound = sound;
    // Voices keep their place between iterations, so without looping they would run out and later
    // iterations would mix nothing.
    voice->isLooping = true;
    mixer.Add(voice);
  }
  std::vector<int16_t> block(960);
  for (auto _ : state) {
    for (int i = 0; i < 100; ++i) mixer.Mix(block);
  }
}
BENCHMARK(MixSecondOfTwentySounds)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velkor
