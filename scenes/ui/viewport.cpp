/*
 * Hangs a named sign at every anchor location of the view, each shifted from the edge towards the
 * middle.
 */
#include "engine/draw/drawing.h"
#include "framework/context.h"
#include "scenes/stage.h"
#include "ui/viewport/nine_point_anchor.h"
#include "ui/viewport/viewport_manager.h"

namespace velkor::scenes {

Task<> CoUiViewport(Stage& stage) {
  Context& context = stage.StartRootContext();
  auto& viewport = context.Get<ui::ViewportManager>();
  stage.Add("Fair/Background", viewport.GetDepthAnchor("BackgroundAnchor"));
  GameObject& view = stage.GetScene().Create("Hud", viewport.GetDepthAnchor("ViewAnchor"));
  auto& anchors = view.AddComponent<ui::CameraNinePointAnchor>();

  for (AnchorLocation location : EnumValues<AnchorLocation>()) {
    GameObject& sign = stage.AddSprite("Common/RoundLake", {});
    sign.SetName(std::string(EnumName(location)));
    const auto place = static_cast<int>(location);
    // Reads the location as a cell in rows of three: 0 gives (80, -80), 4 gives no shift, and 8
    // gives (-80, 80). It relies on the enum counting from the top left, row by row.
    const Vector3 inwards(static_cast<float>(1 - place % 3) * 80, static_cast<float>(place / 3 - 1) * 80);
    anchors.AnchorGameObject(sign, location, inwards);
  }
  co_await NextFrame();
}

}  // namespace velkor::scenes
