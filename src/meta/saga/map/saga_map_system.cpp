/*
 * Opens the map screen in two stages. StartAction only requests a transition; CoInitSubView later
 * makes an object with a SagaMapSubViewAdapter, which does the real work. The adapter's CoLoadData
 * has to come before its CoInitSubView, because it creates the frame element whose context holds
 * the SagaMapController that fills the screen.
 */
#include "meta/saga/map/saga_map_system.h"

#include "base/exceptions.h"
#include "engine/scene/scene.h"
#include "framework/config_manager.h"
#include "framework/context_binding_module.h"
#include "framework/event_manager.h"
#include "meta/saga/map/element_saga_map_widget_decorator.h"
#include "meta/saga/map/saga_map_controller.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_loader.h"
#include "meta/saga/model/saga_map.h"
#include "sequencer/playback/action_map.h"
#include "ui/elements/element.h"
#include "ui/hud/i_main_view.h"
#include "ui/navigation/i_context_sub_view.h"
#include "ui/navigation/sub_view_controller.h"
#include "ui/navigation/transitions.h"

namespace velkor::meta {
namespace {

using sequencer::EventAction;

// Added to the frame's context, so that the controller and the widgets' actions are resolved
// there.
class SagaMapBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<SagaMapController>().ToSelf();
    Bind<ElementSagaMapWidgetDecorator>().ToSelf();
  }
  void OnPostBind() override { AddSagaMapWidgetActions(GetInstance<sequencer::EventSequencerActionMap>()); }
};

/// The map screen as a sub view: the element "SagaMapFrameContent" in front of the scroll view.
class SagaMapSubViewAdapter final : public With<ui::SubViewController, ui::ElementFactory, SagaApiController, SagaMap>,
                                    public ui::IContextSubView {
 public:
  void StartContext() override {}

  // Creates the frame without building it, since the module must be added first. The wait for the
  // saga state is limited by SagaApiController, so a slow server delays the screen by about three
  // seconds but doesn't block it.
  Task<> CoLoadData(EventAction action) override {
    const ui::ElementBindingInfo info{.config = services_.Get<SagaMap>().MapContentElementConfig(),
                                      .action = std::move(action),
                                      .priority = config::AssetBundleLoadPriority::GameCardDownload};
    frame_ = services_.Get<ui::ElementFactory>().Create(info, "Context", &Component::Object());
    frame_->GetContext().AddModule<SagaMapBindingModule>();
    co_await services_.Get<SagaApiController>().GetSagaState();
  }

  // A frame that can't be built throws. The map itself is opened as a task on the frame's runner,
  // and any outcome other than Finished is reported as a failed initialization.
  Task<> CoInitSubView() override {
    if (!frame_ || !co_await frame_->CoBuild()) throw ConfigException("The saga map's widgets can't be built.");
    Context& context = frame_->GetContext();
    const TaskOutcome outcome =
        co_await context.Runner().Start(context.Get<SagaMapController>().CoOpenSagaMap(Component::Object()));
    InitializationHasCompleted(outcome == TaskOutcome::Finished);
  }

  // Callers get null until the frame is ready, even though its context exists from CoLoadData on.
  Context* GetContext() const override { return frame_ && frame_->IsReady() ? &frame_->GetContext() : nullptr; }
  bool ShouldStayOnStackAfterReroute() const override { return true; }
  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override { return !ui::IsSlotHudItem(type); }
  // Before CoLoadData there is no frame yet, and the list is empty.
  std::vector<std::string> GetBundleDependencies() const override {
    return frame_ ? frame_->GetBundleDependencies() : std::vector<std::string>();
  }

  TaskHandle PrepareView() override { return {}; }
  TaskHandle PlayOpeningAnimation() override { return frame_ ? frame_->Intro() : TaskHandle(); }
  TaskHandle PlayClosingAnimation() override { return frame_ ? frame_->Outro() : TaskHandle(); }

 private:
  Ref<ui::Element> frame_;
};

}  // namespace

// The handle is empty in every case: for an action of another type or an edition without the saga
// nothing happens, and otherwise the transition runs on its own with nothing to wait for.
TaskHandle SagaMapSystem::StartAction(const EventAction& action) {
  if (action.systemType != "OpenSagaMap" || !services_.Get<ConfigManager>().Config().edition.hasSaga) return {};
  const sequencer::TransitionData transition{
      sequencer::TransitionType::Configurable,
      services_.Get<ui::ITransitions>().GetTransitionId(action).value_or(std::string(ui::kDefaultGameTransitionOut))};
  // The loading starts before the transition is dispatched, so the logged time includes it;
  // SagaMapController logs the end after its pages are ready or their wait has run out.
  services_.Get<SagaBILogger>().LogSagaLoadingStart(action);
  services_.Get<EventManager>().transitionSignal.Dispatch(action, transition);
  return {};
}

// The action is ignored here because the adapter receives its own in CoLoadData. The object gets
// this system's container, and the map isn't loaded yet on return.
Task<GameObject*> SagaMapSystem::CoInitSubView(EventAction) {
  GameObject& object = services_.Get<Scene>().Create("SagaMap", nullptr, &services_.Container());
  object.AddComponent<SagaMapSubViewAdapter>();
  co_return &object;
}

}  // namespace velkor::meta
