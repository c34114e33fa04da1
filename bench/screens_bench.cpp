// Each screen and the larger dialogs at rest, in the whole client.

#include "bench/timed_program.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "tests/support/slot_fixture.h"
#include "ui/navigation/i_main_controller.h"

#include <benchmark/benchmark.h>

namespace velkor {
namespace {

using sequencer::EventAction;

/// A player for whom everything is unlocked.
struct Client : TimedProgram<SlotTest> {
  // The first start gives access to the account on the server, whose level is then raised. The
  // client is stopped and started again so that it comes up with the new level. The edition and
  // the campaign are set before either start.
  explicit Client(const char* name) {
    edition = name;
    OfferQuestCampaign();
    Start();
    ServerAccount().level = 10;
    StopProgram();
    Start();
  }

  void Start() {
    StartProgram();
    if (!ArriveHome()) throw std::runtime_error("The lobby doesn't open.");
  }

  // Starts the action as the client's router would and returns once navigation has settled, so
  // calls can follow each other to stack screens.
  void Open(const EventAction& action) {
    Get<sequencer::IActionRouter>().StartAction(action);
    // One frame comes first, because a transition that hasn't begun yet would look like one that
    // is over.
    RunFrame();
    if (!RunUntil([this] { return !Get<ui::IMainController>().IsTransitioning(); })) {
      throw std::runtime_error("The screen doesn't open.");
    }
  }

  // Expects the screen to be open. Four seconds pass untimed so that opening animations don't
  // count as rest.
  void Measure(benchmark::State& state) {
    RunFor(4);
    FrameTimes times;
    for (auto _ : state) times.Add(TimeFrame(), GetDrawing().List());
    times.Report(state);
    // Taken from the last frame drawn, not averaged over the run.
    state.counters["overdraw"] = Overdraw(GetDrawing().List());
  }
};

// A fixed count keeps the library from calling the function again with growing counts, which would
// start the whole client each time.
constexpr int kFrames = 500;

// Each case has a client of its own, so no screen inherits state from an earlier case.
void GameAtRest(benchmark::State& state, const char* game) {
  Client client("partner");
  client.Open(EventAction(sequencer::EventActionSystem::Game, "", game));
  client.Measure(state);
}
BENCHMARK_CAPTURE(GameAtRest, lantern_moor, "LanternMoor")->Iterations(kFrames);
BENCHMARK_CAPTURE(GameAtRest, owl_hours, "OwlHours")->Iterations(kFrames);
BENCHMARK_CAPTURE(GameAtRest, toadstool_tumble, "ToadstoolTumble")->Iterations(kFrames);
BENCHMARK_CAPTURE(GameAtRest, moon_wheel, "MoonWheel")->Iterations(kFrames);
BENCHMARK_CAPTURE(GameAtRest, belfry, "Belfry")->Iterations(kFrames);
BENCHMARK_CAPTURE(GameAtRest, pedlars_cart, "PedlarsCart")->Iterations(kFrames);
// The second argument only names the case in the results; the string is what gets opened, and the
// two needn't match.
BENCHMARK_CAPTURE(GameAtRest, quarry_dice, "LuckyDice")->Iterations(kFrames);
BENCHMARK_CAPTURE(GameAtRest, curio_cabinet, "Gacha")->Iterations(kFrames);

void PresetAtRest(benchmark::State& state, const char* edition, const char* preset) {
  Client client(edition);
  client.Open(client.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(preset));
  client.Measure(state);
}
BENCHMARK_CAPTURE(PresetAtRest, grid_lobby, "partner", "Home")->Iterations(kFrames);
// The one case that runs in the "social" edition; the others here use "partner".
BENCHMARK_CAPTURE(PresetAtRest, card_slider, "social", "Games")->Iterations(kFrames);
BENCHMARK_CAPTURE(PresetAtRest, rewards, "partner", "Rewards")->Iterations(kFrames);
BENCHMARK_CAPTURE(PresetAtRest, saga_map, "partner", "SagaMap")->Iterations(kFrames);
BENCHMARK_CAPTURE(PresetAtRest, store_dialog, "partner", "MainPurchaseDialog")->Iterations(kFrames);
BENCHMARK_CAPTURE(PresetAtRest, collections_dialog, "partner", "Collections")->Iterations(kFrames);
BENCHMARK_CAPTURE(PresetAtRest, inbox_dialog, "partner", "Inbox")->Iterations(kFrames);
BENCHMARK_CAPTURE(PresetAtRest, coupon_dialog, "partner", "Coupon")->Iterations(kFrames);

/// Over the game with the highest overdraw.
void DialogInGame(benchmark::State& state, const char* preset) {
  Client client("partner");
  client.Open(EventAction(sequencer::EventActionSystem::Game, "", "LanternMoor"));
  // The same client opens the dialog while the game is still there, so the frames include both.
  client.Open(client.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(preset));
  client.Measure(state);
}
BENCHMARK_CAPTURE(DialogInGame, store, "MainPurchaseDialog")->Iterations(kFrames);
BENCHMARK_CAPTURE(DialogInGame, coupon, "Coupon")->Iterations(kFrames);

}  // namespace
}  // namespace velkor
