#pragma once

#include "base/async/signal.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "sequencer/ombr_config.h"
#include "ui/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

class ViewPlacer;

/// Turns configured views into scene objects. All templates and documents load at the same time; then the views are
/// placed in the order of the list, each after its parent, and child elements are built.
///
/// A view that can't be made is logged, and fails the build unless it is an external element; the others are still
/// placed. Nothing here throws.
class ConfigurableViewBuilder {
 public:
  INJECT(ConfigurableViewBuilder(CoroutineRunner& runner, const ContextConfigs& configs,
                                 const ISource<sequencer::InitData>& initData, ViewInstantiatorMap& instantiators,
                                 ViewPlacer& placer, Named<Logger, "OMBRANT"> log))
      : runner_(runner),
        configs_(configs),
        initData_(initData),
        instantiators_(instantiators),
        placer_(placer),
        log_(log) {}

  /// The "Views" of the context's documents, then its pages and external elements.
  Task<bool> CoBuildPreloadableViews();
  /// The outcome of that build; later listeners get it at once.
  ReadOnlySignal<bool>& PreloadableViewsBuiltSignal() { return built_; }

  /// Any other views, such as a game's screens.
  Task<bool> CoBuild(std::vector<sequencer::ViewConfig> views);
  /// One view below an object of the caller's choice. Null when it fails.
  Task<GameObject*> CoBuildView(sequencer::ViewConfig view, Ref<GameObject> parent);

  // In the order of the init data, once the preloadable views are built. Externals that failed are left out.
  const std::vector<Ref<Element>>& Pages() const { return pages_; }
  const std::vector<Ref<Element>>& Externals() const { return externals_; }

 private:
  struct PendingView;

  Task<bool> CoBuildAll(std::vector<PendingView>& views);
  Task<> CoLoad(PendingView& view);
  bool TryPlace(PendingView& view);
  static Task<> CoInitialize(PendingView& view);

  CoroutineRunner& runner_;
  const ContextConfigs& configs_;
  const ISource<sequencer::InitData>& initData_;
  ViewInstantiatorMap& instantiators_;
  ViewPlacer& placer_;
  Logger& log_;
  std::vector<Ref<Element>> pages_, externals_;
  bool isBuilding_ = false;
  Signal<bool> built_;
};

/// Throws a `ConfigException` when there is no such setting.
const sequencer::InitSettingConfig& GetInitSetting(const sequencer::OmbrantConfig& config, std::string_view id);
/// The views of the screens that the setting lists, in its order. Throws for a screen that doesn't exist.
std::vector<sequencer::ViewConfig> GetScreenViews(const OrderedMap<std::string, sequencer::ScreenConfig>& screens,
                                                  const sequencer::InitSettingConfig& setting);

}  // namespace velkor::ui
