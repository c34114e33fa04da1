/*
 * Starts every registered loadable service at once, waits for all of them, and only then runs
 * their second step.
 */
#include "startup/root_context_loader.h"

#include "framework/feature_registry.h"
#include "framework/i_loadable.h"

#include <exception>

namespace velkor::startup {

namespace {

// Keeps a failure instead of letting it out, so the other loads still finish. If several fail, the
// last one is reported.
Task<> CoLoadOne(ILoadable& service, std::exception_ptr& error) {
  try {
    co_await service.CoLoad();
  } catch (...) {
    error = std::current_exception();
  }
}

}  // namespace

Task<> RootContextLoader::CoLoad() {
  std::vector<ILoadable*> loadables;
  for (const auto find : services_.Get<FeatureRegistry>().Loadables())
    loadables.push_back(&find(services_.Container()));
  std::exception_ptr error;
  TaskScope tasks(runner_);  // a restart that takes this one's place ends them with it
  std::vector<TaskHandle> loading;
  for (ILoadable* service : loadables) loading.push_back(tasks.Start(CoLoadOne(*service, error)));
  co_await CoAll(std::move(loading));
  if (error) std::rethrow_exception(error);
  // Reached only when no load failed.
  for (ILoadable* service : loadables) service->PostLoad();
}

}  // namespace velkor::startup
