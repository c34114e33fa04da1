// The dice, the capsule draw, the games against the clock and the boosters, in the whole client.

#include "bench/timed_program.h"
#include "devtools/automation/touch_point.h"
#include "engine/input/input.h"
#include "engine/scene/game_object.h"
#include "server/inventory.h"
#include "tests/games/casual/premium_game_fixture.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace velkor {
namespace {

// Turns a failed assertion result into an exception, so a benchmark stops instead of timing a
// screen that never opened.
void Require(const testing::AssertionResult& result) {
  if (!result) throw std::runtime_error(result.message());
}

// Drives the whole client through the test fixture. A benchmark first brings the program to the
// wanted screen with steps that must succeed, then calls Measure, whose callback feeds input
// between the timed frames.
struct Casual : TimedProgram<casual::PremiumGameTest> {
  /// Times that many frames, and calls `play` before each.
  void Measure(benchmark::State& state, int frames, const std::function<void(int frame)>& play) {
    // One frame is run before the loop and its time dropped, so the overdraw is read from a list
    // drawn on the current screen.
    TimeFrame();
    state.counters["overdraw"] = Overdraw(GetDrawing().List());
    FrameTimes times;
    for (auto _ : state) {
      for (int frame = 0; frame < frames; ++frame) {
        // Input comes before TimeFrame, so its cost stays out of the frame times, though the
        // benchmark's own total includes it.
        play(frame);
        const double seconds = TimeFrame();
        times.Add(seconds, GetDrawing().List());
      }
    }
    times.Report(state);
  }

  void StartTimedGame(std::string slot, std::string_view outcome) {
    game = std::move(slot);
    Require(OpenSlot());
    // The outcome has to be forced before the spin button is tapped, because that spin is the one
    // meant to use it.
    Force({outcome});
    Require(Tap("SpinButton"));
    Require(Tap("Instructions/Start", 30));
    RunFor(1.5);
  }

