/*
 * Takes a sub view from its action to the point where it can be shown. CoLoad tears down the old
 * root elements, turns the screen, lets CoExchangeBundles swap the asset bundles, then builds the
 * view and its root elements over several frames and waits in CoPrepare for the view's own report.
 * Progress is reported on the way, first for the bundles, then for the building. Failures leave as
 * exceptions.
 */
#include "ui/transitions/sub_view_loader.h"

#include "base/exceptions.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/draw/texture_loader.h"
#include "engine/scene/game_object.h"
#include "framework/loading_progress.h"
#include "sequencer/routing/game_manifest_model.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/navigation/i_context_sub_view.h"
#include "ui/navigation/i_root_elements.h"
#include "ui/navigation/i_view_controller.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/sound/sound_manager.h"
#include "ui/viewport/orientation_controller.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

using sequencer::EventAction;
using enum SubViewProgressState;

namespace {

// Appends what the list lacks and keeps its order: [a, b] with [b, c] gives [a, b, c].
void AddMissing(std::vector<std::string>& list, const std::vector<std::string>& more) {
  for (const std::string& bundle : more) {
    if (std::ranges::find(list, bundle) == list.end()) list.push_back(bundle);
  }
}

Task<bool> CoPrepare(Ref<ISubViewController> subView) {
  std::optional<bool> isSuccess;
  // Listens before the view starts preparing, so that a report made during PrepareView isn't
  // missed.
  const Subscription ready = subView->OnInitializationComplete().AddListener([&](bool result) { isSuccess = result; });
  const TaskHandle preparing = subView->PrepareView();
  // Tests whether a report has come, not what it says, so a report of failure ends the wait as
  // well. A view that vanishes or a task that fails leaves isSuccess empty, which counts as false.
  co_await Until([&] { return isSuccess || !subView || preparing.Outcome() == TaskOutcome::Failed; });
  co_return isSuccess.value_or(false);
}

}  // namespace

SubViewLoader::SubViewLoader(LoadingProgressModel& progress, IViewManager& views, IDialogQueueManager& dialogs,
                             IRootElements& rootElements, OrientationController& orientation,
                             const sequencer::GameManifestModel& games, config::IAssetBundleLoader& bundles,
                             SoundManager& sounds, const TextureLoader& textures)
    : progress_(progress),
      views_(views),
      dialogs_(dialogs),
      rootElements_(rootElements),
      orientation_(orientation),
      games_(games),
      bundles_(bundles),
      sounds_(sounds),
      textures_(textures) {}

Task<> SubViewLoader::CoLoad(ISubViewController& subView, const EventAction& action) {
  const Ref<ISubViewController> view = subView;
  // Called again after waits, since the view may be destroyed while this coroutine is suspended.
  const auto require = [&](bool isFine) {
    if (!isFine || !view) throw ConfigException(fmt::format("SubView [{}] failed to load", action.GetLoggingName()));
  };
  rootElements_.TransitionDestroy(action);
  const bool isGame = action.system == sequencer::EventActionSystem::Game;
  const auto game = isGame ? games_.GetFromConfigId(action) : nullptr;
  // Actions that aren't games, and games without a manifest entry, get landscape.
  orientation_.ChangeOrientation(game ? game->orientation : GameOrientation::Landscape);
  co_await CoExchangeBundles(subView, action);
  require(true);

  // Each part is built in a frame of its own, so that none takes long.
  co_await NextFrame();
  require(true);
  progress_.SetSubviewLoadingProgressState(BuildingView, 0);
  if (auto* hosted = view->Object().GetComponent<IContextSubView>()) co_await hosted->CoInitSubView();
  progress_.SetSubviewLoadingProgressState(BuildingView, 0.5f);
  co_await NextFrame();
  co_await rootElements_.TransitionCreate(action);
  progress_.SetSubviewLoadingProgressState(BuildingView, 1);
  require(true);

  // ViewManager::CreateBackground keeps a background that is already there, so successive views
  // can share one.
  view->UseDefaultBackground() ? views_.CreateBackground() : views_.DestroyBackground();
  require(co_await CoPrepare(view));
  co_await textures_.CoWaitUntilReady();
  require(true);
}

Task<> SubViewLoader::CoExchangeBundles(const ISubViewController& subView, const EventAction& action) {
  std::vector<std::string> needed;
  AddMissing(needed, subView.GetBundleDependencies());
  if (const auto game = games_.GetFromAction(action, true)) AddMissing(needed, game->requiredBundles);

  // Copied before needed is moved away. What dialogs, root elements and the loading screen still
  // use must be listed too, or it could be unloaded under them: needed {a} and queued dialogs {b}
  // keep both, yet a alone is downloaded.
  std::vector<std::string> inUse = needed;
  AddMissing(inUse, dialogs_.GetQueuedBundleDependencies());
  AddMissing(inUse, rootElements_.GetActiveBundleDependencies());
  AddMissing(inUse, views_.GetTransitionActiveBundleDependencies());
  bundles_.UnloadUnusedBundles(inUse, false);  // those that the start-up loaded as persistent stay, too
  sounds_.ClearSoundCache();

  progress_.SetSubviewLoadingProgressState(LoadingBundles, 0);
  const config::BundleOptions options{.priority = config::AssetBundleLoadPriority::ViewLoad};
  // With nothing needed the download is skipped, and progress still goes from 0 to 1.
  if (!needed.empty() && !co_await bundles_.CoDownloadBundles(std::move(needed), options)) {
    throw MissingBundleException(fmt::format("SubView [{}] failed to load its bundles", action.GetLoggingName()));
  }
  progress_.SetSubviewLoadingProgressState(LoadingBundles, 1);
}

}  // namespace velkor::ui
