#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "config/i_asset_bundle_loader.h"
#include "framework/source.h"
#include "ui/forward.h"

namespace velkor::ui {

class ButtonActionsInitializer;
class ElementEventExecutor;

/// Takes a context from its loaded documents to its views. Nothing here throws: failures are logged and returned.
class ContextBuilder {
 public:
  using Dependencies =
      Uses<ButtonActionsInitializer, sequencer::CachedPrefabsModel, ElementEventExecutor, ISource<sequencer::InitData>,
           ISource<ElementConfig>*, ViewInstantiatorMap, sequencer::ViewPools>;

  INJECT(ContextBuilder(Dependencies services, CoroutineRunner& runner, const ContextConfigs& configs,
                        config::IAssetBundleLoader& bundles, ConfigurableViewBuilder& views,
                        InitializedSignal& initialized, Named<Logger, "OMBRANT"> log))
      : services_(services),
        runner_(runner),
        configs_(configs),
        bundles_(bundles),
        views_(views),
        initialized_(initialized),
        log_(log) {}

  /// All steps: the two below, the preloadable views, the buttons, the "Init" events, and the report to the
  /// `InitializedSignal`. Games, whose screens come after their state, take the steps themselves.
  Task<bool> CoBuild(config::AssetBundleLoadPriority priority);

  Task<bool> CoLoadBundles(config::AssetBundleLoadPriority priority);
  /// Once, before the first views are built: registers decorations and child elements, loads the templates that
  /// sequences name, and fills the pools.
  Task<bool> CoPrepare();

 private:
  Task<bool> CoBuildViews();
  void AddInstantiators();

  Dependencies services_;
  CoroutineRunner& runner_;
  const ContextConfigs& configs_;
  config::IAssetBundleLoader& bundles_;
  ConfigurableViewBuilder& views_;
  InitializedSignal& initialized_;
  Logger& log_;
};

}  // namespace velkor::ui
