/*
 * Replaces one sub view by another behind a loading screen. Transition starts CoTransition, which
 * covers the screen, destroys the old view, runs the caller's load step and starts CoBuild; the
 * new view is shown once the loading screen has gone. A reroute that arrives meanwhile runs beside
 * it in CoReroute and takes over the building. The two coroutines meet through isTransitioning_,
 * isCovered_, isRerouted_ and transitions_.
 */
#include "ui/navigation/main_controller.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/nine_point_anchor.h"
#include "ui/viewport/orientation_controller.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace velkor::ui {

using sequencer::EventAction;
using sequencer::EventActionSystem;
using sequencer::TransitionData;

// Shared with the callbacks of the loading screen, so that one that comes late still writes to a
// live object.
struct MainController::Loader {
  bool isReady = false, isComplete = false;
};

MainController::MainController(CoroutineRunner& runner, Services& services, EventManager& events,
                               LoadingProgressModel& progress, IViewManager& views, IMainView& mainView,
                               ViewLockerManager& locker, OrientationController& orientation,
                               const sequencer::GameManifestModel& games, config::IAssetBundleLoader& bundles,
                               Named<Logger, "VIEW"> log)
    : services_(services),
      events_(events),
      progress_(progress),
      views_(views),
      mainView_(mainView),
      locker_(locker),
      orientation_(orientation),
      games_(games),
      bundles_(bundles),
      log_(log),
      tasks_(runner) {}

MainController::~MainController() = default;

ISubViewController* MainController::GetSubview() const {
  return subView_ ? subView_->GetComponent<ISubViewController>() : nullptr;
}

const EventAction* MainController::GetCurrentAction() const {
  return backStack_.empty() ? nullptr : &backStack_.back();
}

// Takes two entries off: with [Lobby, Game] it returns Lobby and leaves the stack empty, and the
// transition to Lobby pushes it again. With fewer than two entries the stack stays as it is.
std::optional<EventAction> MainController::PopPreviousAction() {
  if (backStack_.size() < 2) return std::nullopt;
  backStack_.pop_back();
  EventAction previous = std::move(backStack_.back());
  backStack_.pop_back();
  return previous;
}

// Asks the back stack and not the view object, so this is true as soon as the build of that screen
// has begun.
bool MainController::SubViewCurrentlyLoaded(const EventAction& action) const {
  return !backStack_.empty() && backStack_.back().Matches(action, false);
}

TaskHandle MainController::Transition(const EventAction& action, const TransitionData& transition,
                                      std::function<TaskHandle()> load) {
  if (!isTransitioning_) return tasks_.Start(CoTransition(action, transition, std::move(load)));
  if (action.isReroute) return tasks_.Start(CoReroute(action, std::move(load)));
  log_.Warn("Got a Transition message while transitioning, but not a reroute. Aborting!");
  return {};
}

// The arguments are taken by value because the coroutine outlives the call that passed them.
Task<> MainController::CoTransition(EventAction action, TransitionData transition, std::function<TaskHandle()> load) {
  Subscription lock = locker_.Lock(LockerResponsible::Transition);
  isTransitioning_ = true;
  isCovered_ = isRerouted_ = false;
  ++transitions_;
  Subscription end([this] { isTransitioning_ = false; });
  const auto loader = std::make_shared<Loader>();
  co_await CoCover(std::move(transition), loader);
  DestroySubView();
  // Set only after the old view has gone. A waiting reroute builds as soon as it sees this, and a
  // later DestroySubView here would take its new view away.
  isCovered_ = true;
  if (load) co_await load();
  // A reroute that came during the cover or the load step builds its own destination, which this
  // one must not replace.
  if (!isRerouted_) Build(action);
  // The listener set in CoBuild ends the loading screen. After an ExpectedReroute nothing has been
  // built here, so this waits until the view of the reroute has done so.
  co_await Until([&loader] { return loader->isComplete; });
  mainView_.ShowMainViewHudItems();
  // Both end before ShowSubView, so that the view's hooks run unlocked and may already ask for the
  // next transition.
  lock.End();
  end.End();
  ShowSubView();
}

/// Takes the old sub view away, behind a loading screen.
Task<> MainController::CoCover(TransitionData transition, std::shared_ptr<Loader> loader) {
  progress_.SetSubviewLoadingProgressState(SubViewProgressState::ClearingView, 0);
  if (ISubViewController* old = GetSubview()) old->OnViewWillDisappear();
  mainView_.MainViewHide().Dispatch();
  co_await mainView_.HideMainViewHudItems();
  // Looked up again, because the view may have gone while the HUD items were hiding.
  if (ISubViewController* old = GetSubview()) co_await old->PlayClosingAnimation();
  progress_.SetSubviewLoadingProgressState(SubViewProgressState::ClearingView, 1);
  views_.StartSystemLoader(transition, {.readyToLoad = [loader] { loader->isReady = true; },
                                        .waitingForLoad = {},
                                        .completion = [loader] { loader->isComplete = true; }});
  co_await Until([&loader] { return loader->isReady; });
}

