#pragma once

#include "base/reflect/inject.h"
#include "ui/forward.h"

namespace velkor::ui {

class ITapEffect;

/// The services that widgets share, so that a derived widget's `Inject` passes one argument to its base.
struct WidgetDependencies {
  INJECT(WidgetDependencies(GuiWidgetManager& manager, RaycastManager& raycasts, SoundManager& sounds,
                            CameraManager& cameras, Lazy<ITapEffect> tapEffect))
      : manager(manager), raycasts(raycasts), sounds(sounds), cameras(cameras), tapEffect(tapEffect) {}

  GuiWidgetManager& manager;
  RaycastManager& raycasts;
  SoundManager& sounds;
  CameraManager& cameras;
  Lazy<ITapEffect> tapEffect;
};

}  // namespace velkor::ui
