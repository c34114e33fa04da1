/*
 * Decides whether dialogs have left anything behind. After a second for things to settle, it looks
 * for view locks, then for something that stops a touch at the depth of views, then for unfinished
 * dialogs, and reports the first it finds.
 */
#include "tests/ui/dialog_fixture.h"

#include "engine/input/box_collider.h"
#include "ui/viewport/camera_manager.h"
#include "ui/viewport/viewport_manager.h"
#include "ui/widgets/raycast_manager.h"

namespace velkor::ui {

testing::AssertionResult DialogFixture::IsScreenFree() {
  RunFor(1);
  for (LockerResponsible holder : Get<ViewLockerManager>().Holders()) {
    return testing::AssertionFailure() << "locked by " << EnumName(holder);
  }
  GameObject& probe = engine->scene.Create("Probe", Get<ViewportManager>().GetDepthAnchor("ViewAnchor"));
  auto& collider = probe.AddComponent<BoxCollider>();
  collider.SetSize({100, 100, 0});
  const Vector2 middle = Get<CameraManager>().DefaultScreen() / 2;
  const bool isReached = Get<RaycastManager>().Raycast(collider, middle).has_value();
  // Destroyed before the result is judged, so that no return below leaves the probe in the scene.
  probe.Destroy();
  if (!isReached) return testing::AssertionFailure() << "a ray limit is left";
  return Queue().AreDialogsFinished() ? testing::AssertionSuccess() : testing::AssertionFailure() << "a dialog is left";
}

}  // namespace velkor::ui
