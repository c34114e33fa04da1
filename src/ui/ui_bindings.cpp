/*
 * Binds the UI services to themselves and shares them across contexts. Other classes take them in
 * their constructors, as ViewLockerManager does with GuiWidgetManager and ViewManager with
 * ViewportManager, so removing a line here breaks the injection there.
 */
#include "ui/ui_bindings.h"

#include "ui/dynamic_sprite_manager.h"
#include "ui/sound/sound_manager.h"
#include "ui/sound/vibration_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/viewport/camera_manager.h"
#include "ui/viewport/viewport_config.h"
#include "ui/viewport/viewport_manager.h"
#include "ui/widgets/gui_widget_manager.h"
#include "ui/widgets/raycast_manager.h"
#include "ui/widgets/tap_effect.h"
#include "ui/widgets/widget_dependencies.h"

namespace velkor::ui {

void UiBindings::OnBind() {
  Bind<ViewportConfig>().ToSelf().CrossContext();
  Bind<ViewportManager>().ToSelf().CrossContext();
  Bind<CameraManager>().ToSelf().CrossContext();
  Bind<RaycastManager>().ToSelf().CrossContext();
  Bind<GuiWidgetManager>().ToSelf().CrossContext();
  Bind<ViewLockerManager>().ToSelf().CrossContext();
  Bind<SoundManager>().ToSelf().CrossContext();
  Bind<DynamicSpriteManager>().ToSelf().CrossContext();
  Bind<VibrationManager>().ToSelf().CrossContext();
  // Named like an interface, yet it is bound to itself and not to another class.
  Bind<ITapEffect>().ToSelf().CrossContext();
  Bind<WidgetDependencies>().ToSelf().CrossContext();
}

}  // namespace velkor::ui
