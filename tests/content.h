#pragma once

#include "engine/resources.h"

#include <filesystem>

namespace velkor {

/// Lets resources find the program's content, as the build has prepared it.
inline void AddContent(Resources& resources) {
  resources.AddFolder("content/resources");  // tests run at the project's top
  resources.AddFolder(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../art/large");
}

}  // namespace velkor
