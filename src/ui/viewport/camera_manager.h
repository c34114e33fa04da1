#pragma once

#include "base/reflect/inject.h"
#include "engine/draw/camera.h"
#include "ui/forward.h"

#include <string_view>

namespace velkor::ui {

/// Sets up the cameras of the viewport's document, below "/RootContext/Viewport/Cameras".
class CameraManager {
 public:
  INJECT(CameraManager(Scene& scene, Resources& resources, const ViewportConfig& config, ViewportManager& viewport,
                       Named<Logger, "VIEW"> log));

  /// The one that looks at views, dialogs and the HUD. What it shows, in units: `MainCamera().VisibleSize()`.
  Camera& MainCamera() const { return *mainCamera_; }
  /// The main camera while its object is active; otherwise null.
  Camera* ActiveCamera() const { return IsCameraActive(*mainCamera_) ? mainCamera_.Get() : nullptr; }
  static bool IsCameraActive(const Camera& camera) { return camera.Object().IsActive(); }
  /// By its name in the document; null, and an error in the log, when there is none.
  Camera* GetCamera(std::string_view cameraName) const;

  /// The screen in pixels.
  Vector2 DefaultScreen() const;
  // In units: what the active camera shows, and the design's size in the current orientation. Without an active camera
  // both log an error and return `DefaultScreen`.
  Vector2 ScaledResolution() const;
  Vector2 NativeResolution() const;

 private:
  bool CheckActive(std::string_view resolution) const;

  Logger& log_;
  Ref<GameObject> cameras_;
  Ref<Camera> mainCamera_;
};

}  // namespace velkor::ui
