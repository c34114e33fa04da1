/*
 * Declares a builder that works on a DeveloperCheat it is given and draws on a wide bundle of
 * client services. Init is its one public step besides construction; the tab methods, the mini map
 * helpers and the coroutines behind them are private.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/random.h"
#include "base/reflect/inject.h"
#include "devtools/cheats/crash.h"
#include "devtools/forward.h"

#include <string>
#include <utility>
#include <vector>

namespace velkor::devtools {

class DeveloperCheat;
class SagaCheats;
// Only declared here, which is enough for the signatures below. Code that defines or calls
// DrawNodeChanges needs the full type from saga_cheats.h.
struct SagaNodeChange;

/// Registers the client's own developer cheats. They drive its services directly, without the server's cheat calls.
class DeveloperCheatBuilder {
 public:
  using Dependencies =
      Uses<network::AwardInfoUtils, ui::ClientConfigLoader, sequencer::EventSequenceMetaModel,
           meta::FelganDrawPackagesMetaModel, sequencer::IActionRouter, ui::IDialogQueueManager,
           ui::IFelganDialogDisplayer, platform::ILocalNotificationScheduler, ui::IMainController,
           config::IYendraConfigLoader, PlayerPrefs, meta::PurchaseBonusController, QuestsCheatApiController,
           SagaCheats, meta::SagaMap, meta::SagaMapMetaModel, ServerTime, meta::TriggeredOfferController>;

  INJECT(DeveloperCheatBuilder(CoroutineRunner& runner, Dependencies services, DeveloperCheat& cheats))
      : services_(services), cheats_(cheats), tasks_(runner) {}

  void Init();

 private:
  void AddDeveloperTab();
  void AddSagaTab();
  void AddOfferTabs();
  void AddPurchaseBonusTab();
  void AddTestTab();
  void AddBoosterStoreTab();

  std::pair<SagaNodeChange, SagaNodeChange> DrawNodeChanges(const meta::SagaNode& a, const meta::SagaNode& b);
  void ShowMiniMap(const SagaNodeChange& a, const SagaNodeChange& b);
  Task<> CoWalkMiniMap(meta::SagaNode start);
  Task<> CoCloseDialog();
  Task<> CoCloseDialogAndRunAction(sequencer::EventActionPreset preset);
  Task<> CoParseTestDialog();

  Dependencies services_;
  // Not owned, so it must outlive the builder.
  DeveloperCheat& cheats_;
  Crash crash_;
  Random random_;
  // Declared last and so destroyed first, while the members that its coroutines may use still
  // exist.
  TaskScope tasks_;
};

}  // namespace velkor::devtools
