/*
 * Measures what a caller pays for logging one spin event with its details filled in. A context is
 * bound and started once with the framework, network, config and analytics modules; then the loop
 * fills a fresh details object and hands it to the tracker. The data stream is replaced by a local
 * one that drops its records, so delivery costs nothing here.
 */
#include "analytics/analytics_bindings.h"
#include "analytics/backends/services.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/log/log_capture.h"
#include "base/reflect/fields.h"
#include "config/config_bindings.h"
#include "engine/device/device.h"
#include "engine/resources.h"
#include "engine/scene/frame_loop.h"
#include "framework/config_manager.h"
#include "framework/framework_bindings.h"
#include "framework/prefs/player_prefs.h"
#include "network/network_bindings.h"
#include "player/player_progress_manager.h"
#include "tests/support/temporary_folder.h"
#include "tests/support/test_context.h"

#include <benchmark/benchmark.h>

namespace velkor::analytics {
namespace {

struct Stream final : IDataStream {
  bool IsOn() const override { return true; }
  // The record is otherwise unused; DoNotOptimize keeps the compiler from treating the work of
  // building it as dead.
  void PutRecord(std::string record, Pending) override { benchmark::DoNotOptimize(record); }
};

/// What a feature waits for when it logs a spin with thirty details.
void LogSpin(benchmark::State& state) {
  LogCapture log;
  FrameLoop frames;
  TemporaryFolder folder;
  PlayerPrefs prefs(frames.Tasks());
  ConfigManager config(folder.Path(), prefs);
  Device device(frames, folder.Path());
  Resources resources;
  Stream stream;
  // Created after the objects that are bound to it by reference, so it is destroyed before them
  // and its services can't outlive what they use.
  Context::Pointer context = Context::Create(frames.Tasks());
  context->AddValueBinding(frames);
  context->AddValueBinding(prefs);
  context->AddValueBinding(config);
  context->AddValueBinding(device);
  context->AddValueBinding(resources);
  context->AddModule<FrameworkBindings>();
  context->AddModule<network::NetworkBindings>();
  context->AddModule<config::ConfigBindings>();
  context->AddModule<AnalyticsBindings>();
  Start(*context, [&](TestModule& module) {
    // Rebind has to come after the modules were added, as it replaces a binding of theirs. The
    // cast picks the interface, so the local object is bound as an IDataStream.
    module.Rebind<IDataStream>().To(static_cast<IDataStream&>(stream));
    module.Bind<IPlayerState>().To<player::PlayerProgressManager>();
  });
  auto& tracker = context->Get<IEventTracker>();

  for (auto _ : state) {
    // Filling the fields is inside the timed part on purpose of the measure: a feature pays for it
    // too.
    AWSBIEventDetails d;
    d.chipsDown = d.chipsUp = d.loyaltyUp = d.premiumUp = d.premiumSilverUp = d.premiumGoldUp = Decimal(1250);
    d.averegeBet = d.totalCoinsIn = d.spinsRemaining = d.sagaPercentageProgression = Decimal::FromUnits(1250, 2);
    d.gameName = d.chipBalanceChangeEvent = d.questInstanceId = d.consumableId = d.sagaZoneId = "LanternMoor";
    d.sagaNodeId = d.sagaDifficultyId = d.progressiveGameId = d.eventTriggeringOrigin = d.configInAppId = "Lantern2";
    d.betAmount = d.numSpinsThisSession = d.gameSpinMode = d.payTier = d.boosterMode = d.stars = 25;
    d.loyaltyLocked = d.isRecovery = d.isInSagaChallengeMode = d.retryFlag = false;
    tracker.LogEvent(BIEventsList::Spin, d);
    // Emptying the captured log is kept off the clock. Without it the lines would pile up over the
    // iterations.
    state.PauseTiming();
    log.Take();
    state.ResumeTiming();
  }
}
BENCHMARK(LogSpin)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace velkor::analytics
