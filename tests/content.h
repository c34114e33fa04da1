#pragma once

#include "engine/draw/resources.h"
#include "engine/draw/screen.h"
#include "engine/resources.h"

#include <filesystem>

namespace velkor {

namespace detail {
inline std::filesystem::path BuildFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
}
}  // namespace detail

inline std::filesystem::path ContentFolder() { return detail::BuildFolder() / "../../content"; }

/// Lets resources find the program's content, as the build has prepared it for such a screen.
inline void AddContent(Resources& resources, const Screen& screen = {}) {
  resources.AddFolder(ContentFolder() / "resources");
  resources.AddFolder(detail::BuildFolder() / "art" / ArtFolderFor(screen));
  resources.AddFolder(detail::BuildFolder() / "sound");
}

}  // namespace velkor
