/*
 * Changes screens with two tasks that meet through flags. CoTransition closes the old sub view,
 * runs the loading screen and shows the result, while CoReachDestination waits for isCovered_ and
 * then loads and fills the new sub view. OnSubViewLoaded sets hasArrived_ and ends the loader,
 * which lets the first task finish. A reroute or a failure swaps only the second task, so the
 * screen stays covered meanwhile. The back stack records the opened actions, and going back sends
 * its second last entry through the router like any other action.
 */
#include "ui/transitions/main_controller.h"

#include "analytics/events/event_action_context.h"
#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/documents/yendra_manifest_loader.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "framework/loading_progress.h"
#include "network/transport/network_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/alerts/i_alert_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_context_sub_view.h"
#include "ui/navigation/i_root_elements.h"
#include "ui/navigation/i_view_manager.h"
#include "ui/sound/sound_manager.h"
#include "ui/transitions/sub_view_loader.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/nine_point_anchor.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <utility>

namespace velkor::ui {

using sequencer::EventAction;
using sequencer::EventActionSystem;
using sequencer::TransitionData;
using sequencer::TransitionType;
using enum SubViewProgressState;

MainController::MainController(CoroutineRunner& runner, Dependencies services, EventManager& events,
                               LoadingProgressModel& progress, IViewManager& views, IMainView& mainView,
                               IDialogQueueManager& dialogs, IRootElements& rootElements, SubViewLoader& loader,
                               Lazy<sequencer::IActionRouter> router, Named<Logger, "VIEW"> log)
    : services_(services),
      events_(events),
      progress_(progress),
      views_(views),
      mainView_(mainView),
      dialogs_(dialogs),
      rootElements_(rootElements),
      loader_(loader),
      router_(router),
      log_(log),
      tasks_(runner) {
  subscriptions_ += events.transitionToPreviousSignal.AddListener([this] { TransitionToPrevious(); });
  subscriptions_ += events.transitionSignal.AddListener(
      [this](const EventAction& action, const TransitionData& transition) { DefaultTransition(action, transition); });
}

ISubViewController* MainController::GetSubview() const {
  return subView_ ? subView_->GetComponent<ISubViewController>() : nullptr;
}

const EventAction* MainController::GetCurrentAction() const {
  return backStack_.empty() ? nullptr : &backStack_.back();
}

bool MainController::SubViewCurrentlyLoaded(const EventAction& action) const {
  return !backStack_.empty() && backStack_.back().Matches(action, false);
}

// Removes the current entry as well as the one it returns, because opening that one pushes it
// again: [home, slot, bonus] returns slot and leaves [home].
std::optional<EventAction> MainController::PopPreviousAction() {
  if (backStack_.size() < 2) {
    log_.Error("Unable to pop SubView from stack: No SubViews in stack.");
    return std::nullopt;
  }
  backStack_.pop_back();
  EventAction previous = std::move(backStack_.back());
  backStack_.pop_back();
  return previous;
}

/// Returning to a screen that is on the stack removes everything above it.
void MainController::Push(const EventAction& action) {
  const auto same = std::find_if(backStack_.rbegin(), backStack_.rend(),
                                 [&action](const EventAction& earlier) { return earlier.Matches(action, false); });
  // The base of a reverse iterator lies one past its element, so std::prev yields the match
  // itself. The match goes too and is pushed anew: opening B on [A, B, C] leaves [A, B].
  if (same != backStack_.rend()) backStack_.erase(std::prev(same.base()), backStack_.end());
  backStack_.push_back(action);
  backStack_.back().isReroute = false;  // going back to it later is an ordinary transition
}

void MainController::TransitionToPrevious() {
  if (isTransitioning_) return;
  services_.Get<SoundManager>().PlaySoundEffect({"main", SoundList::SFX_back_button}, {.volume = 0.5f});
  // The main view's override gets the press first, and only when it declines does the screen go
  // back.
  if (!mainView_.TryActivateBackButtonOverride()) PreviousTransitionHelper();
}

/// The previous screen may refuse to open, such as the wallet while the server can't list it. The next try skips it.
void MainController::PreviousTransitionHelper() {
  if (backStack_.size() < 2) return;
  // The first try leaves the stack alone. On a second try [home, wallet, slot] becomes [home,
  // slot] and home is opened. With two entries nothing is dropped, so one to return to remains.
  if (std::exchange(hasTriedPrevious_, true) && backStack_.size() > 2) backStack_.erase(backStack_.end() - 2);
  // CoReroute compares with this to notice that the way back leads to the screen just left.
  left_ = backStack_.back();
  const EventAction& previous = backStack_[backStack_.size() - 2];
  router_->StartAction(previous.WithTriggeringContext(
      std::make_shared<analytics::EventActionContext>(backStack_.back().GetLoggingName())));
}

/// Documents that have changed are fetched while the screen is covered. Without a network the cached ones serve, so
/// that the offline slot can open.
void MainController::DefaultTransition(const EventAction& action, const TransitionData& transition) {
  // The function runs later, in CoReachDestination, so the network is checked once the screen is
  // covered and not when the transition is requested.
  Transition(action, transition, [this] {
    if (!services_.Get<network::NetworkManager>().IsReachable()) return TaskHandle();
    return services_.Get<config::YendraManifestLoader>().TryManualRefresh(
        [this] { return events_.refreshedManifest.Dispatch(); });
  });
}

TaskHandle MainController::Transition(const EventAction& action, const TransitionData& transition, Load load) {
  if (isTransitioning_ && !action.isReroute) {
    log_.Info("Got a Transition message while transitioning, but not a reroute. Aborting!");
    return {};
  }
  if (isTransitioning_) log_.Info("REROUTE DETECTED! {}", action.GetLoggingName());
  SetDestination(action, std::move(load));
  // A reroute needs no more than the new destination set above: the covering task keeps running,
  // and the caller gets its handle. Otherwise the flag is set before the task starts, so that a
  // transition requested from inside it is turned away.
  if (std::exchange(isTransitioning_, true)) return transition_;
  log_.Debug("SetIsTransitioning to [True]");
  TransitionData data = transition;
  data.targetAction = action;
  return transition_ = tasks_.Start(CoTransition(std::move(data)));
}

Task<> MainController::CoTransition(TransitionData transition) {
  progress_.SetSubviewLoadingProgressState(ClearingView, 0);
  Subscription lock = services_.Get<ViewLockerManager>().Lock(LockerResponsible::Transition);
  // An error while the old screen closes is only logged, so that it can't keep the new one from
  // opening.
  try {
    co_await CoCloseSubView();
  } catch (const std::exception& error) {
    log_.Error(error, "The sub view failed to close:");
  }
  progress_.SetSubviewLoadingProgressState(ClearingView, 1);
  // A new destination may be set while the loader leaves. That clears hasArrived_, and the loop
  // covers the screen again until a destination has been reached.
  co_await CoRunLoader(transition);
  while (!hasArrived_) co_await CoRunLoader({.type = TransitionType::Menu});  // rerouted while it was leaving

  if (std::exchange(hasFailed_, false)) ShowLoadFailure(services_.Get<ILegacyDialogFactory>());
  dialogsHeldBack_.End();
  mainView_.ShowMainViewHudItems();
  lock.End();
  // Cleared before ShowSubView, so that the callbacks of the new screen can start a transition of
  // their own.
  isTransitioning_ = false;
  log_.Debug("SetIsTransitioning to [False]");
  ShowSubView();
}

/// The first screen may be left while it still opens.
Task<> MainController::CoCloseSubView() {
  if (views_.ArrivedAtLobbyOnce() || subView_) {
    dialogsHeldBack_ = dialogs_.SuppressDialogsUnderPriority(DialogsHeldBackBy::ScreenChange);
    services_.Get<IAlertManager>().DismissAlert();
    dialogs_.DismissAllDialogs();
    services_.Get<config::IAssetBundleLoader>().CancelBundleDownloads();
    if (ISubViewController* old = GetSubview()) old->OnViewWillDisappear();
  }
  mainView_.MainViewHide().Dispatch();
  mainView_.HideMainViewHudItems();  // goes on while the screen is covered
  rootElements_.Outro();
  co_await NextFrame();  // the HUD asks the sub view as it begins
  // Looked up again, because the sub view may have gone during the frame's wait.
  if (ISubViewController* old = GetSubview()) co_await old->PlayClosingAnimation();
}

/// Ends when the loading screen has come and gone.
Task<> MainController::CoRunLoader(TransitionData transition) {
  struct LoadStatus {
    bool readyToLoad = false, loadComplete = false;
  };
  // Shared with the callbacks, so that one that fires after this coroutine has been stopped still
  // writes to valid memory.
  const auto status = std::make_shared<LoadStatus>();
  views_.StartSystemLoader(transition, {.readyToLoad = [status] { status->readyToLoad = true; },
                                        .waitingForLoad = {},
                                        .completion = [status] { status->loadComplete = true; }});
  co_await Until([&status] { return status->readyToLoad; });
  co_await rootElements_.FastForwardOutro();
  DestroySubView();
  // Releases CoReachDestination, which waits for this flag before it builds anything.
  isCovered_ = true;
  co_await Until([&status] { return status->loadComplete; });
  isCovered_ = false;
}

void MainController::ShowSubView() {
  const Ref<ISubViewController> subView = GetSubview();
  if (!subView) return log_.Warn("ShowSubView: SubView is null");
  subView->OnViewWillAppear();
  subView->Object().SetActive(true);
  subView->OnViewDidAppear();
  // A task of its own, so that the transition can end while the animation still plays.
  tasks_.Start(CoPlaySubViewOpeningAnimation(subView));
}

Task<> MainController::CoPlaySubViewOpeningAnimation(Ref<ISubViewController> opened) {
  co_await CoAll({rootElements_.Intro(), opened->PlayOpeningAnimation()});
  // Another transition may destroy the sub view during the animation, and the first callback may
  // do so as well, hence the two checks.
  if (opened) opened->OnViewOpeningAnimationPlayComplete();
  if (opened) events_.subViewOpenedSignal.Dispatch(*opened);
}

void MainController::SetDestination(const EventAction& action, Load load) {
  hasArrived_ = hasTriedPrevious_ = hasFailed_ = false;
  // An expected reroute has no screen of its own, so GetDestination returns null until the real
  // destination is set.
  destination_ = action.system == EventActionSystem::ExpectedReroute ? std::nullopt : std::optional(action);
  // Stops the task that was building the former destination, so that two of them never write to
  // subView_.
  reaching_.Stop();
  reaching_ = tasks_.Start(CoReachDestination(action, std::move(load)));
}

Task<> MainController::CoReachDestination(EventAction action, Load load) {
  co_await NextFrame();  // the destination that this one replaces may still be on the call stack
  co_await Until([this] { return isCovered_; });
  // Clears away what a replaced destination had already built.
  DestroySubView();
  try {
    if (load) co_await load();
    // For an expected reroute only the load runs, and the screen stays covered until another
    // destination is set.
    if (action.system != EventActionSystem::ExpectedReroute) co_await CoPushSubView(action);
  } catch (const std::exception&) {
    Fail(action, std::current_exception());
  }
}

Task<> MainController::CoPushSubView(EventAction action) {
  // Pushed before the sub view exists, so that GetCurrentAction already names the new screen while
  // it loads. Fail takes the entry off again.
  Push(action);
  events_.subViewLoadSignal.Dispatch();
  subView_ = co_await router_->CoInitSubView(action);
  if (!subView_) throw ConfigException("NULL Subview Gameobject " + action.systemType);
  subView_->SetParent(&mainView_.ViewAnchors().GetAnchor(AnchorLocation::MiddleCenter), false);
  subView_->SetLocalPosition({});

  if (auto* hosted = subView_->GetComponent<IContextSubView>()) {
    progress_.SetSubviewLoadingProgressState(LoadingData, 0);
    hosted->StartContext();
    co_await hosted->CoLoadData(action);
    progress_.SetSubviewLoadingProgressState(LoadingData, 1);
    // The reroute sets a destination of its own, so the steps below, which would uncover the
    // screen, are skipped.
    if (hosted->ShouldReroute()) co_return co_await CoReroute(*hosted);
  }
  ISubViewController* subView = GetSubview();
  if (!subView) throw ConfigException(fmt::format("SubView [{}] failed to load", action.GetLoggingName()));
  co_await loader_.CoLoad(*subView, action);
  OnSubViewLoaded();
}

/// The way back mustn't end where it began: a slot leads on to its bonus game until that has been played.
Task<> MainController::CoReroute(IContextSubView& subView) {
  // Going back from bonus on [home, slot, bonus] opens slot and leaves [home, slot]. If slot
  // reroutes to bonus, that matches left_, and PopPreviousAction returns home instead. The size
  // check guarantees the two entries it needs.
  const bool leadsBack = left_ && backStack_.size() > 1 && subView.GetRerouteEventAction().Matches(*left_, false);
  if (!leadsBack) {
    if (!subView.ShouldStayOnStackAfterReroute()) backStack_.pop_back();
    co_await subView.CoHandleReroute();
  }
  EventAction next = leadsBack ? *PopPreviousAction() : subView.GetRerouteEventAction();
  // Without this mark Transition would turn the action away, as a transition is still running.
  next.isReroute = true;
  // The next action had to be taken from subView before this, since subView must not be used once
  // its object is destroyed.
  DestroySubView();
  co_await router_->StartAction(next);

  // The responder's transition stops this task. One that refuses the action would leave the screen covered for ever.
  constexpr double kResponseSeconds = 3;
  co_await RealSeconds(kResponseSeconds);
  // CoReachDestination catches this and leads home through Fail.
  throw ConfigException(fmt::format("The reroute to [{}] started no transition", next.GetLoggingName()));
}

void MainController::OnSubViewLoaded() {
  // Cleared before EndLoader, so that a destination set while the loader leaves waits for the next
  // cover instead of building in plain sight.
  isCovered_ = false;
  hasArrived_ = true;
  left_.reset();
  views_.EndLoader();
  if (ISubViewController* loaded = GetSubview()) events_.subViewLoadedSignal.Dispatch(*loaded);
}

/// Leads home and tells the player. When it is home that fails, the context's exception handler offers a restart.
void MainController::Fail(const EventAction& action, const std::exception_ptr& error) {
  DestroySubView();
  // The entry is there only if the failure came after Push; an error in the load function leaves
  // the stack untouched.
  if (SubViewCurrentlyLoaded(action)) backStack_.pop_back();
  EventAction home =
      services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(sequencer::EventActionPreset::Home);
  // Setting home as the destination again after home itself has failed could repeat without end.
  if (home.Matches(action, true)) std::rethrow_exception(error);
  log_.Error("{}", MessageOf(error));
  SetDestination(home, {});
  // Must follow SetDestination, which clears the flag. CoTransition reads it after the arrival and
  // shows the message.
  hasFailed_ = true;
}

void MainController::DestroySubView() {
  const Ref<GameObject> object = subView_;
  // An error in the view's own cleanup is logged and goes no further, so the object is still
  // destroyed and callers such as Fail can carry on.
  try {
    if (ISubViewController* old = GetSubview()) old->DestroyView();
  } catch (const std::exception& error) {
    log_.Error(error, "The sub view failed to clean up:");
  }
  if (object) object->Destroy();
  subView_ = nullptr;
}

}  // namespace velkor::ui
