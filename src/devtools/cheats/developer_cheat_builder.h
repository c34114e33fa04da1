#pragma once

#include "base/async/task_loop.h"
#include "base/random.h"
#include "base/reflect/inject.h"
#include "devtools/cheats/crash.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace velkor {
class Services;
}

namespace velkor::sequencer {
enum class EventActionPreset : int32_t;
}

namespace velkor::meta {
struct SagaNode;
}

namespace velkor::devtools {

class DeveloperCheat;
struct SagaNodeChange;

/// Registers the client's own developer cheats. They drive its services directly, without the server's cheat calls.
class DeveloperCheatBuilder {
 public:
  INJECT(DeveloperCheatBuilder(CoroutineRunner& runner, Services& services, DeveloperCheat& cheats))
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

  Services& services_;
  DeveloperCheat& cheats_;
  Crash crash_;
  Random random_;
  TaskScope tasks_;
};

}  // namespace velkor::devtools
