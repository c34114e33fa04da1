/*
 * Loads, places and initialises a list of configured views, keeping the state of each in a
 * `PendingView`. The public builders fill such a list and hand it to `CoBuildAll`, which loads
 * everything at once and then repeats placing passes until no view moves forward. The entries
 * point into configurations and are themselves referred to by running tasks, so both must stay in
 * place until `CoBuildAll` is done. The preloadable build also sorts the elements into pages and
 * externals and publishes its outcome.
 */
#include "ui/elements/views/configurable_view_builder.h"

#include "base/log/log.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/element.h"
#include "ui/elements/views/view_instantiator_map.h"
#include "ui/elements/views/view_placer.h"

namespace velkor::ui {

using sequencer::ViewConfig;

// Loading sets `instantiate`; placing clears it and sets `object`. An entry with neither after
// loading has failed.
struct ConfigurableViewBuilder::PendingView {
  const ViewConfig* config;
  std::optional<Ref<GameObject>> parent = {};          // instead of the configured one
  ViewInstantiatorMap::Instantiator instantiate = {};  // set while it waits to be placed
  Ref<GameObject> object = {};
  bool isReady = false;

  Ref<Element> GetElement() const { return object ? object->GetComponent<Element>() : nullptr; }
};

Task<bool> ConfigurableViewBuilder::CoBuildPreloadableViews() {
  // A refused call returns before the flag is touched, so it neither ends the running build nor
  // publishes an outcome.
  if (isBuilding_ || !configs_.IsReady()) {
    log_.Error(isBuilding_ ? "Cannot build! Build already in progress." : "Cannot build before loading.");
    co_return false;
  }
  isBuilding_ = true;
  const Subscription building([this] { isBuilding_ = false; });
  const std::vector<ContextConfigs::Config> configs = configs_.GetAll();
  // Held for the whole build, because the entries point at the views inside it.
  const std::shared_ptr<const sequencer::InitData> initData = initData_.Share();

  std::vector<PendingView> views;
  for (const ContextConfigs::Config& config : configs) {
    for (const ViewConfig& view : config->views) views.push_back({&view});
  }
  // With 3 document views, 2 pages and 1 external, pages start at 3 and externals at 5; success
  // then depends on entries 0 to 4 only.
  const size_t firstPage = views.size(), firstExternal = firstPage + initData->pages.size();
  for (const sequencer::ExternalElement& page : initData->pages) views.push_back({&page.view});
  for (const sequencer::ExternalElement& external : initData->externals) views.push_back({&external.view});

  co_await CoBuildAll(views);
  const bool success = std::ranges::all_of(std::span(views).first(firstExternal), &PendingView::isReady);
  pages_.clear();
  externals_.clear();
  for (size_t i = firstPage; i < views.size(); ++i) {
    if (i < firstExternal) {
      // A failed page still takes its slot, so positions match the init data.
      pages_.push_back(views[i].GetElement());
    } else if (views[i].isReady) {
      externals_.push_back(views[i].GetElement());
    }
  }
  built_.Publish(success);
  co_return success;
}

Task<bool> ConfigurableViewBuilder::CoBuild(std::vector<ViewConfig> views) {
  std::vector<PendingView> pending;
  for (const ViewConfig& view : views) pending.push_back({&view});
  co_return co_await CoBuildAll(pending);
}

Task<GameObject*> ConfigurableViewBuilder::CoBuildView(ViewConfig view, Ref<GameObject> parent) {
  std::vector<PendingView> pending{{&view, parent}};
  co_return co_await CoBuildAll(pending) ? pending.front().object.Get() : nullptr;
}

Task<bool> ConfigurableViewBuilder::CoBuildAll(std::vector<PendingView>& views) {
  TaskScope tasks(runner_);
  std::vector<TaskHandle> running;
  for (PendingView& view : views) running.push_back(tasks.Start(CoLoad(view)));
  co_await CoAll(std::exchange(running, {}));

  // A parent may come later in the list, or be a view of a child element that is still being built.
  for (bool hasProgressed = true; hasProgressed;) {
    hasProgressed = false;
    for (PendingView& view : views) {
      // A view whose parent comes later in the list fails here in the first pass and is placed in
      // the next one, when the parent can be found.
      if (!TryPlace(view)) continue;
      hasProgressed = true;
      if (!view.isReady) running.push_back(tasks.Start(CoInitialize(view)));
    }
    if (hasProgressed || running.empty()) continue;
    // The child elements are awaited only when nothing more can be placed. Their own views may be
    // the missing parents, so another pass follows.
    co_await CoAll(std::exchange(running, {}));
    hasProgressed = true;
  }

  for (const PendingView& view : views) {
    const ViewConfig& config = *view.config;
    // A template still unused here means that no pass found the parent.
    if (view.instantiate) log_.Error("Can't find parent: {}", config.parent);
    if (!view.isReady) log_.Error("Could not create view '{}'.", config.id.empty() ? config.gameObjectName : config.id);
  }
  co_return std::ranges::all_of(views, &PendingView::isReady);
}

Task<> ConfigurableViewBuilder::CoLoad(PendingView& view) {
  try {
    view.instantiate = co_await instantiators_.CoGetInstantiator(view.config->instantiatableId);
  } catch (...) {
    log_.Error(MessageOf(std::current_exception()));
  }
  if (!view.instantiate) {
    log_.Error("Could not instantiate view with instantiatable id '{}'.", view.config->instantiatableId);
  }
}

bool ConfigurableViewBuilder::TryPlace(PendingView& view) {
  if (!view.instantiate) return false;
  GameObject* parent = view.parent ? view.parent->Get() : placer_.FindParent(*view.config);
  if (!parent) return false;
  try {
    // Emptied before the call, so a view that throws while it is made or placed isn't tried again
    // in the next pass.
    view.object = std::exchange(view.instantiate, nullptr)(*parent);
    placer_.PlaceView(*view.object, *view.config);
    // A decoration is finished once placed; an element only when `CoInitialize` has built it.
    view.isReady = !view.GetElement();
    return true;
  } catch (...) {
    log_.Error(MessageOf(std::current_exception()));
    if (view.object) view.object->Destroy();
    return false;
  }
}

Task<> ConfigurableViewBuilder::CoInitialize(PendingView& view) {
  view.isReady = co_await view.GetElement()->CoBuild();
}

// An empty id is looked up like any other; only the message differs when it is missing.
const sequencer::InitSettingConfig& GetInitSetting(const sequencer::OmbrantConfig& config, std::string_view id) {
  if (const auto* setting = config.initSettings.Find(id)) return *setting;
  if (id.empty()) throw ConfigException("No DefaultInitSetting found.");
  throw ConfigException(fmt::format("Could not find InitSetting with id '{}'.", id));
}

// The check for screens runs per listed id, so a setting that lists none gives an empty list even
// without screen configurations.
std::vector<ViewConfig> GetScreenViews(const OrderedMap<std::string, sequencer::ScreenConfig>& screens,
                                       const sequencer::InitSettingConfig& setting) {
  std::vector<ViewConfig> views;
  for (const std::string& id : setting.screenIds) {
    if (screens.Size() == 0) throw ConfigException("Screens was null.");
    const sequencer::ScreenConfig* screen = screens.Find(id);
    if (!screen) throw ConfigException(fmt::format("Could not find Screen with id '{}'.", id));
    views.insert(views.end(), screen->views.begin(), screen->views.end());
  }
  return views;
}

}  // namespace velkor::ui
