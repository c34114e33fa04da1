/*
 * Declares the controller that owns the present sub view, the back stack and the one transition
 * that may run at a time. Public calls start a transition or report its state; the private
 * coroutines do the work over many frames as tasks of tasks_, and pass their progress to each
 * other through the flags below.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "sequencer/routing/event_action.h"
#include "ui/navigation/i_main_controller.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velkor {
class EventManager;
class GameObject;
class LoadingProgressModel;
class Logger;
}  // namespace velkor
namespace velkor::config {
class IAssetBundleLoader;
}

namespace velkor::sequencer {
class GameManifestModel;
}

namespace velkor::ui {

class IMainView;
class IViewManager;
class OrientationController;
class ViewLockerManager;

class MainController final : public IMainController {
 public:
  INJECT(MainController(CoroutineRunner& runner, Services& services, EventManager& events,
                        LoadingProgressModel& progress, IViewManager& views, IMainView& mainView,
                        ViewLockerManager& locker, OrientationController& orientation,
                        const sequencer::GameManifestModel& games, config::IAssetBundleLoader& bundles,
                        Named<Logger, "VIEW"> log));
  ~MainController() override;

  TaskHandle Transition(const sequencer::EventAction& action, const sequencer::TransitionData& transition,
                        std::function<TaskHandle()> load = {}) override;
  // Stays true until the loading screen has gone, which is later than the end of the build.
  bool IsTransitioning() const override { return isTransitioning_; }
  ISubViewController* GetSubview() const override;
  const sequencer::EventAction* GetCurrentAction() const override;
  std::optional<sequencer::EventAction> PopPreviousAction() override;
  bool SubViewCurrentlyLoaded(const sequencer::EventAction& action) const override;
  void PreviousTransitionHelper() override {}  // STUB: back navigation is missing

 private:
  struct Loader;  // what the loading screen has reported

  Task<> CoTransition(sequencer::EventAction action, sequencer::TransitionData transition,
                      std::function<TaskHandle()> load);
  Task<> CoReroute(sequencer::EventAction action, std::function<TaskHandle()> load);
  Task<> CoCover(sequencer::TransitionData transition, std::shared_ptr<Loader> loader);
  // Starts CoBuild without waiting for it; the callers wait for the loading screen or for the end
  // of the transition instead.
  void Build(const sequencer::EventAction& action);
  Task<> CoBuild(sequencer::EventAction action);
  void Remember(const sequencer::EventAction& action);
  void ShowSubView();
  Task<> CoOpen(Ref<GameObject> opened);
  void DestroySubView();

  // Held by reference, so these services must outlive the controller.
  Services& services_;
  EventManager& events_;
  LoadingProgressModel& progress_;
  IViewManager& views_;
  IMainView& mainView_;
  ViewLockerManager& locker_;
  OrientationController& orientation_;
  const sequencer::GameManifestModel& games_;
  config::IAssetBundleLoader& bundles_;
  Logger& log_;

  std::vector<sequencer::EventAction> backStack_;  // back to where the player came from; the present screen last
  // Null from DestroySubView until the router has delivered the next object.
  Ref<GameObject> subView_;
  bool isTransitioning_ = false;
  // The first says that the old view has gone behind the loading screen, the second that a reroute
  // does the building. CoTransition resets both when it starts.
  bool isCovered_ = false, isRerouted_ = false;  // the present transition
  int transitions_ = 0;                          // so far
  Subscription ready_;                           // the sub view's
  // Kept so that a later destination can stop the build of an earlier one.
  TaskHandle building_;
  // Declared last and therefore destroyed first, while the members that its coroutines use still
  // exist.
  TaskScope tasks_;
};

}  // namespace velkor::ui
