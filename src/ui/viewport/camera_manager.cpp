/*
 * Builds the configured cameras once, in the constructor, and afterwards answers questions about
 * them. The constructor measures far clip distances against the viewport manager's depth anchors,
 * so these must exist by then, and it hands the UI camera back to that manager. Both resolution
 * methods go through CheckActive, which is why an inactive main camera yields a logged error and
 * the screen's pixels.
 */
#include "ui/viewport/camera_manager.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "ui/viewport/viewport_config.h"
#include "ui/viewport/viewport_manager.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

namespace velkor::ui {

CameraManager::CameraManager(Scene& scene, Resources& resources, const ViewportConfig& config,
                             ViewportManager& viewport, Named<Logger, "VIEW"> log)
    : log_(log), cameras_(scene.Create("Cameras", &viewport.Viewport())) {
  for (const std::string& path : config.testCameras) {
    // A leading slash is cut off for the search: "/Test/Camera" is looked up as "Test/Camera".
    if (GameObject* camera = scene.Find(path.starts_with('/') ? path.substr(1) : path)) {
      camera->SetActive(false);
    } else {
      log_.Warn("[CameraManager] Unable to disable non-existent test camera in scene at {}", path);
    }
  }
  for (const auto& [name, camera] : config.cameras) {
    const Shared<Template> prefab = resources.Load<Template>(camera.assetPath);
    if (!prefab) {
      throw std::runtime_error(
          fmt::format("[CameraManager] Camera prefab[{}] does not exist in Resources folder!", camera.assetPath));
    }
    GameObject& object = scene.Instantiate(*prefab, cameras_.Get());
    object.SetName(name);
    object.SetLocalPosition({0, 0, camera.zPos});
    auto* lens = object.GetComponent<Camera>();
    if (!lens) {
      throw std::runtime_error(
          fmt::format("[CameraManager] Camera prefab[{}] has no Camera component.", camera.assetPath));
    }
    // A depth above 0 wins over the anchor. Otherwise the far clip reaches one unit past the
    // anchor, so that what lies exactly there is still inside: a camera at -10 and an anchor at 90
    // give 101. If the anchor is missing too, the prefab's own clip distance stays.
    if (camera.depth > 0) {
      log_.Warn("[CameraManager] The Depth field in CameraConfig will be deprecated soon! Convert to use DepthAnchor.");
      lens->SetClip(lens->NearClip(), camera.depth);
    } else if (const GameObject* farthest = viewport.GetDepthAnchor(camera.depthAnchor)) {
      lens->SetClip(lens->NearClip(), std::abs(camera.zPos - farthest->Position().z) + 1);
    }
    // If several entries carry a flag, the last one visited wins.
    if (camera.isMainCamera) mainCamera_ = lens;
    if (camera.isUICamera) viewport.SetUICamera(*lens);
  }
  if (!mainCamera_) throw std::runtime_error("[CameraManager] " + config.filePath + " names no main camera.");
}

Camera* CameraManager::GetCamera(std::string_view cameraName) const {
  const GameObject* object = cameras_->Find(cameraName);
  if (!object) log_.Error("[CameraManager] No camera Gameobject '{}' found", cameraName);
  return object ? object->GetComponent<Camera>() : nullptr;
}

Vector2 CameraManager::DefaultScreen() const {
  const Screen screen = cameras_->GetScene().System<Drawing>().GetScreen();
  return {static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

bool CameraManager::CheckActive(std::string_view resolution) const {
  if (!ActiveCamera()) log_.Error("CameraManager: MainCamera must be active to obtain {} resolution!", resolution);
  return ActiveCamera();
}

Vector2 CameraManager::ScaledResolution() const {
  return CheckActive("scaled") ? mainCamera_->VisibleSize() : DefaultScreen();
}

Vector2 CameraManager::NativeResolution() const {
  const Vector2 screen = DefaultScreen();
  if (!CheckActive("native")) return screen;
  // A square screen counts as landscape: 1000 by 1000 gives 1920 by 1080.
  return screen.y > screen.x ? Vector2(1080, 1920) : Vector2(1920, 1080);
}

}  // namespace velkor::ui
