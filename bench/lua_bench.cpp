/*
 * Measures two costs of Lua scripts: calling an event handler on a built element, and creating a
 * script state that runs the same source. The first builds a card from documents held in memory
 * and checks that its script answers before timing; the second needs no engine or element.
 */
#include "base/async/workers.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_executor.h"
#include "tests/support/element_host.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

// The loop ends on i = 10, an even number, so each call leaves the tile active and the next starts
// alike.
constexpr const char* kScript = R"(
  function EVENT_Blink_Instant()
    for i = 1, 10 do Ombr.SetActive("Tile", i % 2 == 0) end
  end)";

/// Budget: 20 microseconds.
void LuaInstantHandler(benchmark::State& state) {
  Workers workers(0);
  startup::Engine engine(workers, nullptr);
  ElementHost host(engine, workers);
  host.configs.documents["Script"] = Json::Object({{"Lua", kScript}});
  // The script id has to match the document key above, and the view refers to the decoration by
  // its id.
  host.configs.documents["Card"] = Json::Parse(R"({"LuaScriptIds": ["Script"],
    "Decorations": [{"Id": "Tile", "Prefab": {"Bundle": "samples", "Asset": "Samples/Actions/Tile"}}],
    "Views": [{"GameObjectName": "Tile", "InstantiatableId": "Tile"}]})");
  sequencer::EventAction action;
  action.actionId = "Card";
  const Ref<ui::Element> element = host.Create(action);
  element->Start();
  if (!element || !element->IsReady()) return state.SkipWithError("The element wasn't built.");
  auto& events = element->GetContext().Get<sequencer::IEventExecutor>();
  if (!events.HasEvent("Blink")) return state.SkipWithError("The script wasn't loaded.");
  const auto params = std::make_shared<sequencer::EventParams>();
  for (auto _ : state) events.DoEvent("Blink", params);
}
BENCHMARK(LuaInstantHandler)->Unit(benchmark::kMicrosecond);

/// Budget: 1 millisecond.
void LuaCreateState(benchmark::State& state) {
  config::GivenConfigs configs;
  // The object is a temporary, so its destruction is timed too.
  for (auto _ : state) sequencer::LuaScripts(configs).Run("Script", kScript);
}
BENCHMARK(LuaCreateState)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor
