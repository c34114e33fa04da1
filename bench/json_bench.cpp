/*
 * Measures the JSON layer on one generated text: parsing it into a tree, writing the tree out, and
 * converting between trees and records. Configuration builds the text once from Sequence and Step
 * records and keeps it until the program ends, so the benchmarks share one input. ParserAlone runs
 * the Boost parser with a handler that stores nothing, which gives ParseJson a lower bound. Rates
 * count bytes of that shared text even where a loop handles no text, so they can be compared.
 */
#include "base/json/json.h"
#include "base/reflect/fields.h"

#include <benchmark/benchmark.h>
#include <boost/json/basic_parser_impl.hpp>

#include <string>
#include <vector>

namespace velkor {
namespace {

// Configuration fills this by position, so swapping two of the strings here would silently swap
// their values there.
struct Step {
  std::string action, target, when;
  int delay = 0;
  double alpha = 1;
  bool isBlocking = false;
  std::vector<int> cells;
};
// One list of names serves both directions: Write produces these members and Read fills them.
void Describe(Fields& f, Step& s) {
  f("Action", s.action)("Target", s.target)("When", s.when)("DelayMS", s.delay)("Alpha", s.alpha);
  f("IsBlocking", s.isBlocking)("Cells", s.cells);
}

struct Sequence {
  std::string id;
  std::vector<Step> items;
};
void Describe(Fields& f, Sequence& s) { f("Id", s.id)("Items", s.items); }

/// 4 MB in the manner of the configuration documents: short members, few long texts, indented.
const std::string& Configuration() {
  static const std::string text = [] {
    Json sequences = Json::Array();
    for (int i = 0; i < 3000; ++i) {
      Sequence sequence{"ShowBigWin" + std::to_string(i), {}};
      for (int k = 0; k < 5; ++k) {
        // The values follow from i and k alone, so the text is the same in each run. For i = 901
        // and k = 3 the delay is 1, alpha 0.375, isBlocking false and the cells 3, 8, 13.
        sequence.items.push_back({"PlayAnimation",
                                  "Reels/Symbols/Highlight" + std::to_string(k),
                                  "{TotalWin} > 0",
                                  i % 900,
                                  k * 0.125,
                                  k % 2 == 0,
                                  {k, k + 5, k + 10}});
      }
      sequences.Append(Write(sequence));
    }
    return sequences.ToText(2);
  }();
  return text;
}

void CountBytes(benchmark::State& state) {
  // Needs the final iteration count, so callers come here after their timed loop.
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * Configuration().size()));
}

void ParseJson(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Json::Parse(Configuration()));
  CountBytes(state);
}
BENCHMARK(ParseJson)->Unit(benchmark::kMillisecond);

/// The parser under `Json` without a tree: what can be reached at best.
struct Ignore {
  using Error = boost::json::error_code;
  using Text = boost::json::string_view;
  // The parser takes its limits from the handler; SIZE_MAX lifts them.
  static constexpr size_t max_object_size = SIZE_MAX, max_array_size = SIZE_MAX;
  static constexpr size_t max_key_size = SIZE_MAX, max_string_size = SIZE_MAX;
  // Returning true lets the parser go on; false would stop it early and shorten the measured work.
  bool on_document_begin(Error&) { return true; }
  bool on_document_end(Error&) { return true; }
  bool on_array_begin(Error&) { return true; }
  bool on_array_end(size_t, Error&) { return true; }
  bool on_object_begin(Error&) { return true; }
  bool on_object_end(size_t, Error&) { return true; }
  bool on_key_part(Text, size_t, Error&) { return true; }
  bool on_key(Text, size_t, Error&) { return true; }
  bool on_string_part(Text, size_t, Error&) { return true; }
  bool on_string(Text, size_t, Error&) { return true; }
  bool on_number_part(Text, Error&) { return true; }
  bool on_int64(int64_t, Text, Error&) { return true; }
  bool on_uint64(uint64_t, Text, Error&) { return true; }
  bool on_double(double, Text, Error&) { return true; }
  bool on_bool(bool, Error&) { return true; }
  bool on_null(Error&) { return true; }
  bool on_comment_part(Text, Error&) { return true; }
  bool on_comment(Text, Error&) { return true; }
};

void ParserAlone(benchmark::State& state) {
  for (auto _ : state) {
    // A parser carries the state of its document, so each pass gets a new one. The inner braces
    // are default parse options.
    boost::json::basic_parser<Ignore> parser{{}};
    boost::json::error_code error;
    // The false says that no more text follows, so the document has to be complete in this one
    // call.
    benchmark::DoNotOptimize(parser.write_some(false, Configuration().data(), Configuration().size(), error));
  }
  CountBytes(state);
}
BENCHMARK(ParserAlone)->Unit(benchmark::kMillisecond);

void WriteJson(benchmark::State& state) {
  // Parsed before the loop, so only the writing is timed.
  const Json json = Json::Parse(Configuration());
  for (auto _ : state) benchmark::DoNotOptimize(json.ToText(2));
  CountBytes(state);
}
BENCHMARK(WriteJson)->Unit(benchmark::kMillisecond);

void ReadRecords(benchmark::State& state) {
  const Json json = Json::Parse(Configuration());
  for (auto _ : state) benchmark::DoNotOptimize(Read<std::vector<Sequence>>(json));
  CountBytes(state);
}
BENCHMARK(ReadRecords)->Unit(benchmark::kMillisecond);

void WriteRecords(benchmark::State& state) {
  const auto records = Read<std::vector<Sequence>>(Json::Parse(Configuration()));
  for (auto _ : state) benchmark::DoNotOptimize(Write(records));
  CountBytes(state);
}
BENCHMARK(WriteRecords)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace velkor
