/*
 * Fills one context in a fixed order: values of the stage, then a device, configuration and
 * preferences that the context takes over, then two modules of bindings. The context starts when
 * all of these are in, and after that the stage's camera is switched off.
 */
#include "scenes/root_context.h"

#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/context_view.h"
#include "framework/framework_bindings.h"
#include "framework/player_prefs.h"
#include "scenes/stage.h"
#include "tests/test_context.h"
#include "ui/ui_bindings.h"
#include "ui/viewport/camera_manager.h"

#include <filesystem>

namespace velkor::scenes {

Context& StartRootContext(Stage& stage) {
  TaskLoop& tasks = stage.Frames().Tasks();
  Context& context = ContextView::Create(stage.GetScene(), "RootContext", nullptr, Context::Create(tasks)).GetContext();
  context.AddValueBinding(stage.GetScene());
  context.AddValueBinding(stage.GetResources());
  context.AddValueBinding(stage.GetAudio());
  context.AddValueBinding(std::make_unique<Device>(stage.Frames(), std::filesystem::temp_directory_path()));
  // Made before the config manager, which is given a reference to it. Moving the pointer into the
  // context later leaves the object at its address.
  auto prefs = std::make_unique<PlayerPrefs>(tasks);
  context.AddValueBinding(std::make_unique<ConfigManager>("", *prefs));
  context.AddValueBinding(std::move(prefs));
  context.AddModule<FrameworkBindings>();
  context.AddModule<ui::UiBindings>();
  Start(context);
  stage.GetCamera().SetEnabled(false);
  context.Get<ui::CameraManager>();
  return context;
}

}  // namespace velkor::scenes
