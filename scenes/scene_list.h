#pragma once

#include "base/async/task.h"

#include <span>
#include <string_view>

namespace velkor::scenes {

class Stage;

/// A file below scenes/ that shows something: see `Stage`.
struct SceneEntry {
  std::string_view name;  // "engine/tweens"
  Task<> (*play)(Stage& stage);
};

/// Sorted by name. The build writes this list from the names of the files.
std::span<const SceneEntry> AllScenes();

}  // namespace velkor::scenes
