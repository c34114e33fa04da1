// The saga map in the whole client, against the local server.

#include "bench/timed_program.h"
#include "tests/support/saga_map_fixture.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

struct Map : TimedProgram<SagaMapTest> {
  void Open() {
    StartAtHome();
    if (!OpenMap()) throw std::runtime_error("The map doesn't open.");
    RunFor(2);
  }
};

void SagaMapFrameAtRest(benchmark::State& state) {
  Map map;
  map.Open();
  for (auto _ : state) map.TimeFrame();
  state.counters["overdraw"] = Overdraw(map.GetDrawing().List());
  state.counters["calls"] = static_cast<double>(map.GetDrawing().List().Calls().size());
}
BENCHMARK(SagaMapFrameAtRest)->Unit(benchmark::kMicrosecond)->Iterations(2000);

/// Through a map of 50 zones. One iteration is a swipe and the half second after it.
void SagaMapScrolling(benchmark::State& state) {
  Map map;
  map.UseLongMap(50);
  map.Open();
  FrameTimes times;
  size_t mostPages = 0;
  const auto frame = [&] {
    const double seconds = map.TimeFrame();
    times.Add(seconds, map.GetDrawing().List());
    mostPages = std::max(mostPages, map.LivePages().size());
  };
  for (auto _ : state) {
    map.SwipeUpTheMap(frame);
    for (int i = 0; i < 30; ++i) frame();
  }
  times.Report(state);
  state.counters["most_live_pages"] = static_cast<double>(mostPages);
  state.SetLabel("ends at " + map.LivePages().back());
}
BENCHMARK(SagaMapScrolling)->Unit(benchmark::kMillisecond)->Iterations(60);

}  // namespace
}  // namespace velkor
