#pragma once

#include "engine/draw/resources.h"
#include "engine/draw/screen.h"
#include "engine/resources.h"

#include <filesystem>

namespace velkor {

/// Lets resources find the program's content, as the build has prepared it for such a screen.
inline void AddContent(Resources& resources, const Screen& screen = {}) {
  const std::filesystem::path build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  resources.AddFolder(build / "../../content/resources");
  resources.AddFolder(build / "art" / ArtFolderFor(screen));
  resources.AddFolder(build / "sound");
}

}  // namespace velkor
