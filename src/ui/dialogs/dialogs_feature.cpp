#include "ui/dialogs/dialogs_feature.h"

#include "framework/feature_registry.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/widgets/card_slider_page_indicator.h"
#include "ui/widgets/centered_grid.h"

namespace velkor::ui {
namespace {

class DialogBindings final : public ContextBindingModule {
  void OnBind() override { Bind<DialogSignals>().ToSelf().CrossContext(); }
};

}  // namespace

void AddDialogs(FeatureRegistry& features) {
  features.AddRootModule<DialogBindings>();
  features.AddComponent<CardSliderPageIndicator>("CardSliderPageIndicator");
  features.AddComponent<CenteredGrid>("CenteredGrid");
}

}  // namespace velkor::ui
