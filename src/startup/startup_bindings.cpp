/*
 * Binds the services that start, restart and load the program, and asks for two others as soon as
 * the module initializes.
 */
#include "startup/startup_bindings.h"

#include "framework/no_post_binder.h"
#include "startup/app_restarter.h"
#include "startup/bootstrapper.h"
#include "startup/root_context_loader.h"
#include "startup/startup_items_loader.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::startup {

void StartupBindings::OnBind() {
  Bind<IContextPostBinder>().To<NoPostBinder>();
  Bind<Bootstrapper>().ToSelf();
  Bind<AppRestarter>().ToSelf();
  Bind<StartupItemsLoader>().Bind<lobby::IGameDownloadBundles>().To<StartupItemsLoader>().CrossContext();
  Bind<RootContextLoader>().ToSelf();
}

void StartupBindings::OnInit() {
  // The results are dropped: the calls are there to have both instances exist from the beginning.
  GetInstance<ui::CameraManager>();
  GetInstance<IExceptionHandler>();
}

}  // namespace velkor::startup
