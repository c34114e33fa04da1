/*
 * Turns loaded documents into a working context: bundles are downloaded, templates and pools
 * prepared, views built, then buttons connected and the "Init" events run. CoBuild chains these
 * steps, and the later ones rely on the earlier ones. Its result also goes to the
 * InitializedSignal.
 */
#include "ui/elements/context_builder.h"

#include "base/log/log.h"
#include "sequencer/init_data.h"
#include "sequencer/playback/cached_prefabs_model.h"
#include "sequencer/views/view_pools.h"
#include "ui/elements/button_actions_initializer.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/element_config.h"
#include "ui/elements/element_event_executor.h"
#include "ui/elements/initialized_signal.h"
#include "ui/elements/views/configurable_view_builder.h"
#include "ui/elements/views/view_instantiator_map.h"

namespace velkor::ui {

Task<bool> ContextBuilder::CoBuild(config::AssetBundleLoadPriority priority) {
  bool success = false;
  try {
    // The && stops at the first step that returns false, so no views are built without their
    // bundles.
    success = co_await CoLoadBundles(priority) && co_await CoPrepare() && co_await CoBuildViews();
  } catch (...) {
    log_.Error(std::current_exception(), "Could not build a context.");
  }
  // Outside the try, so that the signal also hears of a step that failed or threw.
  initialized_.Report(success);
  co_return success;
}

Task<bool> ContextBuilder::CoLoadBundles(config::AssetBundleLoadPriority priority) {
  const std::vector<std::string> names = configs_.GetRequiredBundles();
  if (names.empty() || co_await bundles_.CoDownloadBundles(names, {.priority = priority})) co_return true;
  std::string list;
  for (const std::string& name : names) list += name + ", ";
  log_.Error("Failed loading bundles: {}", list);
  co_return false;
}

Task<bool> ContextBuilder::CoPrepare() {
  try {
    // Must come first: the pool templates below are resolved through the instantiator map that
    // this fills.
    AddInstantiators();
  } catch (...) {
    log_.Error(std::current_exception(), "Could not prepare the views.");
    co_return false;
  }
  auto& prefabs = services_.Get<sequencer::CachedPrefabsModel>();
  auto& pools = services_.Get<sequencer::ViewPools>();
  const auto& instantiators = services_.Get<ViewInstantiatorMap>();
  std::vector<TaskHandle> loading;
  for (const ContextConfigs::Config& config : configs_.GetAll()) {
    loading.push_back(prefabs.CachePrefabs(config->eventSequences));
    if (const auto* initable = dynamic_cast<const sequencer::OmbrantConfig*>(config.get())) {
      loading.push_back(prefabs.CachePrefabs(initable->initSequences));
    }
    for (const sequencer::ViewPoolConfig& pool : config->viewPools) {
      const config::AssetData prefab = instantiators.WithVariables(pool.prefab);
      loading.push_back(runner_.Start(pools.CoCreatePool(prefab, pool.poolSize, pool.autoExpand)));
    }
  }
  // The loads were started above and can overlap; pools and templates are waited for together,
  // before any view is built.
  co_await CoAll(std::move(loading));
  co_return true;
}

void ContextBuilder::AddInstantiators() {
  auto& instantiators = services_.Get<ViewInstantiatorMap>();
  for (const ContextConfigs::Config& config : configs_.GetAll()) {
    for (const auto& decoration : config->decorations) instantiators.Add(decoration);
    for (const auto& element : config->elements) instantiators.Add(sequencer::InstantiatableElement{element, nullptr});
  }
  const sequencer::InitData& initData = services_.Get<ISource<sequencer::InitData>>().Get();
  for (const sequencer::ExternalElement& page : initData.pages) instantiators.Add(page.element);
  for (const sequencer::ExternalElement& external : initData.externals) {
    // One bad external element is logged and skipped. An exception in the loops above leaves this
    // method instead and makes CoPrepare return false.
    try {
      instantiators.Add(external.element);
    } catch (...) {
      log_.Error(std::current_exception(), "Could not add an external element.");
    }
  }
}

Task<bool> ContextBuilder::CoBuildViews() {
  const bool success = co_await views_.CoBuildPreloadableViews();
  if (!success) {
    const bool isElement = services_.TryGet<ISource<ElementConfig>>();
    log_.Error("Error creating preloadable views for {} Context.", isElement ? "Element" : "Configurable");
  }
  // Runs even when some views failed, so that those that exist still get their buttons and events.
  // It can't move above the view building, since buttons are looked up by path.
  services_.Get<ButtonActionsInitializer>().Init();
  co_await services_.Get<ElementEventExecutor>().Init();
  co_return success;
}

}  // namespace velkor::ui
