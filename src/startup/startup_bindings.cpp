#include "startup/startup_bindings.h"

#include "framework/context.h"
#include "startup/bootstrapper.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::startup {
namespace {

struct NoPostBinder final : IContextPostBinder {
  void PostBindings() override {}
};

}  // namespace

void StartupBindings::OnBind() {
  Bind<IContextPostBinder>().To<NoPostBinder>();
  Bind<Bootstrapper>().ToSelf();
}

void StartupBindings::OnInit() { GetInstance<ui::CameraManager>(); }

void StartupBindings::OnLaunch() { GetInstance<Bootstrapper>().AppBootstrap(); }

}  // namespace velkor::startup
