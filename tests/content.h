#pragma once

#include "engine/resources.h"

#include <filesystem>

namespace velkor {

/// Lets resources find the program's content, as the build has prepared it.
inline void AddContent(Resources& resources) {
  const std::filesystem::path build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  resources.AddFolder(build / "../../content/resources");
  resources.AddFolder(build / "art/large");
  resources.AddFolder(build / "sound");
}

}  // namespace velkor
