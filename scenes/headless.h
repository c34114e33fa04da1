#pragma once

#include "base/forward.h"
#include "engine/draw/screen.h"

#include <filesystem>

namespace velkor::scenes {

struct SceneEntry;

struct HeadlessOptions {
  Screen screen{1280, 720};
  /// A folder for a screenshot of each step, "engine-tweens-1.png"; none when it is empty.
  std::filesystem::path images;
};

/// Plays all steps of a scene, a frame being a sixtieth of a second whatever it really takes. What is wrong becomes a
/// failure of the present test.
void PlayWithoutWindow(const SceneEntry& scene, Workers& workers, const HeadlessOptions& options);

}  // namespace velkor::scenes
