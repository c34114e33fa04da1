// Lantern Moor in the whole client, against the local server.

#include "bench/timed_program.h"
#include "tests/support/memory_in_use.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/steady_server.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace velkor {
namespace {

using slots::SpinState;
using Clock = std::chrono::steady_clock;

struct Slot : TimedProgram<SlotTest> {
  explicit Slot(std::string id = "LanternMoor") {
    game = std::move(id);
    KeepServerFromGrowing(*this);
    if (!OpenSlot()) throw std::runtime_error("The slot doesn't open.");
    RunFor(2);
  }
};

/// One iteration is a spin; the frames in `measured` are timed.
void PlaySpins(benchmark::State& state, Slot& slot, std::string_view outcome, SpinState measured) {
  FrameTimes times;
  for (auto _ : state) {
    slot.ServerChips() = 1'000'000;
    slot.Force({outcome});
    slot.InSlot<slots::BasicSlotsSignals>().inputSpinSignal.Dispatch();
    if (slot.window) slot.GetDrawing().SetGraphics(slot.window);
    for (int frame = 0; frame < 5000 && !slot.IsIn(SpinState::WaitingForInput); ++frame) {
      if (frame % 120 == 119) slot.TouchBonusGame();
      const bool counts = slot.IsIn(measured);
      const double seconds = slot.TimeFrame();
      if (counts) times.Add(seconds, slot.GetDrawing().List());
    }
  }
  times.Report(state);
}

// Few enough spins to stay at level 1, where no dialog comes between.
constexpr int kSpins = 8;

void SlotFrames(benchmark::State& state, std::string_view outcome, SpinState measured) {
  Slot slot;
  PlaySpins(state, slot, outcome, measured);
}
BENCHMARK_CAPTURE(SlotFrames, spinning, "NoWin", SpinState::Spinning)->Iterations(kSpins);
BENCHMARK_CAPTURE(SlotFrames, big_win, "BigWin", SpinState::WinCelebration)->Iterations(kSpins);

void MachineFrames(benchmark::State& state, const char* game) {
  Slot slot(game);
  PlaySpins(state, slot, "NoWin", SpinState::Spinning);
}
BENCHMARK_CAPTURE(MachineFrames, owl_hours, "OwlHours")->Iterations(kSpins);
BENCHMARK_CAPTURE(MachineFrames, moon_wheel, "MoonWheel")->Iterations(kSpins);
BENCHMARK_CAPTURE(MachineFrames, toadstool_tumble, "ToadstoolTumble")->Iterations(kSpins);
BENCHMARK_CAPTURE(MachineFrames, belfry, "Belfry")->Iterations(kSpins);

void BonusFrames(benchmark::State& state, const char* game, const char* outcome) {
  Slot slot(game);
  PlaySpins(state, slot, outcome, SpinState::Pause);
}
BENCHMARK_CAPTURE(BonusFrames, picker, "LanternMoor", "FoxHollow")->Iterations(1);
BENCHMARK_CAPTURE(BonusFrames, wheel, "MoonWheel", "GreatWheelGolden")->Iterations(1);
BENCHMARK_CAPTURE(BonusFrames, combined, "MoonWheel", "PopAndSpin")->Iterations(1);
BENCHMARK_CAPTURE(BonusFrames, reel, "OwlHours", "NightMailTimesFifty")->Iterations(1);

/// On a machine without a GPU, this is software rendering.
void SlotFramesWithOpenGl(benchmark::State& state, std::string_view outcome, SpinState measured) {
  const auto window = OpenWindow({.width = 1280, .height = 720, .isHidden = true});
  Slot slot;
  slot.window = window.get();
  PlaySpins(state, slot, outcome, measured);
}
BENCHMARK_CAPTURE(SlotFramesWithOpenGl, spinning, "NoWin", SpinState::Spinning)->Iterations(2);
BENCHMARK_CAPTURE(SlotFramesWithOpenGl, big_win, "BigWin", SpinState::WinCelebration)->Iterations(1);

/// From the lobby to a slot that waits for the player. The heap is measured from the tenth visit on.
void OpenSlot(benchmark::State& state, const char* game) {
  Slot slot(game);
  slot.frameTime = std::chrono::milliseconds(100);
  std::vector<double> times;
  size_t heapBefore = 0;
  for (auto _ : state) {
    if (!slot.LeaveSlot()) return state.SkipWithError("The lobby doesn't come back.");
    const Clock::time_point start = Clock::now();
    if (!slot.OpenSlot()) return state.SkipWithError("The slot doesn't open.");
    times.push_back(SecondsSince(start));
    slot.log.Take();
    if (times.size() == 10) heapBefore = MemoryInUse();
  }
  const double growth = static_cast<double>(MemoryInUse()) - static_cast<double>(heapBefore);
  state.counters["heap_growth_per_visit"] = growth / static_cast<double>(times.size() - 10);
  std::ranges::sort(times);
  state.counters["median_ms"] = times[times.size() / 2] * 1e3;
}
BENCHMARK_CAPTURE(OpenSlot, lantern_moor, "LanternMoor")->Unit(benchmark::kMillisecond)->Iterations(110);
BENCHMARK_CAPTURE(OpenSlot, owl_hours, "OwlHours")->Unit(benchmark::kMillisecond)->Iterations(30);
BENCHMARK_CAPTURE(OpenSlot, moon_wheel, "MoonWheel")->Unit(benchmark::kMillisecond)->Iterations(30);
BENCHMARK_CAPTURE(OpenSlot, toadstool_tumble, "ToadstoolTumble")->Unit(benchmark::kMillisecond)->Iterations(30);
BENCHMARK_CAPTURE(OpenSlot, belfry, "Belfry")->Unit(benchmark::kMillisecond)->Iterations(30);

/// What the player waits for, animations included and computing left out: from the tap on a card to the first spin that
/// the slot takes, and from there to the first tap that the lobby takes.
void ChangeScreen(benchmark::State& state) {
  Slot slot;
  slot.configure = [](AppConfig& config) { config.masterAnimationTuningFactor = 1; };
  slot.StartProgram();
  for (auto _ : state) {
    const auto now = [&slot] { return slot.engine->scene.Clock().RealTime(); };
    if (!slot.ArriveHome()) return state.SkipWithError("The lobby doesn't come.");
    const double tapped = now();
    if (!slot.OpenSlot()) return state.SkipWithError("The slot doesn't open.");
    const double opened = now();
    if (!slot.LeaveSlot()) return state.SkipWithError("The lobby doesn't come back.");
    state.counters["to_slot_ms"] = (opened - tapped) * 1e3;
    state.counters["to_lobby_ms"] = (now() - opened) * 1e3;
  }
}
BENCHMARK(ChangeScreen)->Iterations(2);

}  // namespace
}  // namespace velkor
