/*
 * Measures single operations on decimal amounts: arithmetic, parsing and formatting as text.
 * Inputs are prepared before each loop, and results go through DoNotOptimize so the compiler can't
 * drop the work.
 */
#include "base/decimal.h"
#include "base/text/number_format.h"
#include "config/localized_format.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

using namespace literals;

void AddMoney(benchmark::State& state) {
  Decimal balance = 1234567.25_dec, win = 12.5_dec;
  // The balance keeps growing over the iterations, so each addition starts from a new value.
  for (auto _ : state) benchmark::DoNotOptimize(balance += win);
}
BENCHMARK(AddMoney);

void MultiplyMoney(benchmark::State& state) {
  Decimal amount = 1234567.25_dec, factor = 1.5_dec;
  for (auto _ : state) {
    // Makes the compiler assume that the factor may have changed, so it can't compute the product
    // once and reuse it.
    benchmark::DoNotOptimize(factor);
    benchmark::DoNotOptimize(amount * factor);
  }
}
BENCHMARK(MultiplyMoney);

void DivideMoney(benchmark::State& state) {
  // The quotient is exact here: 1234567.25 / 7 = 176366.75.
  Decimal amount = 1234567.25_dec, divisor = 7;
  for (auto _ : state) benchmark::DoNotOptimize(amount / divisor);
}
BENCHMARK(DivideMoney);

void ReadDecimal(benchmark::State& state) {
  std::string text = "1234567.25";
  for (auto _ : state) benchmark::DoNotOptimize(Decimal::Parse(text));
}
BENCHMARK(ReadDecimal);

/// What a rolling counter writes each frame.
void FormatAmount(benchmark::State& state) {
  Decimal amount = 1234567.25_dec;
  for (auto _ : state) benchmark::DoNotOptimize(FormatNumber(amount));
}
BENCHMARK(FormatAmount);

void FormatTranslation(benchmark::State& state, const char* text) {
  // Built once outside the loop, so the cost of setting up the number format isn't counted.
  config::LocalizedFormatter formatter(config::NumberFormatter(config::BuiltInNumberFormat("en")));
  for (auto _ : state) benchmark::DoNotOptimize(formatter.Format(text, {1234567}));
}
BENCHMARK_CAPTURE(FormatTranslation, Localised, "You won {0:S}!");
BENCHMARK_CAPTURE(FormatTranslation, Plain, "You won {0:N0}!");

}  // namespace
}  // namespace velkor