  /// A touch that the timed frames handle.
  void Touch(std::string_view name) {
    const GameObject* object = FindActive(name);
    // A button that isn't active at the moment is skipped, which leaves that frame without input.
    if (!object) return;
    Fingers().PressFinger(0, PointOf(*object));
    Fingers().LiftFinger(0);
  }
  Vector2 PointOf(const GameObject& object) { return devtools::FindTouchPoint(engine->scene, object); }
  Input& Fingers() { return engine->scene.System<Input>(); }
};

constexpr int kFrames = 1200;

// Plays a premium game over and over while frames are timed. Input is considered at every 60th
// frame, so 1200 frames give 20 chances: an unlocked game gets a touch on its button, a locked one
// gets its "Ok" tapped if that is showing. The result of that tap is dropped, so a failed one
// doesn't end the run.
void PremiumGameFrames(benchmark::State& state, const char* game, const char* button) {
  Casual player;
  Require(player.Open(game, button));
  player.RunFor(1);
  player.Measure(state, kFrames, [&](int frame) {
    if (frame % 60 != 0) return;
    if (!player.IsLocked()) return player.Touch(button);
    if (player.FindActive("Ok")) static_cast<void>(player.Tap("Ok", 0.1));
  });
  state.counters["plays"] = static_cast<double>(player.plays.size());
}
// One iteration is enough, since Measure loops over the 1200 frames itself.
BENCHMARK_CAPTURE(PremiumGameFrames, dice, "LuckyDice", "RollButton")->Iterations(1);
BENCHMARK_CAPTURE(PremiumGameFrames, capsule_draw, "Gacha", "MoorMachine/DrawOne")->Iterations(1);

// Times the way from tapping a game's card to its button being active and unlocked. Going back and
// the wait of 3 before the tap are left out of the median, but not out of the benchmark's own
// time.
void OpenPremiumGame(benchmark::State& state, const char* game, const char* button) {
  Casual player;
  player.frameTime = std::chrono::milliseconds(100);
  Require(player.Open(game, button));
  std::vector<double> times;
  for (auto _ : state) {
    Require(player.Tap("BackButton"));
    player.RunFor(3);
    const auto start = std::chrono::steady_clock::now();
    Require(player.TapCard(game));
    Require(testing::AssertionResult(player.RunUntil([&] { return player.FindActive(button) && !player.IsLocked(); })));
    times.push_back(SecondsSince(start));
  }
  std::ranges::sort(times);
  // With 15 iterations the index is 7, the middle of the sorted times, so one slow opening doesn't
  // shift the result.
  state.counters["median_ms"] = times[times.size() / 2] * 1e3;
}
BENCHMARK_CAPTURE(OpenPremiumGame, dice, "LuckyDice", "RollButton")->Iterations(15);
BENCHMARK_CAPTURE(OpenPremiumGame, capsule_draw, "Gacha", "DrawOne")->Iterations(15);

void CrumbletonFrames(benchmark::State& state) {
  Casual player;
  player.StartTimedGame("ToadstoolTumble", "Crumbleton");
  player.Measure(state, kFrames, [&](int frame) {
    // Presses every 30 frames and lifts one frame later, going through five columns 60 apart.
    // Frame 90 gives 90 / 30 % 5 = 3, so x is 520 + 180 = 700; frame 150 starts again at 520.
    if (frame % 30 == 0) player.Fingers().PressFinger(0, {static_cast<float>(520 + frame / 30 % 5 * 60), 400});
    if (frame % 30 == 1) player.Fingers().LiftFinger(0);
  });
}
BENCHMARK(CrumbletonFrames)->Iterations(1);

void GlyphwellFrames(benchmark::State& state) {
  Casual player;
  player.StartTimedGame("Belfry", "GlyphwellPickerStage4");
  const Vector2 origin = player.PointOf(*player.FindActive("grid/Tile_0"));
  // The difference between these two tiles serves as the distance to the next column in x and to
  // the next row in y.
  const Vector2 step = player.PointOf(*player.FindActive("grid/Tile_7")) - origin;
  player.Measure(state, kFrames, [&](int frame) {
    // A drag starts every 60 frames, and its row changes with each one; after six rows the drags
    // get a column longer. At frame 430, move is 7 and phase 10: row 1, and 2 * 10 / 20 = 1 column
    // so far, reaching 2 columns at phase 20.
    const int move = frame / 60, phase = frame % 60;
    const Vector2 from = origin + Vector2(0, step.y * static_cast<float>(move % 6));
    const float distance = step.x * static_cast<float>((1 + move / 6) * phase) / 20;
    if (phase == 0) player.Fingers().PressFinger(0, from);
    if (phase > 0 && phase <= 20) player.Fingers().MoveFinger(0, from + Vector2(distance, 0));
    // Lifting waits until the frame after the last move, and the other 38 frames are left for the
    // game to react.
    if (phase == 21) player.Fingers().LiftFinger(0);
  });
}
BENCHMARK(GlyphwellFrames)->Iterations(1);

/// A slot that spins with a booster running and the inventory open.
void BoosterFrames(benchmark::State& state) {
  Casual player;
  Require(player.OpenSlot());
  player.ServerAccount().level = 3;
  server::Player onServer(player.server.GetWorld(), player.ServerAccount());
  server::AddConsumable(onServer, "FoxFire", 2);
  server::TriggerConsumable(onServer, "FoxFire");
  // The booster was started on the server behind the client's back. Stopping and opening the slot
  // again lets the client begin with it already running.
  player.StopProgram();
  Require(player.OpenSlot());
  player.RunFor(1);
  if (!player.FindActive("Boosters/Panel")) Require(player.Tap("Boosters/Toggle"));
  player.RunFor(1);
  player.Measure(state, kFrames, [&](int) {
    // Dispatching is held back until the slot waits for input, so spins follow one another without
    // overlapping. Forcing the same outcome keeps them comparable.
    if (!player.IsIn(slots::SpinState::WaitingForInput)) return;
    player.Force({"SmallWin"});
    player.InSlot<slots::BasicSlotsSignals>().inputSpinSignal.Dispatch();
  });
}
BENCHMARK(BoosterFrames)->Iterations(1);

}  // namespace
}  // namespace velkor
