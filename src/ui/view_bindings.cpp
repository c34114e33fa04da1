#include "ui/view_bindings.h"

#include "ui/dialogs/plain_dialogs.h"
#include "ui/hud/main_view.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/navigation/main_controller.h"
#include "ui/navigation/sub_view_router.h"
#include "ui/navigation/view_manager.h"
#include "ui/viewport/orientation_controller.h"

namespace velkor::ui {

void ViewBindings::OnBind() {
  Bind<OrientationController>().ToSelf().CrossContext();
  Bind<sequencer::IActionRouter>().To<SubViewRouter>().PerContext();
  Bind<ISlotsTutorialManager>().To<NoTutorial>().CrossContext();
  Bind<IViewManager>().To<ViewManager>().CrossContext();
  Bind<IMainView>().To<MainView>().CrossContext();
  Bind<IMainController>().To<MainController>().CrossContext();
  Bind<ILegacyDialogFactory>().To<PlainDialogs>().CrossContext();
}

}  // namespace velkor::ui
