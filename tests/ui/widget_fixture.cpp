/*
 * Puts a test in charge of the engine's clock and finger: a frame runs just when a method asks for
 * it. The constructor starts the root context and registers the folder into which Make writes its
 * templates. Press, Move, Lift and Cancel change the input first and then run one frame, which
 * sees the change.
 */
#include "tests/ui/widget_fixture.h"

#include "base/files.h"
#include "config/localizer.h"
#include "tests/support/root_context.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::ui {

WidgetFixture::WidgetFixture()
    : context(StartRootContext(engine.scene, engine.resources, engine.audio, &engine.features)) {
  engine.resources.AddFolder(folder.Path());
}

GameObject& WidgetFixture::Make(std::string_view json, Services* services) {
  const std::string name = fmt::format("Test{}", ++templates_);
  WriteFile(folder / (name + ".template"), json);
  return engine.scene.Instantiate(*engine.resources.Load<Template>(name), engine.scene.Find("RootContext"), services);
}

void WidgetFixture::Run(double seconds) {
  // The small tolerance keeps rounding in the sum of frame times from adding a frame.
  // Run(frameTime) is exactly one.
  for (double time = 0; time < seconds - 1e-6; time += frameTime) engine.frames.Run(frameTime);
}

Vector2 WidgetFixture::ToScreen(Vector2 world) { return Get<CameraManager>().MainCamera().WorldToScreen(world).XY(); }

void WidgetFixture::Press(Vector2 world, int finger) {
  input.PressFinger(finger, ToScreen(world));
  Run(frameTime);
}

void WidgetFixture::Move(Vector2 world, int finger) {
  input.MoveFinger(finger, ToScreen(world));
  Run(frameTime);
}

void WidgetFixture::Lift(int finger) {
  input.LiftFinger(finger);
  Run(frameTime);
}

void WidgetFixture::Cancel() {
  input.CancelFinger(0);
  Run(frameTime);
}

void WidgetFixture::Hold(Vector2 world) {
  Press(world);
  Run(frameTime);
}

void WidgetFixture::Tap(Vector2 world) {
  Hold(world);
  Lift();
}

void WidgetFixture::Drag(Vector2 from, Vector2 to, double seconds) {
  Press(from);
  // Half a second at 1/60 gives 30 moves after the frame of the press.
  const long steps = std::lround(seconds / frameTime);
  for (long step = 1; step <= steps; ++step) Move(Lerp(from, to, static_cast<float>(step) / static_cast<float>(steps)));
}

}  // namespace velkor::ui
