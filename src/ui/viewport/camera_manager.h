#pragma once

#include "base/reflect/inject.h"
#include "engine/draw/camera.h"

namespace velkor {
class Resources;
class Scene;
}  // namespace velkor

namespace velkor::ui {

struct ViewportConfig;
class ViewportManager;

/// Sets up the cameras of the viewport's document, below "/RootContext/Viewport/Cameras".
class CameraManager {
 public:
  INJECT(CameraManager(Scene& scene, Resources& resources, const ViewportConfig& config, ViewportManager& viewport));

  /// The one that looks at views, dialogs and the HUD. What it shows, in units: `MainCamera().VisibleSize()`.
  Camera& MainCamera() const { return *mainCamera_; }

 private:
  Ref<Camera> mainCamera_;
};

}  // namespace velkor::ui
