/*
 * Creates the canvas and one child per configured depth anchor below the scene's existing
 * RootContext, then finds those anchors by name to place objects at their depths. The config is
 * kept by reference for later error messages, so it must outlive the manager.
 */
#include "ui/viewport/viewport_manager.h"

#include "engine/draw/camera.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/gui/canvas.h"
#include "engine/scene/scene.h"
#include "ui/viewport/viewport_config.h"

#include <stdexcept>
#include <string>

namespace velkor::ui {

ViewportManager::ViewportManager(Scene& scene, const ViewportConfig& config, Named<Logger, "VIEW"> log)
    : config_(config), log_(log) {
  GameObject* root = scene.Find("RootContext");
  if (!root) {
    throw std::runtime_error("[ViewportManager] Required Viewport parent GameObject not found at /RootContext");
  }
  viewport_ = scene.Create("Viewport", root);
  viewport_->AddComponent<AnchoredRectangle>();
  viewport_->AddComponent<Canvas>().SetFillsScreen(true);
  depthAnchors_ = scene.Create("DepthAnchors", viewport_.Get());
  for (const auto& [name, anchor] : config.depthAnchors) {
    scene.Create(name, depthAnchors_.Get()).SetLocalPosition({0, 0, anchor.zPos});
  }
}

GameObject* ViewportManager::GetDepthAnchor(std::string_view name) const {
  GameObject* anchor = depthAnchors_->Find(name);
  if (!anchor) {
    log_.Error(
        "[ViewportManager] DepthAnchor '{}' does not exist in scene under /RootContext/Viewport/DepthAnchors. Check "
        "the viewport config at {}",
        name, config_.filePath);
  }
  return anchor;
}

float ViewportManager::GetDepthAnchorDepth(std::string_view name) const {
  const GameObject* anchor = GetDepthAnchor(name);
  // A caller can't tell a missing anchor from one at depth 0 except by the logged error.
  return anchor ? anchor->Position().z : 0;
}

// The camera stays null until CameraManager's constructor passes one in; a later call replaces it.
void ViewportManager::SetUICamera(Camera& camera) { uiCamera_ = camera; }

void ViewportManager::AttachGameObjectToDepthAnchor(GameObject& object, Vector3 offset, std::string_view anchorName) {
  // This needs a variable of its own, because the view passed to GetDepthAnchor may point into it.
  const std::string ofLayer = std::string(EnumName(object.Layer())) + "Anchor";
  GameObject* anchor = GetDepthAnchor(anchorName.empty() ? ofLayer : anchorName);
  if (!anchor) return;
  object.SetParent(anchor, false);
  object.SetLocalPosition(offset);
  object.SetLocalScale({1, 1, 1});
}

}  // namespace velkor::ui
