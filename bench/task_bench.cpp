/*
 * Measures what waiting coroutines cost per frame, and what calls between coroutines cost. The
 * first two benchmarks start their tasks untimed and then time whole frames; the last one times
 * the start itself.
 */
#include "base/async/answer.h"
#include "base/async/task_loop.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

// The order of the members matters: the loop is made with the clock and the runner with the loop,
// so each is destroyed before what it was given.
struct Game {
  FrameClock clock;
  TaskLoop loop{clock};
  CoroutineRunner runner{loop, [](const std::exception_ptr&) {}};

  void Frame() {
    clock.Advance(0.01);
    loop.Run();
  }
};

Task<> CoEveryFrame() {
  while (true) co_await NextFrame();
}

/// 10,000 tasks have to stay under 100 µs.
void ResumeEveryFrame(benchmark::State& state) {
  Game game;
  for (int i = 0; i < state.range(); ++i) game.runner.Start(CoEveryFrame());
  for (auto _ : state) game.Frame();
}
BENCHMARK(ResumeEveryFrame)->Arg(200)->Arg(10'000)->Unit(benchmark::kMicrosecond);

Task<> CoUntil(const bool& done) {
  co_await Until([&] { return done; });
}

void TestConditions(benchmark::State& state) {
  Game game;
  // Stays false, so no task finishes and every frame has the same number of conditions to test.
  const bool done = false;
  for (int i = 0; i < state.range(); ++i) game.runner.Start(CoUntil(done));
  for (auto _ : state) game.Frame();
}
BENCHMARK(TestConditions)->Arg(10'000)->Unit(benchmark::kMicrosecond);

Task<int> CoAdd(int a, int b) { co_return a + b; }

Task<> CoSum(int& sum) {
  // CoAdd waits for nothing, so the cost is that of the calls alone.
  for (int i = 0; i < 1000; ++i) sum = co_await CoAdd(sum, i);
}

void StartATaskOfAThousandCalls(benchmark::State& state) {
  Game game;
  int sum = 0;
  for (auto _ : state) game.runner.Start(CoSum(sum));
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(StartATaskOfAThousandCalls)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
