#include "ui/viewport/camera_manager.h"

#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "ui/viewport/viewport_config.h"
#include "ui/viewport/viewport_manager.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

namespace velkor::ui {

CameraManager::CameraManager(Scene& scene, Resources& resources, const ViewportConfig& config,
                             ViewportManager& viewport) {
  GameObject& cameras = scene.Create("Cameras", &viewport.Viewport());
  for (const auto& [name, camera] : config.cameras) {
    const Shared<Template> prefab = resources.Load<Template>(camera.assetPath);
    if (!prefab) {
      throw std::runtime_error(
          fmt::format("[CameraManager] Camera prefab[{}] does not exist in Resources folder!", camera.assetPath));
    }
    GameObject& object = scene.Instantiate(*prefab, &cameras);
    object.SetName(name);
    object.SetLocalPosition({0, 0, camera.zPos});
    auto* lens = object.GetComponent<Camera>();
    if (!lens) {
      throw std::runtime_error(
          fmt::format("[CameraManager] Camera prefab[{}] has no Camera component.", camera.assetPath));
    }
    if (const GameObject* farthest = viewport.GetDepthAnchor(camera.depthAnchor)) {
      lens->SetClip(lens->NearClip(), std::abs(camera.zPos - farthest->Position().z) + 1);
    }
    if (camera.isMainCamera) mainCamera_ = lens;
  }
  if (!mainCamera_) throw std::runtime_error("[CameraManager] " + config.filePath + " names no main camera.");
}

}  // namespace velkor::ui
