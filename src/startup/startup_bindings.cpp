#include "startup/startup_bindings.h"

#include "framework/context.h"
#include "startup/app_restarter.h"
#include "startup/binding_modules.h"
#include "startup/bootstrapper.h"
#include "startup/failure_dialogs.h"
#include "startup/root_context_loader.h"
#include "startup/stand_ins.h"
#include "startup/startup_items_loader.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::startup {
namespace {

struct NoPostBinder final : IContextPostBinder {
  void PostBindings() override {}
};

}  // namespace

void StartupBindings::OnBind() {
  Bind<IContextPostBinder>().To<NoPostBinder>();
  Bind<NamedTable<ContextBindingModule>>().To(ListBindingModules()).CrossContext();
  Bind<Bootstrapper>().ToSelf();
  Bind<AppRestarter>().ToSelf();
  Bind<StartupItemsLoader>().ToSelf().CrossContext();
  Bind<RootContextLoader>().ToSelf();
  Rebind<network::INetworkErrorHandler>().Bind<IExceptionHandler>().To<FailureDialogs>().CrossContext();

  Bind<BootServices>().ToSelf();
  Bind<IStoreCurrencyResolver>().To<AlwaysUsdStoreCurrencyResolver>().CrossContext();
  Bind<IAgeGateController>().To<NoAgeGate>().CrossContext();
  Bind<IGdprController>().To<NoTerms>().CrossContext();
  Bind<ITessivarController>().To<NoCampaigns>().CrossContext();
  Bind<ISlotsTutorialManager>().To<NoTutorial>().CrossContext();
}

void StartupBindings::OnInit() {
  GetInstance<ui::CameraManager>();
  GetInstance<IExceptionHandler>();
}

void StartupBindings::OnLaunch() { GetInstance<Bootstrapper>().AppBootstrap(); }

}  // namespace velkor::startup
