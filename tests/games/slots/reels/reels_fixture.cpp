/*
 * Builds a slot's reels in a context of their own and drives them through spins, so that tests can
 * read what the window shows and which events were raised. `Build` creates the context from
 * `config`, applies a first reply and waits for the reels to initialise. After that a spin runs as
 * `StartSpin`, `Reply`, `StopSpin`, with `Slot` fetching services from the current context.
 * `RecordedSlotEvents` takes the place of the event executor and logs into three parallel lists.
 */
#include "tests/games/slots/reels/reels_fixture.h"

#include "base/text/text.h"
#include "framework/context_view.h"
#include "framework/source.h"
#include "games/core/game_reloader.h"
#include "games/core/i_bet_model.h"
#include "games/core/server_game_id.h"
#include "games/core/spins/spin_event_data.h"
#include "games/core/win_celebration_resolver.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/params/symbol_group_count.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/slot_model_bindings.h"
#include "games/slots/reels/reels_bindings.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "games/slots/reels/stopping/spin_timer.h"
#include "ui/elements/configured_contexts.h"

#include <fmt/format.h>

namespace velkor::slots {

namespace {

class TestBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<Source<BasicSlotsConfig>>().ToSelf();
    Bind<IProgressiveSlotsController>().ToSelf();
    Bind<Source<games::GameConfig>>().ToSelf();
    Bind<games::ServerGameId>().ToSelf();
    Bind<games::GameReloader>().ToSelf();
    Bind<games::WinCelebrationResolver>().ToSelf();
    Rebind<games::IBetModel>().To<games::DummyBetModel>();
    // The interface and `RecordedSlotEvents` lead to the same object, which lets a test set up
    // through `Events()` what the reels will call.
    Rebind<sequencer::IEventExecutor>().Bind<RecordedSlotEvents>().To<RecordedSlotEvents>();
  }
};

Task<> CoWait(double seconds) { co_await Seconds(seconds); }

}  // namespace

std::vector<std::string> Column(std::string_view symbols) {
  const std::vector<std::string_view> ids = Split(symbols, ' ');
  return {ids.begin(), ids.end()};
}

TaskHandle RecordedSlotEvents::DoEvent(Name event, Params params, Library library) {
  const std::string name(event);
  // An event without an entry in `seconds` leaves no trace and can't fail, so a name put in
  // `failing` needs an entry there too.
  if (!HasEvent(event, library)) return {};
  if (failing.contains(name)) throw std::runtime_error(name + " is broken.");
  std::string text = name;
  if (params) text += fmt::format(" {}", params->reelIndex);
  if (params && params->symbol) text += fmt::format(",{} {}", params->rowIndex, *params->symbol);
  if (params && params->previousSymbol) text += " was " + *params->previousSymbol;
  raised.push_back(text);
  times.push_back(runner_.Time());
  raisedParams.push_back(params);
  // One handle is kept per name: a second run replaces the first for `WaitForFinish` and
  // `FastForwardEvent`. A length of 0 gives an empty handle with nothing to wait for.
  return running_[name] = seconds[name] > 0 ? runner_.Start(CoWait(seconds[name])) : TaskHandle();
}

TaskHandle RecordedSlotEvents::DoEvents(Name event, std::vector<Params> params, Library library) {
  std::vector<TaskHandle> runs;
  for (const Params& each : params) runs.push_back(DoEvent(event, each, library));
  return runner_.RunInParallel(std::move(runs));
}

ReelsTest::ReelsTest() {
  frameTime = std::chrono::milliseconds(33);
  // The ids share one prefab, so `Shown` tells them apart by object name rather than by looks.
  for (const std::string& id : Column("Fox Owl Bell A K Q J Wild Lantern")) {
    config.slotsSymbols[id].prefab = {"dunmarrow/lanternmoor", "LanternMoor/Symbols/J"};
  }
  config.reelStrips["Base"].symbols = Column("A K Q J");
  config.symbolGroupBindings = {{"Scatter", {"Lantern"}}};
  for (int i = 0; i < 3; ++i) {
    ReelConfig& reel = config.reels.emplace_back();
    reel.defaultReelStrip = "Base";
    reel.rows = 3;
    reel.symbolPadding = 1;
    reel.zeroPosition = {250.0f * static_cast<float>(i), 200};
    reel.symbolOffset = {0, -200};
    reel.spinSpeed = 4000;
    reel.backSpinDistance = 30;
    reel.backSpinTime = reel.accelerationTime = reel.spinStartDelay = 100;
    reel.spinStopDelay = 200;
  }
}

