#pragma once

#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "engine/math.h"
#include "engine/scene/ref.h"
#include "ui/forward.h"

#include <string_view>

namespace velkor::ui {

/// Keeps views, dialogs, alerts and loading screens at their depths: each of these has an anchor below
/// "/RootContext/Viewport/DepthAnchors", to which its objects are attached.
class ViewportManager {
 public:
  INJECT(ViewportManager(Scene& scene, const ViewportConfig& config, Named<Logger, "VIEW"> log));

  /// "DialogAnchor"; null, and an error in the log, when the document has none of that name.
  GameObject* GetDepthAnchor(std::string_view name) const;
  /// Its z in the world; 0 when it is missing.
  float GetDepthAnchorDepth(std::string_view name) const;
  /// Without a name, an object goes to the anchor of its layer: one on layer Dialog to "DialogAnchor". Where there is
  /// no such anchor, it stays where it was.
  void AttachGameObjectToDepthAnchor(GameObject& object, Vector3 offset = {}, std::string_view anchorName = {});

  /// The camera that shows the viewport's canvas; null when the document names none.
  Camera* UICamera() const { return uiCamera_.Get(); }
  void SetUICamera(Camera& camera);

  /// "/RootContext/Viewport", a canvas that fills the screen.
  GameObject& Viewport() const { return *viewport_; }

 private:
  const ViewportConfig& config_;
  Logger& log_;
  Ref<GameObject> viewport_, depthAnchors_;
  Ref<Camera> uiCamera_;
};

}  // namespace velkor::ui
