#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "sequencer/routing/event_action.h"
#include "ui/forward.h"
#include "ui/navigation/i_main_controller.h"

#include <exception>
#include <functional>
#include <optional>
#include <vector>

namespace velkor::ui {

class IContextSubView;
class SubViewLoader;

class MainController final : public IMainController {
 public:
  using Dependencies =
      Uses<IAlertManager, config::IAssetBundleLoader, ILegacyDialogFactory, network::NetworkManager,
           sequencer::PresetEventActionLoader, SoundManager, ViewLockerManager, config::YendraManifestLoader>;

  INJECT(MainController(CoroutineRunner& runner, Dependencies services, EventManager& events,
                        LoadingProgressModel& progress, IViewManager& views, IMainView& mainView,
                        IDialogQueueManager& dialogs, IRootElements& rootElements, SubViewLoader& loader,
                        Lazy<sequencer::IActionRouter> router, Named<Logger, "VIEW"> log));

  TaskHandle Transition(const sequencer::EventAction& action, const sequencer::TransitionData& transition,
                        std::function<TaskHandle()> load = {}) override;
  bool IsTransitioning() const override { return isTransitioning_; }
  ISubViewController* GetSubview() const override;
  const sequencer::EventAction* GetCurrentAction() const override;
  const sequencer::EventAction* GetDestination() const override { return destination_ ? &*destination_ : nullptr; }
  std::optional<sequencer::EventAction> PopPreviousAction() override;
  bool SubViewCurrentlyLoaded(const sequencer::EventAction& action) const override;
  void PreviousTransitionHelper() override;

 private:
  using Load = std::function<TaskHandle()>;

  void DefaultTransition(const sequencer::EventAction& action, const sequencer::TransitionData& transition);
  void TransitionToPrevious();

  // A transition runs one task that covers and uncovers the screen,
  Task<> CoTransition(sequencer::TransitionData transition);
  Task<> CoCloseSubView();
  Task<> CoRunLoader(sequencer::TransitionData transition);
  void ShowSubView();
  Task<> CoPlaySubViewOpeningAnimation(Ref<ISubViewController> opened);

  // and one that builds its destination in between. A reroute replaces the latter.
  void SetDestination(const sequencer::EventAction& action, Load load);
  Task<> CoReachDestination(sequencer::EventAction action, Load load);
  Task<> CoPushSubView(sequencer::EventAction action);
  Task<> CoReroute(IContextSubView& subView);
  void OnSubViewLoaded();
  void Fail(const sequencer::EventAction& action, const std::exception_ptr& error);

  void Push(const sequencer::EventAction& action);
  void DestroySubView();

  Dependencies services_;
  EventManager& events_;
  LoadingProgressModel& progress_;
  IViewManager& views_;
  IMainView& mainView_;
  IDialogQueueManager& dialogs_;
  IRootElements& rootElements_;
  SubViewLoader& loader_;
  Lazy<sequencer::IActionRouter> router_;
  Logger& log_;

  std::vector<sequencer::EventAction> backStack_;  // the current screen last
  Ref<GameObject> subView_;                        // on the screen, or being built
  bool isTransitioning_ = false;
  bool hasTriedPrevious_ = false;  // since the last transition
  bool isCovered_ = false;         // from the old sub view's destruction until the loading screen is told to leave
  bool hasArrived_ = false;        // at the latest destination
  bool hasFailed_ = false;         // to open what the player has asked for, and will say so at home
  std::optional<sequencer::EventAction> destination_;
  std::optional<sequencer::EventAction> left_;  // by the way back, until a transition arrives
  Subscription dialogsHeldBack_;                // while the screen changes
  TaskHandle transition_, reaching_;
  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
