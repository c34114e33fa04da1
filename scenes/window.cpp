/*
 * Shows scenes in a window, one after another, until it is closed. ShowWindow owns the window and
 * the workers and passes them to Show, which builds a new stage for every scene and returns the
 * index of the next.
 */
#include "scenes/window.h"

#include "base/async/workers.h"
#include "base/time/device_clock.h"
#include "engine/device/device.h"
#include "engine/draw/graphics.h"
#include "engine/input/system_events.h"
#include "scenes/panel.h"
#include "scenes/scene_list.h"
#include "scenes/stage.h"

#include <algorithm>
#include <filesystem>
#include <optional>

namespace velkor::scenes {
namespace {

/// Answers which scene should come next; none when the window was closed.
std::optional<size_t> Show(size_t present, Workers& workers, Graphics& window) {
  Stage stage(workers, &window);
  FrameLoop& frames = stage.Frames();
  Device device(frames, std::filesystem::temp_directory_path());
  SystemEvents events(stage.GetInput(), device);
  stage.GetAudio().OpenDevice(workers);

  // Filled only by the panel's choice, which also ends the frame loop. If the loop ends in another
  // way it stays empty, and that ends the loop in ShowWindow.
  std::optional<size_t> next;
  auto& panel = stage.Add<Panel>("Panel");
  panel.Show(stage, present, [&](size_t chosen) {
    next = chosen;
    frames.Quit();
  });
  // Play is called before the frames run; the scene then advances inside RunInRealTime, which
  // blocks until the loop quits.
  stage.Play(AllScenes()[present].play);
  frames.RunInRealTime(DeviceClock());
  return next;
}

}  // namespace

void ShowWindow(std::string_view firstScene, const Screen& size) {
  Workers workers;
  const auto window = OpenWindow({.title = "Scenes", .width = size.width, .height = size.height});
  const auto first = std::ranges::find(AllScenes(), firstScene, &SceneEntry::name);
  std::optional<size_t> next = first - AllScenes().begin();
  while (next) next = Show(*next, workers, *window);
}

}  // namespace velkor::scenes
