/*
 * Fills a ViewportConfig from its JSON document during construction: the Describe overloads tie
 * the document's names to fields, and ReadInto applies them to the parsed text. A missing document
 * ends construction with an exception.
 */
#include "ui/viewport/viewport_config.h"

#include "base/reflect/fields.h"
#include "engine/resources.h"

#include <stdexcept>

namespace velkor::ui {

static void Describe(Fields& f, ViewportConfig::DepthAnchor& anchor) { f("ZPos", anchor.zPos); }

static void Describe(Fields& f, ViewportConfig::Camera& camera) {
  f("AssetPath", camera.assetPath)("ZPos", camera.zPos)("DepthAnchor", camera.depthAnchor);
  f("Depth", camera.depth)("IsMainCamera", camera.isMainCamera)("IsUICamera", camera.isUICamera);
}

static void Describe(Fields& f, ViewportConfig::Canvas& canvas) {
  f("ReferencePixelsPerUnit", canvas.referencePixelsPerUnit);
}

static void Describe(Fields& f, ViewportConfig& config) {
  f("DepthAnchors", config.depthAnchors)("Cameras", config.cameras);
  f("Canvas", config.canvas)("TestCameras", config.testCameras);
}

ViewportConfig::ViewportConfig(Resources& resources) : ViewportConfig(resources, kViewportConfigFilePath) {}

ViewportConfig::ViewportConfig(Resources& resources, std::string_view path) : filePath(path) {
  // The resource is loaded without its extension: "Viewport/ViewportConfig.json" becomes
  // "Viewport/ViewportConfig". In a path without a dot, rfind returns npos and substr keeps it
  // whole.
  const Shared<TextAsset> text = resources.Load<TextAsset>(path.substr(0, path.rfind('.')));
  if (!text) throw std::runtime_error(filePath + " not found.");
  ReadInto(Json::Parse(text->text), *this);
}

}  // namespace velkor::ui
