/*
 * Times one dispatch to a number of listeners, and the adding and ending of one listener beside
 * others that stay.
 */
#include "base/async/signal.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

/// 100 listeners have to stay under 300 ns.
void Dispatch(benchmark::State& state) {
  Signal<int> signal;
  Subscriptions subscriptions;
  int64_t sum = 0;
  for (int i = 0; i < state.range(); ++i) subscriptions += signal.AddListener([&sum](int value) { sum += value; });
  for (auto _ : state) signal.Dispatch(1);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(Dispatch)->Arg(1)->Arg(100);

void SubscribeAndEnd(benchmark::State& state) {
  Signal<int> signal;
  Subscriptions others;
  for (int i = 0; i < state.range(); ++i) others += signal.AddListener([](int) {});
  // The returned subscription is a temporary that dies with the statement, so the count of other
  // listeners is the same in each iteration.
  for (auto _ : state) benchmark::DoNotOptimize(signal.AddListener([](int) {}));
}
BENCHMARK(SubscribeAndEnd)->Arg(0)->Arg(1000);

}  // namespace
}  // namespace velkor
