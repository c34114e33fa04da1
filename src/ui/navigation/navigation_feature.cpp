/*
 * Registers screen changes with the application: bindings for the controller, the sub view loader
 * and the transition map, the loading of that map, and the document types that belong to it.
 */
#include "ui/navigation/navigation_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "sequencer/playback/common_actions.h"
#include "ui/elements/element_config.h"
#include "ui/loading/configured_transition.h"
#include "ui/navigation/i_root_elements.h"
#include "ui/navigation/main_controller.h"
#include "ui/navigation/sub_view_loader.h"
#include "ui/navigation/transitions.h"

namespace velkor::ui {
namespace {

class NavigationBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<IRootElements>().ToSelf().CrossContext();
    // Bound under its own type as well, because Transitions asks for LegacyTransitions and not for
    // the interface.
    Bind<LegacyTransitions>().Bind<ITransitions>().To<LegacyTransitions>().CrossContext();
    Bind<SubViewLoader>().ToSelf();
    Bind<IMainController>().To<MainController>().CrossContext();
  }
  // Asks for the controller during initialization and drops the result, so that its creation does
  // not wait for a first user.
  void OnInit() override { GetInstance<IMainController>(); }
};

/// Binds nothing; it exists because documents may name it.
class ManagerBindingModule final : public ContextBindingModule {
  void OnBind() override {}
};

}  // namespace

void AddNavigation(FeatureRegistry& features) {
  features.AddRootModule<NavigationBindings>();
  features.AddLoadable<LegacyTransitions>();
  features.AddModule<ManagerBindingModule>("manager");
  features.Table<sequencer::CommonActions>().Add(&AddTransitionActions);
  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<LegacyTransitionsMapConfig>("LegacyTransitionsMap");
  // The pattern covers both default names, DefaultGameTransitionIn and DefaultGameTransitionOut.
  documents.Add<ElementConfig>("DefaultGameTransition*");
  documents.AddReference<ElementConfig>("TransitionConfigId");
}

}  // namespace velkor::ui
