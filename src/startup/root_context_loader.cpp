#include "startup/root_context_loader.h"

#include "config/assets/asset_manifest_loader.h"
#include "framework/i_loadable.h"
#include "sequencer/game_manifest_model.h"
#include "sequencer/preset_event_action_loader.h"

#include <exception>

namespace velkor::startup {

namespace {

Task<> CoLoadOne(ILoadable& service, std::exception_ptr& error) {
  try {
    co_await service.CoLoad();
  } catch (...) {
    error = std::current_exception();
  }
}

}  // namespace

/// `PostLoad` goes in this order.
std::vector<ILoadable*> RootContextLoader::FindServices() const {
  return {
      &services_.Get<config::AssetManifestLoader>(),
      &services_.Get<sequencer::PresetEventActionLoader>(),
      &services_.Get<sequencer::GameManifestModel>(),
  };
}

Task<> RootContextLoader::CoLoad() {
  const std::vector<ILoadable*> loadables = FindServices();
  std::exception_ptr error;
  TaskScope tasks(runner_);  // a restart that takes this one's place ends them with it
  std::vector<TaskHandle> loading;
  for (ILoadable* service : loadables) loading.push_back(tasks.Start(CoLoadOne(*service, error)));
  co_await CoAll(std::move(loading));
  if (error) std::rethrow_exception(error);
  for (ILoadable* service : loadables) service->PostLoad();
}

}  // namespace velkor::startup
