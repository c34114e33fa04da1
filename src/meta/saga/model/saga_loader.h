#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "meta/forward.h"
#include "social/auth/i_saga_progress.h"

namespace velkor::meta {

struct SagaDocuments;

/// Loads the saga's documents and the player's progress at every start. What can't be loaded is left out. Without the
/// map there is no saga, so each new screen tries again to load it.
class SagaLoader final : public ILoadable, public social::ISagaProgress {
 public:
  INJECT(SagaLoader(CoroutineRunner& runner, ConfigManager& app, config::ConfigsMap& configs,
                    config::IYendraConfigLoader& documents, EventManager& events, SagaMap& map,
                    SagaApiController& api));

  Task<> CoLoad() override;
  void PostLoad() override;
  TaskHandle FetchAllZoneState() override;
  /// Before the load: as in an edition without the saga.
  void Disable() { isEnabled_ = false; }

 private:
  Task<> CoLoadSaga();
  Task<> CoRetry();
  Task<SagaDocuments> CoLoadDocuments();

  bool isEnabled_;
  config::ConfigsMap& configs_;
  config::IYendraConfigLoader& documents_;
  EventManager& events_;
  SagaMap& map_;
  SagaApiController& api_;
  TaskScope tasks_;
  Subscription nextScreen_;
};

}  // namespace velkor::meta
