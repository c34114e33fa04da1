/*
 * Plays a scene as fast as frames can be computed and turns failures and logged errors into test
 * failures. The loop runs frames until the scene waits at a step, takes a picture, lets it go on
 * and restarts the step's time limit. The end of the scene gets a picture as well.
 */
#include "scenes/headless.h"

#include "base/log/log_capture.h"
#include "scenes/scene_list.h"
#include "scenes/stage.h"
#include "tests/support/device_settings.h"

#include <algorithm>

namespace velkor::scenes {
namespace {

/// Seconds of the scene's time after which a step must have ended.
constexpr double kLongestStep = 60;

class Images {
 public:
  Images(std::string_view scene, const std::filesystem::path& folder) : folder_(folder), name_(scene) {
    // A slash would make the first half of the name a folder.
    std::ranges::replace(name_, '/', '-');
    if (!folder.empty()) std::filesystem::create_directories(folder);
  }
  void Take(Stage& stage) {
    if (folder_.empty()) return;
    SavePng(stage.TakeScreenshot(), (folder_ / fmt::format("{}-{}.png", name_, ++count_)).string());
  }

 private:
  // Refers to the caller's path, which must outlive this object.
  const std::filesystem::path& folder_;
  std::string name_;
  int count_ = 0;
};

}  // namespace

void PlayWithoutWindow(const SceneEntry& scene, Workers& workers, const HeadlessOptions& options) {
  SetLanguageAndTimeZone();
  LogCapture log;
  {
    Stage stage(workers, nullptr, options.screen);
    Images images(scene.name, options.images);
    stage.Play(scene.play);
    for (double stepBegan = 0; stage.IsPlaying();) {
      stage.Frames().Run(1.0 / 60);
      const double now = stage.Frames().Clock().RealTime();
      if (stage.IsWaiting()) {
        images.Take(stage);
        stage.GoOn();
        stepBegan = now;
      } else if (now > stepBegan + kLongestStep) {
        ADD_FAILURE() << "The step \"" << stage.NextStep() << "\" doesn't end.";
        // Leaves the loop, not the function: the last picture shows where the scene is stuck.
        break;
      }
    }
    images.Take(stage);
  }
  // Read after the stage is destroyed, so errors logged while it is taken down count, too.
  for (const LogCapture::Line& line : log.Take()) {
    if (line.level >= LogLevel::Error) ADD_FAILURE() << line.logger << ": " << line.text;
  }
}

}  // namespace velkor::scenes