/// The running transition goes on to wait for its loading screen, which goes when the new destination stands.
Task<> MainController::CoReroute(EventAction action, std::function<TaskHandle()> load) {
  log_.Info("REROUTE DETECTED! {}", action.GetLoggingName());
  // Set before the first wait, so that CoTransition skips its own Build even while this load step
  // is running.
  isRerouted_ = true;
  if (load) co_await load();
  // The load step may finish while the old view is still visible, and Build would destroy it
  // before anything covers it.
  co_await Until([this] { return isCovered_; });
  Build(action);
  // If transition 3 ends and 4 begins between two checks, isTransitioning_ is true again, but
  // transitions_ is 4 and mine is 3, so the wait still ends.
  co_await Until([this, mine = transitions_] { return !isTransitioning_ || transitions_ != mine; });
}

/// The latest destination counts. What was being built for an earlier one goes.
void MainController::Build(const EventAction& action) {
  if (action.system == EventActionSystem::ExpectedReroute) return;  // the real one comes with a reroute
  // Stopped first, or the earlier build could resume later and put its own object into subView_.
  building_.Stop();
  DestroySubView();
  building_ = tasks_.Start(CoBuild(action));
}

Task<> MainController::CoBuild(EventAction action) {
  // Done before the view exists, so that GetCurrentAction names the new destination to code that
  // asks while it is being made.
  Remember(action);
  events_.subViewLoadSignal.Dispatch();
  progress_.SetSubviewLoadingProgressState(SubViewProgressState::LoadingData, 0);
  GameObject* object = co_await services_.Get<sequencer::IActionRouter>().CoInitSubView(action);
  if (!object) throw ConfigException("NULL Subview Gameobject " + action.systemType);
  // Stored before the controller is checked, so that DestroySubView can still remove the object if
  // the exception below ends the build.
  subView_ = object;
  object->SetParent(&mainView_.ViewAnchors().GetAnchor(AnchorLocation::MiddleCenter), false);
  ISubViewController* subView = GetSubview();
  if (!subView) throw ConfigException(fmt::format("SubView [{}] failed to load", action.GetLoggingName()));
  progress_.SetSubviewLoadingProgressState(SubViewProgressState::LoadingData, 1);

  const auto game = action.system == EventActionSystem::Game ? games_.GetFromConfigId(action.actionId) : nullptr;
  orientation_.ChangeOrientation(game ? game->orientation : GameOrientation::Landscape);
  std::vector<std::string> bundles = subView->GetBundleDependencies();
  if (game) bundles.insert(bundles.end(), game->requiredBundles.begin(), game->requiredBundles.end());
  // Needs the list before the download below moves it away.
  bundles_.UnloadUnusedBundles(bundles, false);
  progress_.SetSubviewLoadingProgressState(SubViewProgressState::LoadingBundles, 0);
  if (!bundles.empty()) {
    co_await bundles_.CoDownloadBundles(std::move(bundles), {.priority = config::AssetBundleLoadPriority::ViewLoad});
  }
  progress_.SetSubviewLoadingProgressState(SubViewProgressState::LoadingBundles, 1);
  progress_.SetSubviewLoadingProgressState(SubViewProgressState::BuildingView, 1);

  if (subView->UseDefaultBackground()) {
    views_.CreateBackground();
  } else {
    views_.DestroyBackground();
  }
  // Listens before PrepareView is called, since a view may complete its initialization in there;
  // the loading screen would stay if the signal were missed.
  ready_ = subView->OnInitializationComplete().AddListener([this](bool) {
    views_.EndLoader();
    if (ISubViewController* loaded = GetSubview()) events_.subViewLoadedSignal.Dispatch(*loaded);
  });
  co_await subView->PrepareView();
}

/// A screen that the player has been to already is the end of the way back, not a part of it twice.
void MainController::Remember(const EventAction& action) {
  const auto same = std::find_if(backStack_.rbegin(), backStack_.rend(),
                                 [&action](const EventAction& earlier) { return earlier.Matches(action, false); });
  // For [Lobby, Map, Game] and a new Map, same.base() points behind the match, at Game, and
  // std::prev steps back to Map. Both are erased and Map is pushed, which leaves [Lobby, Map].
  if (same != backStack_.rend()) backStack_.erase(std::prev(same.base()), backStack_.end());
  backStack_.push_back(action);
}

void MainController::ShowSubView() {
  ISubViewController* subView = GetSubview();
  if (!subView) {
    log_.Warn("ShowSubView: SubView is null");
    return;
  }
  subView->OnViewWillAppear();
  subView->Object().SetActive(true);
  subView->OnViewDidAppear();
  // Not awaited: the transition is over while the opening animation still plays.
  tasks_.Start(CoOpen(subView_));
}

Task<> MainController::CoOpen(Ref<GameObject> opened) {
  co_await GetSubview()->PlayOpeningAnimation();
  // Another transition may have replaced the view during the animation, and its successor must not
  // get this view's hook and signal.
  if (!opened || opened != subView_) co_return;
  GetSubview()->OnViewOpeningAnimationPlayComplete();
  events_.subViewOpenedSignal.Dispatch(*GetSubview());
}

void MainController::DestroySubView() {
  // Ended first, so that the view that goes can no longer end a loading screen meant for the next
  // one.
  ready_.End();
  if (ISubViewController* old = GetSubview()) {
    // A controller also removes what it keeps outside its object. An object without one, as a
    // failed build leaves it, is destroyed directly.
    old->DestroyView();
  } else if (subView_) {
    subView_->Destroy();
  }
  subView_ = nullptr;
}

}  // namespace velkor::ui
