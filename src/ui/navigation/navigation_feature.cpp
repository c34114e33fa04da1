#include "ui/navigation/navigation_feature.h"

#include "framework/feature_registry.h"
#include "ui/navigation/i_root_elements.h"
#include "ui/navigation/transitions.h"

namespace velkor::ui {
namespace {

class NavigationBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<IRootElements>().ToSelf().CrossContext();
    Bind<LegacyTransitions>().Bind<ITransitions>().To<LegacyTransitions>().CrossContext();
  }
};

}  // namespace

void AddNavigation(FeatureRegistry& features) {
  features.AddRootModule<NavigationBindings>();
  features.AddLoadable<LegacyTransitions>();
}

}  // namespace velkor::ui
