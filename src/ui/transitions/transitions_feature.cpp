/*
 * Hooks screen navigation into the feature registry: bound services, the loadable transitions,
 * actions, event parameters and document types. The root module binds the services and then
 * creates the main controller; AddCurrentView asks that controller for the current action to fill
 * in the parameters of element events.
 */
#include "ui/transitions/transitions_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "sequencer/playback/common_actions.h"
#include "ui/elements/element_config.h"
#include "ui/elements/params/root_event_params_factory.h"
#include "ui/navigation/i_root_elements.h"
#include "ui/navigation/transitions.h"
#include "ui/transitions/configured_transition.h"
#include "ui/transitions/main_controller.h"
#include "ui/transitions/sub_view_loader.h"

namespace velkor::ui {
namespace {

class NavigationBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<IRootElements>().ToSelf().CrossContext();
    // One binding with two keys, so the class and the interface lead to the same implementation.
    Bind<LegacyTransitions>().Bind<ITransitions>().To<LegacyTransitions>().CrossContext();
    Bind<SubViewLoader>().ToSelf();
    Bind<IMainController>().To<MainController>().CrossContext();
  }
  // The result isn't needed; asking for it creates the controller at start instead of at its first
  // use.
  void OnInit() override { GetInstance<IMainController>(); }
};

void AddCurrentView(Uses<IMainController> services, sequencer::EventParams& params) {
  const sequencer::EventAction* current = services.Get<IMainController>().GetCurrentAction();
  // Without a current action the parameters keep the values they came with.
  if (!current) return;
  params.currentViewSystem = EnumName(current->system);
  params.currentViewSystemType = current->systemType;
  params.currentViewAction = current->actionId;
}

/// Binds nothing; it exists because documents may name it.
class ManagerBindingModule final : public ContextBindingModule {
  void OnBind() override {}
};

}  // namespace

void AddTransitions(FeatureRegistry& features) {
  features.AddRootModule<NavigationBindings>();
  features.AddLoadable<LegacyTransitions>();
  features.AddModule<ManagerBindingModule>("manager");
  features.Table<sequencer::CommonActions>().Add(&AddTransitionActions);
  features.Table<EventParamProviders>().AddToElementEvents(&AddCurrentView);
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<LegacyTransitionsMapConfig>("LegacyTransitionsMap");
  documents.Add<ElementConfig>("DefaultGameTransition*");
  documents.AddReference<ElementConfig>("TransitionConfigId");
}

}  // namespace velkor::ui
