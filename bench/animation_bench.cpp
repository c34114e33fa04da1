/*
 * Times creating and starting 100 tweens on one object, together with the frame that plays them.
 */
#include "engine/animation/tween.h"
#include "engine/scene/scene.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

void StartingATween(benchmark::State& state) {
  FrameLoop frames;
  Scene scene(frames);
  GameObject& card = scene.Create("Card");
  for (auto _ : state) {
    for (int i = 0; i < 100; ++i) Tween(card, 0.1).MoveTo({0, 320}).ScaleTo(2).Start();
    // Advances by the tweens' own length, 0.1, so they don't pile up over iterations.
    frames.Run(0.1);
  }
  state.SetItemsProcessed(state.iterations() * 100);
}
BENCHMARK(StartingATween)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
