#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/inject.h"
#include "ui/forward.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor::ui {

/// The depths at which views, dialogs and so on are, and the cameras that see them: a document among the resources.
/// z runs away from the viewer.
struct ViewportConfig {
  static constexpr std::string_view kViewportConfigFilePath = "Viewport/ViewportConfig.json";

  struct DepthAnchor {
    float zPos = 0;
  };
  struct Camera {
    std::string assetPath;  // of its template
    float zPos = 0;
    std::string depthAnchor;  // the farthest that it sees
    float depth = 0;          // deprecated: when above 0, the far clip distance
    bool isMainCamera = false, isUICamera = false;
  };
  struct Canvas {
    float referencePixelsPerUnit = 0;  // accepted only: a unit is always a pixel of the design
  };

  INJECT(ViewportConfig(Resources& resources));
  /// For scenes with a document of their own.
  ViewportConfig(Resources& resources, std::string_view path);

  std::string filePath;
  OrderedMap<std::string, DepthAnchor> depthAnchors;
  OrderedMap<std::string, Camera> cameras;
  Canvas canvas;
  std::vector<std::string> testCameras;  // scene paths of cameras to deactivate
};

}  // namespace velkor::ui
