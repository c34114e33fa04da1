#pragma once

#include "engine/draw/screen.h"
#include "engine/resources.h"

#include <filesystem>

namespace velkor {

/// The edition's folder, with "AppConfig.json".
std::filesystem::path ContentFolder();

/// Lets resources find the program's content, as the build has prepared it for such a screen.
void AddContent(Resources& resources, const Screen& screen = {});

}  // namespace velkor
