/*
 * Measures building a UI element from a config, from the factory call until it is ready. The
 * config is generated as JSON and read once before the loop, so parsing isn't timed; every
 * iteration then creates, starts and destroys an element on the same host.
 */
#include "base/async/workers.h"
#include "tests/support/element_host.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

/// 20 views of three objects each, one of them a button, and 10 sequences, one of them "Init".
Json MakeDocument() {
  Json views = Json::Array(), sequences = Json::Array();
  for (int i = 0; i < 20; ++i) {
    // Halving the index makes a tree under View0, in which parents come before their children:
    // View5 hangs under View2, and View2 under View1.
    views.Append(Json::Object({{"GameObjectName", fmt::format("View{}", i)},
                               {"InstantiatableId", "Tile"},
                               {"Parent", i == 0 ? "" : fmt::format("View{}", i / 2)}}));
  }
  for (int i = 0; i < 10; ++i) {
    // The items run as a chain, with "text" naming "hide" as next. The Id is set afterwards
    // because it is the only part that differs.
    sequences.Append(Json::Parse(R"({"Root": "text", "Items": [
      {"Id": "text", "Method": "SetText", "NextItems": ["hide"], "MethodParams": {"Target": "View3/Name", "Text": "@{PlayerLevel}"}},
      {"Id": "hide", "Method": "SetActive", "MethodParams": {"Target": "View7/Done"}}]})")
                         .Set("Id", i == 0 ? "Init" : fmt::format("Event{}", i)));
  }
  return Json::Parse(R"({
    "Decorations": [{"Id": "Tile", "Prefab": {"Bundle": "samples", "Asset": "Samples/Actions/Tile"}}],
    "ButtonsActions": [{"GameObjectPath": "View0", "EventSequenceIdToPlay": "Event1"}]})")
      .Set("Views", views)
      .Set("EventSequences", sequences);
}

void BuildElement(benchmark::State& state) {
  Workers workers(0);
  startup::Engine engine(workers, nullptr);
  ElementHost host(engine, workers);
  const auto config = std::make_shared<const ui::ElementConfig>(Read<ui::ElementConfig>(MakeDocument()));
  for (auto _ : state) {
    const Ref<ui::Element> element = host.Get<ui::ElementFactory>().Create({config}, "Card", nullptr);
    element->Start();
    // No frame runs between Start and this check, so the element has to be ready at once.
    // Otherwise the benchmark ends with an error instead of reporting a half-built element.
    if (!element || !element->IsReady()) return state.SkipWithError("The element wasn't built.");
    state.PauseTiming();
    element->Object().Destroy();
    // Runs a frame off the clock after destroying the object, so leftovers of one element don't
    // burden the next.
    engine.frames.Run(0.016);
    state.ResumeTiming();
  }
}
BENCHMARK(BuildElement)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