void ReelsTest::SetUp() {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
}

void ReelsTest::Build(const std::vector<std::string>& state, int padding) {
  // A second `Build` drops the old context with its services. The event recorder goes too, so
  // `seconds` and `failing` must be filled after `Build`, and `config` before it.
  if (contextObject) contextObject->Destroy();
  sequencer::EventAction action;
  action.actionId = "LanternMoor";
  ContextView& view = Get<ui::ConfiguredContexts>().Create("Slot", nullptr, ui::ViewPlacement::Anchored, action);
  contextObject = view.Object();
  context = &view.GetContext();
  context->AddModule<SlotModelBindings>();
  context->AddModule<ReelsBindings>();
  context->AddModule<TestBindings>();
  AddModules(*context);
  context->Start();
  Slot<Source<BasicSlotsConfig>>().Set(config);
  // The reply has to be in place before `CoInit`, which shows it as the restored window.
  Reply(state, padding);
  Slot<ISlamStopController>().Init();
  Slot<SpinTimer>().Init();
  ASSERT_TRUE(Finishes(Reels().CoInit()));
}

void ReelsTest::StartSpin(bool skipWindUp) {
  Slot<SharedSlotSignals>().spinStartedSignal.Dispatch();
  Slot<CoroutineRunner>().Start(Reels().CoStartSpin(skipWindUp));
}

void ReelsTest::Reply(const std::vector<std::string>& columns, int padding, std::vector<games::SpinEvent> events) {
  std::vector<SlotsPlayfield::Reel> reels;
  for (const std::string& column : columns) reels.push_back({Column(column), padding, 3});
  LatestSlotsSpin spin;
  spin.finalPlayfield = spin.landingPlayfield = SlotsPlayfield(std::move(reels));
  spin.reelSpinEvents = games::ReelSpinEvents(std::move(events));
  // This must precede the `Set` below, which moves `spin` away. `UpdateSymbolCounts` must follow
  // it, because it counts from the latest spin.
  Slot<SymbolGroupCountCache>().UpdateCache(spin.finalPlayfield);
  Slot<LatestSpinSource>().Set(std::move(spin));
  Slot<SymbolGroupCountEvents>().UpdateSymbolCounts();
}

bool ReelsTest::Finishes(TaskHandle task) {
  // A task that failed or was stopped also ends the wait, hence the second check on its outcome.
  return RunUntil([&] { return !task.IsRunning(); }, 90) && task.Outcome() == TaskOutcome::Finished;
}

bool ReelsTest::Finishes(Task<> task) { return Finishes(Slot<CoroutineRunner>().Start(std::move(task))); }

bool ReelsTest::StopSpin() { return Finishes(Reels().StopSpin()); }

bool ReelsTest::Spin(const std::vector<std::string>& columns) {
  StartSpin();
  Reply(columns);
  return StopSpin();
}

const std::string& ReelsTest::Logged() {
  for (const LogCapture::Line& line : log.Take()) logged_ += line.text + '\n';
  return logged_;
}

std::vector<std::string> ReelsTest::Shown() {
  std::vector<std::string> columns;
  for (int i = 0; i < Reels().ReelCount(); ++i) {
    std::vector<std::string> rows(3, "-");
    for (const GameObject* position : Reels().GetReel(i).GetGameObject().Children()) {
      for (int row = 0; row < 3; ++row) {
        // A reel caught between two rows matches none of them and reads "- - -".
        if (Distance(position->Position(), Reels().GetGlobalVisibleSymbolPosition(i, row)) > 0.1f) continue;
        for (const GameObject* symbol : position->Children()) {
          // Two active symbols in one place are joined, as in "A+K", so that a leftover shows up
          // in the comparison.
          if (symbol->IsActiveInHierarchy()) rows[row] = (rows[row] == "-" ? "" : rows[row] + "+") + symbol->Name();
        }
      }
    }
    columns.push_back(fmt::format("{}", fmt::join(rows, " ")));
  }
  return columns;
}

}  // namespace velkor::slots
