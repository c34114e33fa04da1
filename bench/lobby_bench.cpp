// The lobby in the whole client, against the local server.

#include "base/files.h"
#include "bench/timed_program.h"
#include "engine/input/input.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "tests/support/edited_documents.h"
#include "tests/support/program_fixture.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/navigation/i_view_controller.h"
#include "ui/viewport/camera_manager.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

struct Lobby : TimedProgram<ProgramTest> {
  explicit Lobby(int cards) {
    // The first card of the real document is repeated, so the length of the list is the only thing
    // that varies.
    Json document = Json::Parse(ReadFile("content/documents/lobby/Lobby.json").value()), list = Json::Array();
    for (int i = 0; i < cards; ++i) list.Append(document["ListContents"][0]);
    documents.edited["Lobby"] = document.Set("ListContents", list);
    // The edited document and its binding are set up before the program starts.
    bind = [this](TestModule& module) { documents.Bind(module); };
    StartProgram();
    if (!ArriveHome()) throw std::runtime_error("The lobby doesn't open.");
    RunFor(2);
  }
  // Stops the program here because the documents member is destroyed right after this body.
  ~Lobby() override { StopProgram(); }

  EditedDocuments documents{*this};
};

/// One iteration is a swipe and the half second after it.
void LobbyScrolling(benchmark::State& state) {
  Lobby lobby(200);
  auto& input = lobby.engine->scene.System<Input>();
  const Camera& camera = lobby.Get<ui::CameraManager>().MainCamera();
  const auto& list = lobby.Get<ui::IMainController>().GetSubview()->GetContext()->Get<lobby::GridListViewController>();
  std::vector<double> times;
  for (auto _ : state) {
    input.PressFinger(0, camera.WorldToScreen({600, -100}).XY());
    // Twelve frames, x from 500 down to -600. Each frame is timed before the next move, so the
    // last move falls into the first frame after the finger lifts.
    for (float x = 500; x >= -600; x -= 100) {
      times.push_back(lobby.TimeFrame());
      input.MoveFinger(0, camera.WorldToScreen({x, -100}).XY());
    }
    input.LiftFinger(0);
    for (int frame = 0; frame < 30; ++frame) times.push_back(lobby.TimeFrame());
  }
  std::ranges::sort(times);
  // Picking by index relies on the sort above. An iteration gives 12 + 30 = 42 frames, so 40
  // iterations give 1680 times: the median is at index 840 and p99 at 1663.
  state.counters["median_us"] = times[times.size() / 2] * 1e6;
  state.counters["p99_us"] = times[times.size() * 99 / 100] * 1e6;
  state.counters["cards_passed"] = list.VisibleCells(false).first;
}
BENCHMARK(LobbyScrolling)->Unit(benchmark::kMillisecond)->Iterations(40);

}  // namespace
}  // namespace velkor
